import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import type { ScannedCode } from './scanned-code.ts';

/** The id of the customer whose payment a scanned receipt is for: one on account belongs to no single repair. */
export async function findPayer(
  read: Reader,
  { tenantId }: OfShop,
  code: ScannedCode,
): Promise<string | undefined> {
  if (code.kind !== 'reference') return undefined;
  const payment = await read.first(
    sql`SELECT customer_id FROM ${payments} WHERE ${liveRowsOf(tenantId)} AND number = ${code.reference}`,
    pick(payments, 'customerId'),
  );
  return payment?.customerId ?? undefined;
}
