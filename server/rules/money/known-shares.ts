import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { type Member, ownDeviceIdOf } from '../../accounts/member.ts';
import { columnTimes, operations } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { noteChange } from '../../sync/note-change.ts';

type Share = Row<typeof paymentAllocations>;

/**
 * Remembers the version in which a payment was assigned to a repair, or removed from it, and the device that did so.
 * The row's own version does not tell, because it rises whenever the repair changes.
 */
export async function noteShare(shop: ShopWriter, id: string, deletedBy?: string): Promise<void> {
  const { syncVersion: version, originDeviceId } = (await shop.read(paymentAllocations, id))!;
  const change = { rowId: id, changedAt: shop.now, version, deviceId: deletedBy ?? originDeviceId };
  await noteChange(shop.tx, change, [deletedBy === undefined ? 'amount' : 'deleted_at']);
}

/**
 * The payments that a member's device knew of when it had this version of the repair. It knows those that it made itself, or
 * that came with the backup of a lost device.
 */
export async function readKnownShares(
  { tx, tenantId }: ShopWriter,
  caseId: string,
  { member, version }: { readonly member: Member; readonly version: number },
): Promise<readonly Share[]> {
  const shares = await tx.all(
    sql`SELECT * FROM ${paymentAllocations} WHERE case_id = ${caseId} AND tenant_id = ${tenantId}`,
    paymentAllocations,
  );
  const isFromBackup = sql`EXISTS (SELECT 1 FROM ${operations} WHERE operation ->> 'entity_id' = row_id
                             AND result ->> 'sync_version' = version AND resent_by = ${member.deviceId})`;
  const later = await tx.all(
    sql`SELECT * FROM ${columnTimes} WHERE row_id IN ${shares.map(({ id }) => id)}
          AND version > ${version} AND device_id IS NOT ${ownDeviceIdOf(member)} AND NOT ${isFromBackup}`,
    columnTimes,
  );
  const isUnheard = ({ id }: Share, column: string) =>
    later.some(({ rowId, columnName }) => rowId === id && columnName === column);
  return shares.filter(
    (share) => !isUnheard(share, 'amount') && (share.deletedAt === null || isUnheard(share, 'deleted_at')),
  );
}
