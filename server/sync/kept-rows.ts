import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { devices } from '#core/db/tables/devices.ts';
import { payments } from '#core/db/tables/payments.ts';
import { withWholeDevice } from '../accounts/device-members.ts';
import type { Member } from '../accounts/member.ts';

/**
 * Decides, by table, whose rights select the rows on a member's device. A shared device at the counter keeps what any
 * of its members may see, because they switch without a connection. The app then shows each member only their own part.
 * Protected columns always follow the member's own rights.
 */
export async function keepersOn(read: Reader, member: Member): Promise<(table: SyncedTable) => Member> {
  const device = await readRow(read, devices, member.tenantId, member.deviceId);
  if (!device?.isSharedCounter) return () => member;
  const everybody = await withWholeDevice(read, member);
  const inOwnBranches = { ...everybody, branchIds: member.branchIds };
  return (table) => (isOfRepairs(table) ? everybody : inOwnBranches);
}

/** Whether a table belongs to repairs, including payments. */
export function isOfRepairs(table: SyncedTable): boolean {
  if (table === cases || table === payments) return true;
  const { scope } = table.sync;
  return typeof scope === 'object' && isOfRepairs(syncedTableNamed(scope.parent)!);
}
