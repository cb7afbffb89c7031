import { notDeleted } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { payments } from '#core/db/tables/payments.ts';

/** What is still to pay for a counter sale `s`, in centimes. */
export const owedForSale = sql`(s.total - coalesce(
  (SELECT sum(amount) FROM ${payments} WHERE sale_id = s.id AND ${notDeleted()}), 0))`;

/** A condition on counter sales `s`: sold on credit, and not fully paid. */
export const unpaidSale = sql`(s.status = 'completed' AND s.customer_id IS NOT NULL AND ${owedForSale} > 0)`;
