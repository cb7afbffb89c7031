import type { SyncedTable } from '#core/db/table.ts';
import { payments } from '#core/db/tables/payments.ts';
import { withWholeDevice } from '../../accounts/device-members.ts';
import type { Member } from '../../accounts/member.ts';
import { Refusal } from '../../http/refusal.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { isOfRepairs } from '../kept-rows.ts';
import { outOfReach } from '../visible-rows.ts';
import { branchesHeldOn } from './held-rights.ts';

/**
 * Refuses a change of what belongs to another branch, unless somebody who was on the device works there, or did until now.
 * What a device has made itself is not asked for: a card payment for a repair of that branch, say, that was a mistake.
 * Of a repair everything is taken: whoever was given it may have gone on with it after it was taken from them.
 */
export async function refuseElsewhere(
  { tx, now }: ShopWriter,
  sender: Member,
  table: SyncedTable,
  id: string,
): Promise<void> {
  const isElsewhere = async (member: Member) => (await outOfReach(tx, member, table, [id])).size > 0;
  if ((table !== payments && isOfRepairs(table)) || !(await isElsewhere(sender))) return;
  const everybody = await withWholeDevice(tx, sender);
  const held = await branchesHeldOn(tx, sender.deviceId, now);
  const seeWholeShop = [everybody.branchIds, held].some((branchIds) => branchIds.length === 0);
  const branchIds = seeWholeShop ? [] : [...everybody.branchIds, ...held];
  if (await isElsewhere({ ...everybody, branchIds })) throw new Refusal(403, 'branch_not_allowed');
}
