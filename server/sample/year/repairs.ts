import { type CaseStatus, isClosedStatus } from '#core/codes/cases.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { addDays, dayOf } from '#core/time/day.ts';
import { documentNumber } from '../../rules/document-numbers.ts';
import { categories, type DeviceModel, deviceModels, notes, type Problem, problems } from './catalogue.ts';
import type { OpeningHours } from './opening-hours.ts';
import type { PriceList } from './price-list.ts';
import type { Regulars } from './regulars.ts';
import { type Ending, lifeOf, type Move } from './repair-life.ts';
import type { StockRoom } from './stock-room.ts';
import type { Till } from './till.ts';
import type { YearBook } from './year-book.ts';

const currency = 'DZD';
const MINUTE = 60_000;

export interface Workshop {
  readonly book: YearBook;
  readonly hours: OpeningHours;
  readonly prices: PriceList;
  readonly regulars: Regulars;
  readonly stock: StockRoom;
  readonly till: Till;
}

interface Device {
  readonly model: DeviceModel;
  readonly problem: Problem;
  readonly price: number;
  readonly decision: 'accepted' | 'refused' | 'not_repairable';
}

/** What a repair is, whichever cycle it is in. */
interface Repair {
  readonly id: string;
  readonly reference: string;
  readonly branchId: string;
  readonly customerId: string;
  readonly technicianId: string;
  readonly devices: readonly Device[];
}

interface Cycle {
  readonly number: number;
  readonly openedAt: number;
  /** What has happened by now. */
  readonly moves: readonly Move[];
}

/** Takes in a customer's devices, and lets happen to them what has happened since. */
export function addRepair(shop: Workshop, receivedAt: number, branchId: string, sequence: number): void {
  const { book, hours, regulars } = shop;
  const { random, now } = book;
  const ending = endingOf(random.next());
  const life = lifeOf(random, hours, receivedAt, ending);
  const repair: Repair = {
    id: book.idAt(receivedAt),
    reference: documentNumber('MNT', sequence),
    customerId: regulars.visitor(receivedAt),
    technicianId:
      branchId === book.shop.branches[0]!.id ? book.shop.staff.technician : book.shop.staff.manager,
    devices: Array.from({ length: random.chance(0.07) ? 2 : 1 }, () => deviceOf(shop, ending)),
    branchId,
  };
  const first = { number: 1, openedAt: receivedAt, moves: life.filter(({ at }) => at <= now) };
  const cycles: Cycle[] = [first];
  const deliveredAt = timeOf(first, 'delivered');
  const isBack = random.chance(0.03);
  const backAt = deliveredAt && hours.after(deliveredAt, random.between(20, 250));
  if (isBack && backAt && backAt <= now) {
    const again = lifeOf(random, hours, backAt, 'repaired').filter(({ at }) => at <= now);
    cycles.push({ number: 2, openedAt: backAt, moves: again });
  }
  const cycleIds = cycles.map((cycle) => addCycle(shop, repair, cycle));
  const paid = takePayments(shop, repair, first, ending);
  addCase(shop, repair, cycles, { cycleId: cycleIds.at(-1)!, isBilled: paid });
  const notedAt = receivedAt + 20 * MINUTE;
  if (random.chance(0.18) && notedAt <= now) {
    const author = { createdBy: repair.technicianId, branchId };
    book.add(caseNotes, notedAt, { caseId: repair.id, body: random.pick(notes), ...author });
  }
}

function endingOf(chance: number): Ending {
  if (chance < 0.03) return 'cancelled';
  return chance < 0.12 ? 'refused' : 'repaired';
}

function deviceOf({ book: { random }, stock }: Workshop, ending: Ending): Device {
  const model = random.pickWeighted(deviceModels);
  const problem = random.pickWeighted(problems.filter(({ of }) => of.includes(model.category)));
  const part = problem.part && stock.partFor(model, problem.part);
  const price = problem.labor * 100 + (part?.sellPrice ?? 0);
  const isHopeless = random.chance(problem.hopeless ?? 0);
  return {
    model,
    problem,
    price,
    decision: ending !== 'refused' ? 'accepted' : isHopeless ? 'not_repairable' : 'refused',
  };
}

function timeOf({ moves }: Cycle, status: CaseStatus): number | undefined {
  return moves.findLast(({ to }) => to === status)?.at;
}

function addCase(
  { book, hours, prices }: Workshop,
  repair: Repair,
  cycles: readonly Cycle[],
  { cycleId, isBilled }: { cycleId: string; isBilled: boolean },
): void {
  const { random, shop } = book;
  const [first] = cycles;
  const cycle = cycles.at(-1)!;
  const last = cycle.moves.at(-1);
  const { openedAt: receivedAt } = first!;
  const { devices, ...known } = repair;
  const price = devices.reduce((sum, device) => sum + device.price, 0);
  const isClosed = last !== undefined && isClosedStatus(last.to);
  const delivered = timeOf(first!, 'delivered');
  const warranties = devices.map(({ model }) => categories[model.category].warrantyDays);
  book.add(cases, receivedAt, {
    ...known,
    ...{ currency, receivedAt },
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
    estimatedPrice: random.chance(0.6) ? price : null,
    consentAccepted: true,
    consentAcceptedAt: receivedAt,
    trackingToken: prices.token(),
    warrantyUntil: delivered ? addDays(dayOf(delivered), Math.max(...warranties)) : null,
    invoiceNumber: isBilled ? book.numberAt('FAC', (delivered ?? last?.at)!) : null,
    ...(last?.to === 'cancelled' && { cancelReason: 'customer_withdrew' }),
  });
}

/** Answers the cycle's id. */
function addCycle(shop: Workshop, repair: Repair, cycle: Cycle): string {
  const { book } = shop;
  const { id: caseId, branchId, technicianId } = repair;
  const { number, openedAt, moves } = cycle;
  const last = moves.at(-1);
  const isBack = number > 1;
  const caseCycleId = book.add(caseCycles, openedAt, {
    ...{ caseId, branchId, technicianId, number, openedAt },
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
  let fromStatus: CaseStatus | null = isBack ? 'delivered' : null;
  for (const { to, at } of [{ to: 'pending' as const, at: openedAt }, ...moves]) {
    const userId = ['pending', 'delivered', 'cancelled'].includes(to)
      ? book.shop.staff.cashier
      : technicianId;
    const move = { fromStatus, toStatus: to, occurredAt: at, userId };
    book.add(caseStatusHistory, at, { ...move, caseId, caseCycleId, branchId });
    fromStatus = to;
  }
  call(shop, repair, cycle);
  return caseCycleId;
}

function addDevice(
  { book, prices, stock }: Workshop,
  { id: caseId, reference, branchId, technicianId }: Repair,
  cycle: Cycle & { caseCycleId: string },
  { model, problem, price, decision }: Device,
  itemIndex: number,
): void {
  const { random } = book;
  const { number, openedAt, caseCycleId } = cycle;
  const isBack = number > 1;
  const inspectedAt = timeOf(cycle, 'inspected');
  const decidedAt = timeOf(cycle, 'quote_accepted') ?? timeOf(cycle, 'quote_refused');
  const completedAt = timeOf(cycle, 'completed');
  const deliveredAt = timeOf(cycle, 'delivered');
  const returnedAt = deliveredAt ?? timeOf(cycle, 'returned_unrepaired') ?? null;
  const category = categories[model.category];
  const answer = decidedAt || (decision === 'not_repairable' && inspectedAt) ? decision : 'pending';
  const own = isBack ? 0 : price;
  const versionId = book.idAt(inspectedAt ?? openedAt);
  const caseItemId = book.add(caseItems, openedAt, {
    ...{ caseId, caseCycleId, branchId, itemIndex, cycle: number },
    labelCode: `${reference}${isBack ? `-R${number - 1}` : ''}-${itemIndex}`,
    deviceCategoryId: prices.categoryIds[model.category],
    ...{ brand: model.brand, model: model.model },
    color: random.pick(['Noir', 'Noir', 'Blanc', 'Bleu', 'Gris']),
    serialImei: `35${random.between(1_000_000_000_000, 9_999_999_999_999)}`,
    accessories: JSON.stringify(random.chance(0.2) ? ['charger'] : []),
    condition: JSON.stringify(problem.part === 'screen' ? ['cracked_screen'] : ['scratches']),
    reportedProblem: problem.label.fr,
    reportedProblemIds: JSON.stringify([prices.problemIds.get(problem)]),
    ...(inspectedAt && {
      diagnosis: problem.diagnosis,
      proposedRepair: decision === 'not_repairable' ? null : problem.repair,
      notRepairableReason: decision === 'not_repairable' ? 'Carte mère hors service' : null,
      laborPrice: problem.labor * 100,
      proposedPrice: decision === 'not_repairable' ? null : own,
    }),
    decision: answer,
    decisionAt: decidedAt ?? null,
    agreedPrice: answer === 'accepted' ? own : null,
    agreedQuoteVersionId: answer === 'accepted' ? versionId : null,
    diagnosisFee: answer === 'pending' || answer === 'accepted' ? 0 : category.diagnosisFee * 100,
    ...(isBack && { isWarrantyReturn: true, laborFree: true }),
    returnedAt,
    returnedBy: returnedAt === null ? null : book.shop.staff.cashier,
    ...(deliveredAt && {
      warrantyDays: category.warrantyDays,
      warrantyUntil: addDays(dayOf(deliveredAt), category.warrantyDays),
    }),
  });
  if (inspectedAt && decision !== 'not_repairable') {
    const status = answer === 'pending' ? 'proposed' : answer;
    const offer = { version: 1, amount: own, laborPrice: problem.labor * 100, cycle: number, status };
    const decided = decidedAt && { decidedAt, decidedVia: 'call' };
    book.add(quoteVersions, inspectedAt, {
      id: versionId,
      caseId,
      caseItemId,
      branchId,
      ...offer,
      ...decided,
    });
  }
  if (problem.part && answer === 'accepted') {
    const { id: partId, name, sku, buyPrice, sellPrice } = stock.partFor(model, problem.part);
    const casePartId = book.add(caseParts, decidedAt!, {
      ...{ caseId, caseItemId, branchId, partId, name, sku, buyPrice, sellPrice, cycle: number },
      lineTotal: sellPrice,
      warrantyFree: isBack,
      state: completedAt ? 'used' : 'planned',
      usedAt: completedAt ?? null,
      createdBy: technicianId,
    });
    const part = stock.partFor(model, problem.part);
    if (completedAt) stock.take(part, { type: 'case_use', at: completedAt, branchId, caseId, casePartId });
  }
}

/** Tells the customer the price, and that the device is ready; not everybody answers. */
function call({ book }: Workshop, { id: caseId, customerId, branchId }: Repair, cycle: Cycle): void {
  const { random, now, shop } = book;
  const talk = (at: number, context: string, outcome: string) => {
    if (at > now) return;
    const contact = { context, outcome, channel: random.pick(['call', 'call', 'whatsapp', 'sms']) };
    const by = { userId: shop.staff.cashier, occurredAt: at };
    book.add(caseContacts, at, { ...contact, ...by, caseId, customerId, branchId });
  };
  const inspectedAt = timeOf(cycle, 'inspected');
  const decidedAt = timeOf(cycle, 'quote_accepted') ?? timeOf(cycle, 'quote_refused');
  if (decidedAt) talk(decidedAt - MINUTE, 'quote', timeOf(cycle, 'quote_accepted') ? 'agreed' : 'refused');
  else if (inspectedAt && random.chance(0.4)) talk(inspectedAt + 30 * MINUTE, 'quote', 'no_answer');
  const readyAt = timeOf(cycle, 'ready_for_pickup');
  if (readyAt) talk(readyAt + 10 * MINUTE, 'ready', random.chance(0.75) ? 'reached' : 'no_answer');
}

/** A deposit for what is dear, the rest at the counter; some leave with a debt. Answers whether there is a bill. */
function takePayments(
  { book, hours, till }: Workshop,
  repair: Repair,
  cycle: Cycle,
  ending: Ending,
): boolean {
  const { random, now } = book;
  const { id: caseId, customerId, branchId, devices } = repair;
  const pay = (at: number, amount: number, type: 'deposit' | 'partial' | 'final') => {
    if (at <= now && amount > 0) till.receive({ at, amount, type, caseId, customerId, branchId });
  };
  if (ending === 'refused') {
    const returnedAt = timeOf(cycle, 'returned_unrepaired');
    const fees = devices.reduce((sum, { model }) => sum + categories[model.category].diagnosisFee * 100, 0);
    if (returnedAt) pay(returnedAt, fees, 'final');
    return returnedAt !== undefined;
  }
  if (ending === 'cancelled') return false;
  const total = devices.reduce((sum, { price }) => sum + price, 0);
  const deposit = total > 800_000 && random.chance(0.5) ? Math.floor(total / 300_000) * 100_000 : 0;
  pay(cycle.openedAt + 5 * MINUTE, deposit, 'deposit');
  const deliveredAt = timeOf(cycle, 'delivered');
  if (!deliveredAt) return false;
  const rest = total - deposit;
  if (random.chance(0.94)) pay(deliveredAt, rest, 'final');
  else {
    const half = Math.floor(rest / 200_000) * 100_000;
    pay(deliveredAt, half, 'partial');
    if (random.chance(0.6)) pay(hours.after(deliveredAt, random.between(40, 300)), rest - half, 'final');
  }
  return true;
}
