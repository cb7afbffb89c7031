/*
 * Reads, for one sale of one tenant, the payments linked to it and the lines that were sold. Both
 * queries order by time and then by id, so rows with the same time keep a stable order.
 */
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { withAccountPayment } from '#core/money/paid-on-account.ts';

const tender = pick(payments, 'id', 'number', 'amount', 'type');
const line = pick(saleLines, 'id', 'name', 'qty', 'unitPrice', 'lineTotal', 'priceTier');

/** One of the payments that settled a sale, or took it back. */
export type SaleTender = Awaited<ReturnType<typeof readSaleTenders>>[number];

/** What was sold. */
export type SaleLineSummary = Shaped<typeof line>;

export function readSaleTenders(read: Reader, tenantId: string, saleId: string) {
  // `tender` leaves out `method` because the query computes it: the method from the joined account
  // payment wins, and the payment's own one is used where that is null. The shape then adds the
  // column back for reading.
  return read.all(
    sql`SELECT ${namesOf(tender, 'p')}, coalesce(a.method, p.method) AS method FROM ${payments} p ${withAccountPayment}
        WHERE ${liveRowsOf(tenantId, 'p')} AND p.sale_id = ${saleId} ORDER BY p.received_at, p.id`,
    { ...tender, ...pick(payments, 'method') },
  );
}

export function readSaleLines(read: Reader, tenantId: string, saleId: string): Promise<SaleLineSummary[]> {
  return read.all(
    sql`SELECT * FROM ${saleLines} WHERE ${liveRowsOf(tenantId)} AND sale_id = ${saleId} ORDER BY created_at, id`,
    line,
  );
}
