/*
 * Builds one repair from its arrival up to now and adds its rows to the book. The ending is drawn
 * first, because the course of the repair, the customer's decision and the payments all follow
 * from it. The cycles are then cut off at the present, and the case row is derived from them last,
 * when the id of the latest cycle and the result of the payments are known.
 */
import { isClosedStatus } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { addDays, dayOf } from '#core/time/day.ts';
import { documentNumber } from '../../rules/document-numbers.ts';
import { notes, problems, usualWarrantyDays } from './catalogue.ts';
import type { OwnedDevice } from './owned-devices.ts';
import { addCycle } from './repair-cycles.ts';
import { type Ending, lifeOf } from './repair-life.ts';
import { takePayments } from './repair-payments.ts';
import { type Cycle, type Device, type Repair, timeOf, type Workshop } from './workshop.ts';

const currency = 'DZD';
const MINUTE = 60_000;

/** Takes in a customer's devices, and everything that has happened to them since. */
export function addRepair(shop: Workshop, receivedAt: number, branchId: string, sequence: number): void {
  const { book, hours, regulars, owned } = shop;
  const { random, now } = book;
  const ending = endingOf(random.next());
  const life = lifeOf(random, hours, receivedAt, ending);
  const customerId = regulars.visitor(receivedAt);
  const repair: Repair = {
    id: book.idAt(receivedAt),
    reference: documentNumber('MNT', sequence),
    customerId,
    technicianId:
      branchId === book.shop.branches[0]!.id ? book.shop.staff.technician : book.shop.staff.manager,
    devices: Array.from({ length: random.chance(0.07) ? 2 : 1 }, () =>
      deviceOf(shop, ending, owned.bring(customerId, receivedAt)),
    ),
    branchId,
  };
  // Later moves are dropped here, so a recent repair simply stops at the status it has reached.
  // The list is empty if nothing has happened since the arrival.
  const first = { number: 1, openedAt: receivedAt, moves: life.filter(({ at }) => at <= now) };
  const cycles: Cycle[] = [first];
  const deliveredAt = timeOf(first, 'delivered');
  const isBack = random.chance(0.03);
  const backAt = deliveredAt && hours.after(deliveredAt, random.between(20, 250));
  // Only a repair that was already delivered can come back, and only if the return is not in the
  // future. The second cycle follows the repaired course, whatever happens to it by now.
  if (isBack && backAt && backAt <= now) {
    const again = lifeOf(random, hours, backAt, 'repaired').filter(({ at }) => at <= now);
    cycles.push({ number: 2, openedAt: backAt, moves: again });
  }
  const end = cycles.at(-1)!.moves.at(-1);
  // Looks at the latest cycle, so devices that came back stay in the shop until that cycle is
  // closed too.
  if (end && isClosedStatus(end.to)) {
    for (const device of repair.devices) owned.takeHome(customerId, device.owned, end.at);
  }
  const cycleIds = cycles.map((cycle) => addCycle(shop, repair, cycle));
  // Charges the first cycle alone. A return adds no payment here.
  const paid = takePayments(shop, repair, first, ending);
  addCase(shop, repair, cycles, { cycleId: cycleIds.at(-1)!, isBilled: paid });
  const notedAt = receivedAt + 20 * MINUTE;
  if (random.chance(0.18) && notedAt <= now) {
    const author = { createdBy: repair.technicianId, branchId };
    book.add(caseNotes, notedAt, { caseId: repair.id, body: random.pick(notes), ...author });
  }
}

/**
 * One draw is cut into ranges: 3% cancelled, 9% refused and 88% repaired. A draw of 0.05, for
 * example, means refused.
 */
function endingOf(chance: number): Ending {
  if (chance < 0.03) return 'cancelled';
  return chance < 0.12 ? 'refused' : 'repaired';
}

function deviceOf({ book: { random }, stock }: Workshop, ending: Ending, owned: OwnedDevice): Device {
  const { model } = owned;
  const problem = random.pickWeighted(problems.filter(({ of }) => of.includes(model.category)));
  const part = problem.part && stock.partFor(model, problem.part);
  // Labor is multiplied by 100 to match the part, whose price StockRoom has already multiplied.
  // Labor of 2,000 and a part at 450,000 make 650,000. Without a part, only the labor counts.
  const price = problem.labor * 100 + (part?.sellPrice ?? 0);
  const isHopeless = random.chance(problem.hopeless ?? 0);
  return {
    owned,
    problem,
    price,
    decision: ending !== 'refused' ? 'accepted' : isHopeless ? 'not_repairable' : 'refused',
  };
}

function addCase(
  { book, hours, prices }: Workshop,
  repair: Repair,
  cycles: readonly Cycle[],
  { cycleId, isBilled }: { cycleId: string; isBilled: boolean },
): void {
  const { random, shop } = book;
  const [first] = cycles;
  // Status, progress and promised time follow the latest cycle, while arrival, warranty and
  // invoice date look to the first. After a return, inspectedAt is therefore null again until the
  // new inspection.
  const cycle = cycles.at(-1)!;
  const last = cycle.moves.at(-1);
  const { openedAt: receivedAt } = first!;
  const { devices, ...known } = repair;
  const price = sumOf(devices, (device) => device.price);
  const isClosed = last !== undefined && isClosedStatus(last.to);
  const delivered = timeOf(first!, 'delivered');
  // The id in known replaces the one that the book makes, so that the case matches the caseId of
  // its payments and notes. A billed case without a delivery was returned unrepaired, and its
  // invoice takes the time of that last move.
  book.add(cases, receivedAt, {
    ...known,
    currency,
    receivedAt,
    status: last?.to ?? 'pending',
    statusChangedAt: last?.at ?? cycle.openedAt,
    priority: random.chance(0.08) ? 'urgent' : 'normal',
    receivedBy: shop.staff.cashier,
    promisedAt: hours.after(cycle.openedAt, random.between(8, 28)),
    inspectedAt: timeOf(cycle, 'inspected') ?? null,
    completedAt: timeOf(cycle, 'completed') ?? null,
    readyAt: timeOf(cycle, 'ready_for_pickup') ?? null,
    closedAt: isClosed ? last.at : null,
    outcome: isClosed ? last.to : null,
    closedBy: isClosed ? shop.staff.cashier : null,
    currentCycle: cycles.length,
    currentCycleId: cycleId,
    reopenCount: cycles.length - 1,
    estimatedPrice: random.chance(0.6) && cycle === first ? price : null,
    consentAccepted: true,
    consentAcceptedAt: receivedAt,
    trackingToken: prices.token(),
    warrantyUntil: delivered ? addDays(dayOf(delivered), usualWarrantyDays) : null,
    invoiceNumber: isBilled ? book.numberAt('FAC', (delivered ?? last?.at)!) : null,
    ...(last?.to === 'cancelled' && { cancelReason: 'customer_withdrew' }),
  });
}
