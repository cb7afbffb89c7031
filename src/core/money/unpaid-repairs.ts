import { sql } from '#core/db/sql.ts';

/** A condition on repairs `c`: their customer owes money for them. Of a cancelled one, what its earlier visits cost. */
export const unpaid = sql`(c.balance > 0 AND (c.status <> 'cancelled' OR c.current_cycle > 1))`;
