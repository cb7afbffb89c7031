import { sql } from '#core/db/sql.ts';

/**
 * A condition on repairs `c`: the customer still owes money. After a cancellation that can be the cost of earlier visits, or a
 * refunded payment whose cheque bounced.
 */
export const unpaid = sql`(c.balance > 0 AND (c.status <> 'cancelled' OR c.current_cycle > 1 OR c.paid_total < 0))`;
