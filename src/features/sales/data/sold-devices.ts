import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { statusesForSale } from '#features/used-devices/data/index.ts';

// A used device belongs to the line that sells it. Where two devices sell it without a connection, the server leaves it to
// the line that it hears of first: the customer of the other sale has paid for nothing.

const notForSale = text(
  "{device} n'est plus en vente.",
  '{device} is no longer for sale.',
  '{device} لم يعد معروضًا للبيع.',
);

/** Somebody else has sold it, or it is not the shop's any more. */
export class DeviceNotForSale extends ExplainedError {
  override name = 'DeviceNotForSale';

  constructor(device: string) {
    super('DeviceNotForSale', notForSale, { device });
  }
}

/** Shows a device as sold by a line. The server does so for everybody once it hears of the sale. */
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

/** Shows the devices of a voided sale as back in the shop. */
export async function markBack(tx: SyncTransaction, saleId: string): Promise<void> {
  await tx.run(
    sql`UPDATE ${usedDevices} SET status = 'in_stock', sale_line_id = NULL, sold_at = NULL
        WHERE sale_line_id IN (SELECT id FROM ${saleLines} WHERE sale_id = ${saleId})`,
  );
}

/** The lines `l` that sold a used device which somebody else has. */
export const linesWithoutDevice = sql`${saleLines} l JOIN ${usedDevices} d
  ON d.id = l.used_device_id AND d.sale_line_id IS NOT l.id`;

/** Whether the customer of a sale has paid for a device that somebody else has. */
export async function lacksDevice(read: Reader, saleId: string): Promise<boolean> {
  return (await countRows(read, sql`${linesWithoutDevice} WHERE l.sale_id = ${saleId}`)) > 0;
}
