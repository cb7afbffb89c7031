import { sql } from './sql.ts';
import { stockMovements } from './tables/stock-movements.ts';

/**
 * The movements of the stock that count. They are read in place of the table, which still has those of an import that was
 * taken back: ``sql`SELECT sum(m.qty) AS qty FROM ${standingMovements} m WHERE m.part_id = ${id}` ``
 */
export const standingMovements = sql`(SELECT * FROM ${stockMovements} WHERE deleted_at IS NULL)`;
