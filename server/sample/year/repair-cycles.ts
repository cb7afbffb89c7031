/*
 * Records one visit from its list of moves: the visit itself, its devices, the history of its
 * status and the calls. The visit is added first because devices and history carry its id.
 * Returned visits differ from first ones by their number, which is above 1.
 */
import { type CaseStatus, isClosedStatus } from '#core/codes/cases.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { addCalls } from './repair-calls.ts';
import { addDevice } from './repair-devices.ts';
import type { Cycle, Repair, Workshop } from './workshop.ts';

/** One visit of a repair, with everything that happened. Returns its id. */
export function addCycle(shop: Workshop, repair: Repair, cycle: Cycle): string {
  const { book } = shop;
  const { id: caseId, branchId, technicianId } = repair;
  const { number, openedAt, moves } = cycle;
  // Undefined while the visit has no moves yet; it then stays open, as it does when the last move
  // is not a closing one.
  const last = moves.at(-1);
  const isBack = number > 1;
  const caseCycleId = book.add(caseCycles, openedAt, {
    caseId,
    branchId,
    technicianId,
    number,
    openedAt,
    openedBy: book.shop.staff.cashier,
    ...(isBack && {
      labelSuffix: `R${number - 1}`,
      reason: 'same_problem',
      isWarranty: true,
      laborFree: true,
    }),
    ...(last && isClosedStatus(last.to) && { closedAt: last.at, outcome: last.to }),
  });
  for (const [index, device] of repair.devices.entries()) {
    addDevice(shop, repair, { ...cycle, caseCycleId }, device, index + 1);
  }
  // A returned device was handed over before, so its history continues from delivered.
  let fromStatus: CaseStatus | null = isBack ? 'delivered' : null;
  // The opening is not among the moves and is put in front: two moves give three history rows,
  // each starting where the one before ended.
  for (const { to, at } of [{ to: 'pending' as const, at: openedAt }, ...moves]) {
    // Opening, handover and cancellation happen at the counter, the other steps at the bench.
    const userId = ['pending', 'delivered', 'cancelled'].includes(to)
      ? book.shop.staff.cashier
      : technicianId;
    const move = { fromStatus, toStatus: to, occurredAt: at, userId };
    book.add(caseStatusHistory, at, { ...move, caseId, caseCycleId, branchId });
    fromStatus = to;
  }
  addCalls(shop, repair, cycle);
  return caseCycleId;
}
