import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { printCountsAfterReopening } from '#documents/cases/second-copies.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import { noteMove } from './case-moves.ts';

/** Makes a new cycle the repair's current one. The change of status belongs to the same action, and comes after it. */
export const cycleStep: Step = async (shop, operation) => {
  const cycle = (await shop.read(caseCycles, operation.entity_id))!;
  const repair = await shop.read(cases, cycle.caseId);
  if (!repair) return;
  const isFirst = repair.currentCycleId === null;
  // Two devices have reopened the repair at the same time.
  if (!isFirst && cycle.number !== repair.currentCycle + 1) throw new Conflict('stale_status');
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
