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
 * By table, for whom the member's device keeps its rows. Members take turns at a shared counter, also without internet: the
 * repairs of all of them stay there, and the app shows each only their own. So does what only some may see of a branch,
 * such as the expenses that the next one counts the drawer by. What a column may tell is never widened.
 */
export async function keepersOn(read: Reader, member: Member): Promise<(table: SyncedTable) => Member> {
  const device = await readRow(read, devices, member.tenantId, member.deviceId);
  if (!device?.isSharedCounter) return () => member;
  const everybody = await withWholeDevice(read, member);
  const inOwnBranches = { ...everybody, branchIds: member.branchIds };
  return (table) => (isOfRepairs(table) ? everybody : inOwnBranches);
}

/** Repairs, what belongs to them, and what was paid for them. */
export function isOfRepairs(table: SyncedTable): boolean {
  if (table === cases || table === payments) return true;
  const { scope } = table.sync;
  return typeof scope === 'object' && isOfRepairs(syncedTableNamed(scope.parent)!);
}
