import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { columnTimes } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { noteChange } from '../../sync/note-change.ts';

type Share = Row<typeof paymentAllocations>;

/**
 * Notes the version in which a share of a payment came, or went with it, and whose device that was. Whenever its repair
 * changes the share is sent again, with a later version.
 */
export async function noteShare(shop: ShopWriter, id: string, deletedBy?: string): Promise<void> {
  const { syncVersion: version, originDeviceId } = (await shop.read(paymentAllocations, id))!;
  const change = { rowId: id, changedAt: shop.now, version, deviceId: deletedBy ?? originDeviceId };
  await noteChange(shop.tx, change, [deletedBy === undefined ? 'amount' : 'deleted_at']);
}

/** What a repair had been paid as far as a device knew, by the version in which it had the repair. */
export async function readKnownShares(
  { tx, tenantId }: ShopWriter,
  caseId: string,
  { deviceId, version }: { readonly deviceId: string; readonly version: number },
): Promise<readonly Share[]> {
  const shares = await tx.all(
    sql`SELECT * FROM ${paymentAllocations} WHERE case_id = ${caseId} AND tenant_id = ${tenantId}`,
    paymentAllocations,
  );
  const later = await tx.all(
    sql`SELECT * FROM ${columnTimes} WHERE row_id IN ${shares.map(({ id }) => id)}
          AND version > ${version} AND device_id IS NOT ${deviceId}`,
    columnTimes,
  );
  const isUnheard = ({ id }: Share, column: string) =>
    later.some(({ rowId, columnName }) => rowId === id && columnName === column);
  return shares.filter(
    (share) => !isUnheard(share, 'amount') && (share.deletedAt === null || isUnheard(share, 'deleted_at')),
  );
}
