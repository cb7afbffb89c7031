import { sql } from '#core/db/sql.ts';

/**
 * A condition on repairs `c`: their customer owes money for them. Of a cancelled one, what its earlier visits cost, and what
 * they got back of a cheque that bounced.
 */
export const unpaid = sql`(c.balance > 0 AND (c.status <> 'cancelled' OR c.current_cycle > 1 OR c.paid_total < 0))`;
