import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { statusesForSale } from '#features/used-devices/data/index.ts';

// A used device belongs to the line that sold it. If two devices of the shop sell it without a connection, the
// server gives it to the sale that arrives first. The customer of the other sale has paid for nothing.

const notForSale = text(
  "{device} n'est plus en vente.",
  '{device} is no longer for sale.',
  '{device} لم يعد معروضًا للبيع.',
);

/** The used device was sold by somebody else, or is not in the shop any more. */
export class DeviceNotForSale extends ExplainedError {
  override name = 'DeviceNotForSale';

  constructor(device: string) {
    super('DeviceNotForSale', notForSale, { device });
  }
}

/** Marks a used device as sold on this device. The server marks it for everybody when the sale arrives. */
export async function markSold(
  tx: SyncTransaction,
  { id, usedDeviceId, name }: { readonly id: string; readonly usedDeviceId: string; readonly name: string },
): Promise<void> {
  const marked = await tx.run(
    sql`UPDATE ${usedDevices} SET status = 'sold', sale_line_id = ${id}, sold_at = ${tx.now}
        WHERE id = ${usedDeviceId} AND status IN ${statusesForSale}`,
  );
  if (marked === 0) throw new DeviceNotForSale(name);
}

/** Marks the used devices of a voided sale as back in the shop. */
export async function markBack(tx: SyncTransaction, saleId: string): Promise<void> {
  await tx.run(
    sql`UPDATE ${usedDevices} SET status = 'in_stock', sale_line_id = NULL, sold_at = NULL
        WHERE sale_line_id IN (SELECT id FROM ${saleLines} WHERE sale_id = ${saleId})`,
  );
}

/** Lines `l` that sold a used device which now belongs to another sale. */
export const linesWithoutDevice = sql`${saleLines} l JOIN ${usedDevices} d
  ON d.id = l.used_device_id AND d.sale_line_id IS NOT l.id`;

export async function hasUsedDevice(read: Reader, saleId: string): Promise<boolean> {
  const sold = sql`${saleLines} WHERE sale_id = ${saleId} AND ${notDeleted()} AND used_device_id IS NOT NULL`;
  return (await countRows(read, sold)) > 0;
}
