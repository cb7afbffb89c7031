/*
 * Tries ordered pairs of steps on a repair and checks that stock and reservations still agree on
 * the server and on both devices. Each pair gets a repair and a part of its own, so that all pairs
 * can run in one shop without touching each other. The part's id is the name of its pair, and
 * `repairOf` derives the other ids from it, which lets the steps and the final check find their
 * rows without a lookup. The devices sync before the steps and after them but not in between, so a
 * second member acts without knowing what the first one did.
 */
import { expect, it } from 'vitest';
import { sumOf } from '#core/data/group-by.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { dayOf } from '#core/time/day.ts';
import { removeDevice } from '#features/cases/data/edits/edit-devices.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { recordCustomerDecision } from '#features/cases/data/workflow/record-decision.ts';
import { reopenCase } from '#features/cases/data/workflow/reopen.ts';
import { addCaseParts } from '#features/parts/data/repair/add-case-parts.ts';
import { markCasePartUsed, removeCasePart } from '#features/parts/data/repair/change-case-part.ts';
import { adjustStock } from '#features/parts/data/stock/adjust-stock.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { inShop } from '../../in-shop.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { disagreements } from '../../testing/checks/disagreements.ts';
import { miscountedStock } from '../../testing/checks/miscounted-stock.ts';
import { openCounter } from '../../testing/open-counter.ts';
import type { SimulatedDevice } from '../../testing/simulated-device.ts';

/** A repair with two phones and a part of its own, of which one piece is used and two are planned. */
function repairOf(name: string) {
  // The ids follow from the name alone, so `open` and the steps arrive at the same rows
  // independently. Two repairs with the same name would collide.
  const [phone, tablet] = [`${name} (phone)`, `${name} (tablet)`];
  const line = { caseId: `${name} (repair)`, partId: name };
  // The used piece belongs to the tablet and the planned ones to the phone. Removing or refusing
  // the phone therefore concerns the planned line, while the used piece stays with a device that
  // is still in the repair.
  return {
    ...line,
    phone,
    tablet,
    used: { ...line, id: `${name} (used)`, caseItemId: tablet },
    planned: { ...line, id: `${name} (planned)`, caseItemId: phone },
  };
}

type Step = (device: SimulatedDevice, repair: ReturnType<typeof repairOf>) => Promise<unknown>;

/**
 * New lines go to the phone, so they share a device with the planned line and are affected when
 * the phone is removed or refused.
 */
const add =
  (state: 'used' | 'planned'): Step =>
  ({ writer }, { caseId, phone: caseItemId, partId }) =>
    writer.transaction(addCaseParts, { caseId, caseItemId, parts: [{ partId, qty: 1 }], state });

const partSteps: Readonly<Record<string, Step>> = {
  'use one': add('used'),
  'plan one': add('planned'),
  'use the planned': ({ writer }, { planned }) => writer.transaction(markCasePartUsed, planned),
  'drop the planned': ({ writer }, { planned }) => writer.transaction(removeCasePart, planned),
  'put the used back': ({ writer }, { used }) => writer.transaction(removeCasePart, used),
};

/** Other actions that move parts or affect them, by the repair's status in which they are possible. */
const repairSteps = {
  pending: {
    'find one': ({ writer }, { partId }) =>
      writer.transaction(adjustStock, { partId, change: { by: 1 }, reason: 'found' }),
    'receive one': ({ writer }, { partId }) =>
      writer.transaction(receiveStock, { lines: [{ partId, qty: 1, unitCost: 100 }] }),
    cancel: ({ writer }, { caseId }) => writer.transaction(cancelCase, { caseId, reason: 'duplicate' }),
    'remove the phone': ({ writer }, { caseId, phone: itemId }) =>
      writer.transaction(removeDevice, { caseId, itemId, reason: '' }),
  },
  inspected: {
    'refuse the phone': ({ writer }, { caseId, phone, tablet }) => {
      // The tablet is accepted in the same decision, so the repair goes on for one device while
      // the phone with the planned pieces drops out.
      const entries = [phone, tablet].map((itemId) => ({ itemId, isAccepted: itemId === tablet }));
      return writer.transaction(recordCustomerDecision, { caseId, entries });
    },
  },
  ready_for_pickup: {
    'hand over': ({ writer, now }, { caseId }) =>
      writer.transaction(handOverCase, { caseId, leavesDebt: true, today: dayOf(now()) }),
  },
  delivered: {
    'reopen for the tablet': ({ writer, now }, { caseId, tablet }) => {
      const because = { reason: 'same_problem', laborFree: false, isOutOfWarrantyConfirmed: true } as const;
      return writer.transaction(reopenCase, { caseId, itemIds: [tablet], ...because, today: dayOf(now()) });
    },
  },
} satisfies Record<string, Readonly<Record<string, Step>>>;

/** By how many pieces a step changes the stock. */
const moves: Readonly<Record<string, number>> = {
  'find one': 1,
  'receive one': 1,
  'put the used back': 1,
  'use one': -1,
  'use the planned': -2,
};
/**
 * Steps that end a repair without moving pieces. The last check of the test uses them to find
 * pairs whose second step came after the end.
 */
const closing = ['cancel', 'hand over'];

type Status = keyof typeof repairSteps;

const pairs = (Object.keys(repairSteps) as Status[]).flatMap((status) => {
  const own = Object.keys(repairSteps[status]);
  const steps: [string, Step][] = Object.entries({ ...partSteps, ...repairSteps[status] });
  // Both orders of two steps are formed, and a step is also paired with itself, as when two
  // members both use the planned pieces.
  const ordered = steps.flatMap((first) => steps.map((second) => [first, second] as const));
  // The shared steps are paired among themselves only under `pending`, since other statuses would
  // repeat them. That leaves 9 × 9 = 81 pairs there and 6 × 6 - 5 × 5 = 11 for each of the other
  // three statuses, 114 in all.
  return ordered
    .map(([[first, doFirst], [second, doSecond]]) => ({
      partId: `${status}: ${first}, ${second}`,
      status,
      names: [first, second],
      steps: [doFirst, doSecond] as const,
    }))
    .filter(({ names }) => status === 'pending' || names.some((name) => own.includes(name)));
});

async function open(shop: ShopWriter, customerId: string, partId: string, status: Status): Promise<void> {
  const { caseId, phone, tablet, used, planned } = repairOf(partId);
  const { now } = shop;
  const closedAt = status === 'delivered' ? now : null;
  // Cycle and case refer to each other. The cycle can come first because the id of the case is
  // already known, and the case then takes the id that this call returns.
  const currentCycleId = await shop.create(caseCycles, { caseId, number: 1, openedAt: now, closedAt });
  const intake = { reference: partId, trackingToken: partId, currency: 'DZD', receivedAt: now };
  const standing = { status, statusChangedAt: now, closedAt, currentCycleId };
  await shop.create(cases, { id: caseId, customerId, ...intake, ...standing });
  for (const [index, id] of [phone, tablet].entries()) {
    const device = { caseId, caseCycleId: currentCycleId, itemIndex: index + 1, labelCode: id };
    await shop.create(caseItems, { id, ...device, reportedProblem: 'Écran' });
  }
  await shop.create(parts, { id: partId, name: 'Écran', sellPrice: 900 });
  // Nine pieces come in here and one leaves with the used line below, so a repair starts with a
  // stock of 8, of which the planned line wants 2.
  await shop.create(stockMovements, { partId, type: 'initial', qty: 9, occurredAt: now });
  const line = { name: 'Écran', sellPrice: 900, lineTotal: 900 };
  await shop.create(caseParts, { ...line, ...planned, qty: 2, state: 'planned' });
  await shop.create(caseParts, { ...line, ...used, qty: 1, state: 'used' });
  const taken = { partId, caseId, casePartId: used.id, type: 'case_use' } as const;
  // Bears the id of the used line, so that the piece that left can be traced to the line that took
  // it.
  await shop.create(stockMovements, { ...taken, qty: -1, occurredAt: now });
}

/** The app may refuse with an explanation, and then writes nothing. */
const attempt = (step: Promise<unknown>) =>
  step.catch((error: unknown) => {
    // A refusal is a valid outcome of a pair, such as dropping the planned line twice. Any other
    // error must still fail the test.
    if (!(error instanceof ExplainedError)) throw error;
  });

// The last two columns name the device that does the second step and the one that syncs first
// afterwards. The first step is done at the counter in all three rows.
it.each([
  ['by one member', 'counter', 'counter'],
  ['by two members, the first heard first', 'bench', 'counter'],
  ['by two members, the second heard first', 'bench', 'bench'],
] as const)(
  'keeps the stock and what is reserved through any two steps %s',
  async (_, second, heardFirst) => {
    const counter = await openCounter();
    const members = { counter: counter.device, bench: counter.beside('karim').device };
    const devices = Object.values(members);
    await inShop(counter.server, 'shop', async (shop) => {
      const customerId = await shop.create(customers, { name: 'Amel' });
      for (const { partId, status } of pairs) await open(shop, customerId, partId, status);
    });
    // Both devices must know all repairs before the first step, since they do not hear from the
    // server again until the steps are done.
    for (const device of devices) await device.sync('good');

    for (const { partId, steps } of pairs) {
      await attempt(steps[0](members.counter, repairOf(partId)));
      await attempt(steps[1](members[second], repairOf(partId)));
    }
    const { database } = counter.server;
    // The first sync decides whose work the server hears first. The two rounds after it bring in
    // the other device's work and carry the results back to both.
    for (const device of [members[heardFirst], ...devices, ...devices]) await device.sync('good');
    expect(await miscountedStock(database, devices)).toEqual([]);
    expect(await disagreements(database, devices)).toEqual([]);

    // Closing and reopening move no pieces. Parts that are corrected afterwards do.
    const miscounted = (await counter.all(parts)).filter(({ id, qtyCache }) => {
      const { status, names } = pairs.find(({ partId }) => partId === id)!;
      // The exact stock is checked only where the repair was already closed at the start, or was
      // closed by a first step that the server also heard first. At most one step of such a pair
      // moves pieces: "hand over, put the used back" must give 8 + 0 + 1 = 9, and "reopen for the
      // tablet, use the planned" 8 + 0 - 2 = 6. Steps missing from `moves` count as 0.
      const isOver = status === 'delivered' || (heardFirst === 'counter' && closing.includes(names[0]!));
      return isOver && qtyCache !== 8 + sumOf(names, (name) => moves[name] ?? 0);
    });
    // Compares ids instead of a number, so a failure names the status and the two steps at fault.
    expect(miscounted.map(({ id }) => id)).toEqual([]);
  },
);
