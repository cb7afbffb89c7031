import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedRow, SyncedTable } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { acceptedValues } from '#core/sync/rights/accepted-values.ts';
import { withWholeDevice } from '../../accounts/device-members.ts';
import { type Member, takingTurns } from '../../accounts/member.ts';
import { Refusal } from '../../http/refusal.ts';
import { operations } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../operation.ts';
import { outOfReach } from '../visible-rows.ts';
import { branchesHeldOn } from './held-rights.ts';

/**
 * Refuses a change of what belongs to another branch, unless somebody who was on the device works there, or did until now.
 * What a device has made itself is not asked for: a card payment for a repair of that branch, say, that was a mistake. And
 * whoever was given a repair may have gone on with it after it was taken from them.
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
  const { id } = whole.row;
  const isElsewhere = async (member: Member) => (await outOfReach(tx, member, whole.table, [id])).size > 0;
  if (!(await isElsewhere(sender))) return;
  const everybody = await withWholeDevice(tx, sender);
  const held = await branchesHeldOn(tx, sender.deviceId, now);
  const seeWholeShop = [everybody.branchIds, held].some((branchIds) => branchIds.length === 0);
  const branchIds = seeWholeShop ? [] : [...everybody.branchIds, ...held];
  if (!(await isElsewhere({ ...everybody, branchIds }))) return;
  if (whole.table === cases && (await wereGiven(tx, takingTurns(everybody), id))) return;
  throw new Refusal(403, 'branch_not_allowed');
}

/** The stored row whose branch counts: of a device its repair, of a line its sale. A new row with a branch of its own has none. */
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

/** Whether one of them ever had the repair to do. */
async function wereGiven(read: Reader, userIds: readonly string[], caseId: string): Promise<boolean> {
  const gifts = sql`${operations} WHERE operation ->> 'entity_id' = ${caseId} AND status = 'applied'
                      AND operation -> 'changes' ->> 'technician_id' IN ${userIds}`;
  return (await countRows(read, gifts)) > 0;
}
