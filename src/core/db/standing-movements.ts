import { sql } from './sql.ts';
import { stockMovements } from './tables/stock-movements.ts';

/**
 * The stock movements that count. Read them in place of the table, which still has those of undone imports: ``sql`SELECT
 * sum(m.qty) AS qty FROM ${standingMovements} m WHERE m.part_id = ${id}` ``
 */
export const standingMovements = sql`(SELECT * FROM ${stockMovements} WHERE deleted_at IS NULL)`;
