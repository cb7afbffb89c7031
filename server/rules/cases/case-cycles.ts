import type { Row } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { printCountsAfterReopening } from '#documents/cases/second-copies.ts';
import { billByTodaysTerms, canComeBack } from '#features/cases/data/index.ts';
import type { Member } from '../../accounts/member.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { termsHeldOn } from '../../sync/rights/held-rights.ts';
import { noteMove } from './case-moves.ts';
import { caseTotals } from './case-totals.ts';

/** Makes a new cycle the repair's current one. The change of status belongs to the same action, and comes after it. */
export const cycleStep: Step = async (shop, operation, member) => {
  const cycle = (await shop.read(caseCycles, operation.entity_id))!;
  const repair = await shop.read(cases, cycle.caseId);
  if (!repair) return;
  const isFirst = repair.currentCycleId === null;
  // Two devices have reopened the repair at the same time, or its hand-over was refused: then the last visit goes on.
  const canBegin = cycle.number === repair.currentCycle + 1 && canComeBack(repair);
  if (!isFirst && !canBegin) throw new Conflict('stale_status');
  // The row of the repair still tells what the last visit was agreed on.
  if (!isFirst) await caseTotals.bringUpToDate(shop, [repair.id]);
  await keepKnownTerms(shop, member, cycle, repair);
  const current = { currentCycle: cycle.number, currentCycleId: cycle.id };
  await shop.update(cases, repair.id, {
    ...current,
    reopenCount: cycle.number - 1,
    ...(!isFirst && { printCounts: printCountsAfterReopening(repair.printCounts) }),
  });
  if (isFirst) {
    const intake = { ...repair, ...current };
    await noteMove(shop, operation, { repair: intake, from: null, to: 'pending', at: cycle.openedAt });
  }
};

/**
 * A visit keeps the terms that the device billed it by, even if the shop has changed its own meanwhile. Terms that the shop never
 * had are replaced by those of today.
 */
async function keepKnownTerms(
  shop: ShopWriter,
  { deviceId }: Member,
  { id, bill }: Row<typeof caseCycles>,
  repair: Row<typeof cases>,
): Promise<void> {
  const today = await billByTodaysTerms(shop.tx, shop.tenantId, repair);
  if (bill === today) return;
  const known = await termsHeldOn(shop.tx, deviceId, shop.now);
  if (bill === null || !known.includes(bill)) await shop.update(caseCycles, id, { bill: today });
}
