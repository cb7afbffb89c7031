import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedRow, SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { acceptedValues } from '#core/sync/rights/accepted-values.ts';
import { withWholeDevice } from '../../accounts/device-members.ts';
import { type Member, takingTurns, worksIn } from '../../accounts/member.ts';
import { Refusal } from '../../http/refusal.ts';
import { operations } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../operation.ts';
import { outOfReach } from '../visible-rows.ts';
import { branchesHeldOn } from './held-rights.ts';

/**
 * Refuses changes in branches where nobody on the device works, or worked until recently. Two things are allowed
 * anyway: changing what the device has created itself, and continuing a repair that was assigned to one of its members.
 */
export async function refuseElsewhere(
  shop: ShopWriter,
  sender: Member,
  table: SyncedTable,
  operation: PushOperation,
  before: SyncedRow | undefined,
): Promise<void> {
  if (sender.branchIds.length === 0) return;
  const { tx, now } = shop;
  const whole = await wholeOf(shop, table, before ?? acceptedValues(table, operation).values);
  if (!whole || [before, whole.row].some((row) => row?.originDeviceId === operation.device_id)) return;
  const { id, branchId } = whole.row;
  const isElsewhere = async (member: Member) => {
    // A customer's payments are seen in all branches, but the money is in the drawer of one.
    if (whole.table === payments) return branchId !== null && !worksIn(member, branchId);
    return (await outOfReach(tx, member, whole.table, [id])).size > 0;
  };
  if (!(await isElsewhere(sender))) return;
  const everybody = await withWholeDevice(tx, sender);
  const held = await branchesHeldOn(tx, sender.deviceId, now);
  const seeWholeShop = [everybody.branchIds, held].some((branchIds) => branchIds.length === 0);
  const branchIds = seeWholeShop ? [] : [...everybody.branchIds, ...held];
  if (!(await isElsewhere({ ...everybody, branchIds }))) return;
  if (whole.table === cases && (await wereGiven(tx, takingTurns(everybody), id))) return;
  throw new Refusal(403, 'branch_not_allowed');
}

/**
 * The row whose branch counts: for a device that is its repair, for a line its sale. Undefined for a new row with its
 * own branch.
 */
async function wholeOf(
  shop: ShopWriter,
  table: SyncedTable,
  row: object | undefined,
): Promise<{ table: SyncedTable; row: SyncedRow } | undefined> {
  const { scope } = table.sync;
  if (typeof scope !== 'object') return row && 'id' in row ? { table, row: row as SyncedRow } : undefined;
  const parent = syncedTableNamed(scope.parent)!;
  const parentId = (row as Readonly<Record<string, unknown>> | undefined)?.[scope.via];
  return wholeOf(shop, parent, await shop.read(parent, String(parentId)));
}

/** Whether the repair was ever assigned to one of these members. */
async function wereGiven(read: Reader, userIds: readonly string[], caseId: string): Promise<boolean> {
  const gifts = sql`${operations} WHERE operation ->> 'entity_id' = ${caseId} AND status = 'applied'
                      AND operation -> 'changes' ->> 'technician_id' IN ${userIds}`;
  return (await countRows(read, gifts)) > 0;
}
