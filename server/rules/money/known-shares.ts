import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { columnTimes } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { noteChange } from '../../sync/note-change.ts';

type Share = Row<typeof paymentAllocations>;

/** Notes the version that brought a share. Whenever its repair changes it is sent again, with a later one. */
export async function noteShare(shop: ShopWriter, shareId: string): Promise<void> {
  const { syncVersion: version, originDeviceId: deviceId } = (await shop.read(paymentAllocations, shareId))!;
  await noteChange(shop.tx, { rowId: shareId, changedAt: shop.now, version, deviceId }, ['amount']);
}

/** Those of which a device knew that had a repair in that version. */
export async function knownShares(
  { tx }: ShopWriter,
  shares: readonly Share[],
  { deviceId, version }: { readonly deviceId: string; readonly version: number },
): Promise<readonly Share[]> {
  const later = await tx.all(
    sql`SELECT * FROM ${columnTimes} WHERE row_id IN ${shares.map(({ id }) => id)}
          AND version > ${version} AND device_id IS NOT ${deviceId}`,
    columnTimes,
  );
  const unknown = new Set(later.map(({ rowId }) => rowId));
  return shares.filter(({ id }) => !unknown.has(id));
}
