import { rowsInReach } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows, readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { devices } from '#core/db/tables/devices.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { withWholeDevice } from '../accounts/device-members.ts';
import type { Member } from '../accounts/member.ts';

/**
 * Decides, by table, whose rights select the rows on a member's device. A shared device at the counter keeps what any
 * of its members may see, because they switch without a connection, and nothing needs to be fetched again for the next.
 * The app then shows each member only their own part. Protected columns always follow the member's own rights.
 */
export async function keepersOn(read: Reader, member: Member): Promise<(table: SyncedTable) => Member> {
  const device = await readRow(read, devices, member.tenantId, member.deviceId);
  const everybody = await withWholeDevice(read, member);
  if (device?.isSharedCounter) return () => everybody;
  // Any device can count the drawer. Without what was taken out of it, the right amount would look like a shortage to
  // whoever comes next.
  const keepsExpenses = await isDrawerOpen(read, member);
  const inOwnBranches = { ...everybody, branchIds: member.branchIds };
  return (table) => (table === expenses && keepsExpenses ? inOwnBranches : member);
}

async function isDrawerOpen(read: Reader, member: Member): Promise<boolean> {
  const open = sql`${cashSessions} s WHERE ${rowsInReach(member, 's')} AND status = 'open'`;
  return (await countRows(read, open)) > 0;
}
