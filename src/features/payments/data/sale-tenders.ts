import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';

const tender = pick(payments, 'id', 'number', 'amount', 'type', 'method');
const line = pick(saleLines, 'id', 'name', 'qty', 'unitPrice', 'lineTotal', 'priceTier');

/** One of the payments that settled a sale, or took it back. */
export type SaleTender = Shaped<typeof tender>;

/** What was sold. */
export type SaleLineSummary = Shaped<typeof line>;

export function readSaleTenders(read: Reader, tenantId: string, saleId: string): Promise<SaleTender[]> {
  return read.all(
    sql`SELECT * FROM ${payments} WHERE ${liveRowsOf(tenantId)} AND sale_id = ${saleId} ORDER BY received_at, id`,
    tender,
  );
}

export function readSaleLines(read: Reader, tenantId: string, saleId: string): Promise<SaleLineSummary[]> {
  return read.all(
    sql`SELECT * FROM ${saleLines} WHERE ${liveRowsOf(tenantId)} AND sale_id = ${saleId} ORDER BY created_at, id`,
    line,
  );
}
