/*
 * Lets two devices of one shop work apart on the same repair, customer or part, syncs them, and
 * checks what the server refuses and what becomes of it afterwards. `openRepair` walks a repair to
 * a given status and shares it with both devices, so that what a test does next happens apart
 * until `meet` is called. The counter syncs first there, which is why refused operations gather at
 * the bench. They are settled with 'retry', 'keepServer' or 'discard', and the result tells
 * whether that worked.
 */
import { expect, it } from 'vitest';
import type { Permission } from '#core/auth/permissions.ts';
import type { CaseStatus } from '#core/codes/cases.ts';
import { newId } from '#core/data/new-id.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { dayOf } from '#core/time/day.ts';
import { MINUTE } from '#core/time/durations.ts';
import { readCaseRows } from '#documents/cases/read-case-rows.ts';
import { readCaseDevices } from '#features/cases/data/detail/case-device.ts';
import { deleteCase } from '#features/cases/data/edits/delete-case.ts';
import { assignTechnician } from '#features/cases/data/edits/edit-case.ts';
import { addDevice, markNotRepairable, removeDevice } from '#features/cases/data/edits/edit-devices.ts';
import { setExtraFees } from '#features/cases/data/edits/edit-prices.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { moveCaseStatus } from '#features/cases/data/workflow/move-case-status.ts';
import { recordCustomerDecision } from '#features/cases/data/workflow/record-decision.ts';
import { reopenCase } from '#features/cases/data/workflow/reopen.ts';
import { requoteCase } from '#features/cases/data/workflow/requote.ts';
import { likelyToReturn } from '#features/cases/data/workflow/returnable-devices.ts';
import { saveDiagnosis } from '#features/cases/data/workflow/save-diagnosis.ts';
import { createCustomer, updateCustomer } from '#features/customers/data/save-customer.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { recordCasePayment } from '#features/payments/data/index.ts';
import { openCounter } from '../testing/open-counter.ts';

/** A repair with this status that both devices know. */
async function openRepair(status: CaseStatus) {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const now = counter.now();
  const today = dayOf(now);
  const { writer } = counter.device;
  const caseId = newId(now);
  const intake = {
    id: caseId,
    customer: { name: 'Amel', phone: '+213550000001' },
    priority: 'normal',
  } as const;
  await writer.transaction(
    saveIntake,
    { ...intake, devices: [{ problem: 'Écran' }] },
    { currency: 'DZD', isOffline: false },
  );
  // The intake has a single device, so the first row is the one that the later steps name.
  const [device] = await counter.all(caseItems);
  const itemId = device!.id;
  // These statuses need more than a plain move: a diagnosis with a price of 9000, the customer's
  // answer, or a handover. The others on the way go through `moveCaseStatus`.
  const steps: Partial<Record<CaseStatus, () => Promise<unknown>>> = {
    inspected: () => diagnose(writer, 9000),
    quote_accepted: () =>
      writer.transaction(recordCustomerDecision, { caseId, entries: [{ itemId, isAccepted: true }] }),
    delivered: () => writer.transaction(handOverCase, { caseId, leavesDebt: true, today }),
  };
  const way: CaseStatus[] = [
    'inspected',
    'quote_accepted',
    'in_progress',
    'completed',
    'ready_for_pickup',
    'delivered',
  ];
  // For 'completed' the index is 3, so the slice holds four steps. 'pending' is not in the list:
  // its index is -1, the slice is empty, and the repair stays as the intake left it.
  for (const to of way.slice(0, way.indexOf(status) + 1)) {
    // A step from `steps` returns a promise, which is not nullish, so the plain move runs only
    // where no step is defined.
    await (steps[to]?.() ?? writer.transaction(moveCaseStatus, { caseId, to }));
  }
  // The order decides who wins: the counter's work is on the server before the bench's arrives.
  // The last sync brings the counter what was taken from the bench.
  const meet = async () => {
    for (const { device } of [counter, bench, counter]) await device.sync('good');
  };
  await meet();

  // As a function declaration this is hoisted, so `steps` can call it from above. A device on a
  // later visit has a row of its own, whose id must be passed instead of the default.
  function diagnose(by: typeof writer, proposedPrice: number, itemId = device!.id) {
    const found = { diagnosis: 'Dalle', proposedRepair: '', laborPrice: 0, proposedPrice };
    const entry = { ...found, itemId, notRepairable: false, notRepairableReason: '' };
    return by.transaction(saveDiagnosis, { caseId, entries: [entry], canSetPrice: true });
  }

  /** The whole of a first visit, and the beginning of the second. */
  async function mendAndTakeBack(by: typeof writer) {
    await diagnose(by, 9000);
    await by.transaction(recordCustomerDecision, { caseId, entries: [{ itemId, isAccepted: true }] });
    for (const to of ['in_progress', 'completed', 'ready_for_pickup'] as const)
      await by.transaction(moveCaseStatus, { caseId, to });
    // Nothing has been paid by now, so the handover has to accept that the price stays owed.
    await by.transaction(handOverCase, { caseId, leavesDebt: true, today });
    const why = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
    await by.transaction(reopenCase, { ...why, caseId, itemIds: [itemId], today });
  }
  return { counter, bench, meet, diagnose, mendAndTakeBack, caseId, itemId, now, today };
}

it('does an action again whole, whichever part of it somebody tries again', async () => {
  const { counter, bench, meet, caseId, itemId } = await openRepair('in_progress');
  const price = { itemId, amount: 12_000 };
  // This one action changes the status, the customer's decision, the price and the list of quote
  // versions, so taking over a part of it would leave them at odds.
  await bench.device.writer.transaction(requoteCase, { caseId, prices: [price], reason: 'hidden_fault' });
  await counter.device.writer.transaction(moveCaseStatus, { caseId, to: 'waiting_parts' });
  await meet();
  expect(await bench.read(cases, caseId)).toMatchObject({ status: 'waiting_parts' });
  // The repair is back in the status from which the bench named its new price, so the action can
  // apply again.
  await counter.device.writer.transaction(moveCaseStatus, { caseId, to: 'in_progress' });
  await meet();

  const [refused] = await bench.device.refused();
  // This request goes straight to the server for a single operation, past the device's `settle`.
  // An operation that belongs to a group is rejected there when it comes alone.
  const alone = {
    path: `/api/v1/sync/issues/${refused!.opId}/resolve`,
    body: { resolution: 'retry', changes: {} },
  };
  expect(await bench.device.api('good').call({ method: 'POST', ...alone })).toMatchObject({
    retry_result: { status: 'rejected', code: 'sync_group_failed' },
  });
  // The same operation succeeds through `settle`, and afterwards nothing is left among the
  // refused, so the rest of its action went along with it.
  expect(await bench.device.settle(refused!, 'retry')).toBe(true);
  await meet();
  expect(await bench.device.refused()).toEqual([]);
  for (const { read, all } of [counter, bench]) {
    expect(await read(cases, caseId)).toMatchObject({ status: 'inspected' });
    expect(await read(caseItems, itemId)).toMatchObject({ decision: 'pending', proposedPrice: 12_000 });
    // Two versions and not three: the refused attempt has left no second entry of 12,000.
    expect((await all(quoteVersions)).map(({ amount }) => amount)).toEqual([9000, 12_000]);
  }
});

it('puts no diagnosis on a repair that was cancelled meanwhile, however often somebody tries', async () => {
  const { counter, bench, meet, diagnose, caseId, itemId } = await openRepair('pending');
  await diagnose(bench.device.writer, 9000);
  await counter.device.writer.transaction(cancelCase, { caseId, reason: 'duplicate' });
  await meet();
  for (const { entity } of await bench.device.refused()) {
    // The list is read again for each entity, so that the retry uses the operation as it stands
    // now and not as it was before the previous retry.
    const again = (await bench.device.refused()).find((operation) => operation.entity === entity);
    expect(await bench.device.settle(again!, 'retry')).toBe(false);
  }
  await meet();
  // Neither the diagnosis nor its price may slip through by itself, even though its operations
  // were tried one after the other.
  expect(await counter.read(caseItems, itemId)).toMatchObject({ diagnosis: null, proposedPrice: null });
  expect(await counter.all(quoteVersions)).toEqual([]);
  expect(await bench.read(cases, caseId)).toMatchObject({ status: 'cancelled' });
});

it('takes no answer to a price of last time for one to the new price', async () => {
  const { counter, bench, meet, diagnose, caseId, itemId, now, today } = await openRepair('inspected');
  const { writer } = counter.device;
  const accepted = { caseId, entries: [{ itemId, isAccepted: true }], now };
  // Both devices accept the 9000 of the first visit. The bench does not sync until the counter has
  // finished that visit and begun another.
  await bench.device.writer.transaction(recordCustomerDecision, accepted);
  await writer.transaction(recordCustomerDecision, accepted);
  for (const to of ['in_progress', 'completed', 'ready_for_pickup'] as const)
    await writer.transaction(moveCaseStatus, { caseId, to });
  await writer.transaction(handOverCase, { caseId, leavesDebt: true, today });
  const why = { reason: 'other', laborFree: false, isOutOfWarrantyConfirmed: true } as const;
  await writer.transaction(reopenCase, { ...why, caseId, itemIds: [itemId], today });
  // Taking the device in again creates a second row with cycle 2, while `itemId` still names the
  // row of the first visit.
  const [back] = (await counter.all(caseItems)).filter(({ cycle }) => cycle === 2);
  await diagnose(writer, 5000, back!.id);
  await meet();
  const [refused] = await bench.device.refused();
  // The bench's yes was given for 9000. The new row asks 5000 and must stay undecided, however the
  // old answer is sent.
  expect(await bench.device.settle(refused!, 'retry')).toBe(false);
  await meet();
  expect(await counter.read(cases, caseId)).toMatchObject({ status: 'inspected' });
  expect(await counter.read(caseItems, back!.id)).toMatchObject({ decision: 'pending', proposedPrice: 5000 });
});

it('lets a device come back once, though two members took it in again', async () => {
  const { counter, bench, meet, caseId, itemId, today } = await openRepair('delivered');
  const why = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  // Neither device knows of the other's return, so both begin a second visit from the same
  // delivered repair.
  for (const { device } of [counter, bench])
    await device.writer.transaction(reopenCase, { ...why, caseId, itemIds: [itemId], today });
  await meet();
  const refused = await bench.device.refused();
  // A return is made of several operations, and they are refused together.
  expect(refused.length).toBeGreaterThan(1);
  // The last of them is taken here, to show that a retry fails from there too while the
  // colleague's return stands.
  expect(await bench.device.settle(refused.at(-1)!, 'retry')).toBe(false);
  const [left] = await bench.device.refused();
  expect(await bench.device.settle(left!, 'keepServer')).toBe(true);
  await meet();
  for (const { read, all } of [counter, bench]) {
    expect(await read(cases, caseId)).toMatchObject({ status: 'pending', currentCycle: 2 });
    // One row for the first visit and one for the return. If both returns had counted, there would
    // be another row with cycle 2.
    expect((await all(caseItems)).map(({ cycle }) => cycle)).toEqual([1, 2]);
  }
});

it('takes the fee and the technician of a return that was given up for that of a colleague', async () => {
  const { counter, bench, meet, caseId, itemId, today } = await openRepair('delivered');
  const { writer } = bench.device;
  const why = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  for (const { device } of [counter, bench])
    await device.writer.transaction(reopenCase, { ...why, caseId, itemIds: [itemId], today });
  // The fee and the technician build on the bench's own return, which the server is going to
  // refuse.
  await writer.transaction(setExtraFees, caseId, [fee('Colle', 200)]);
  await writer.transaction(assignTechnician, { caseId, technicianId: 'karim' });
  await meet();
  const tryAgain = async () => {
    // The refused operations are read at the start of each call, because the second call comes
    // after the return has been settled. Updates are picked out to leave the new rows of the
    // return aside.
    const changes = (await bench.device.refused()).filter(({ op }) => op === 'update');
    return [await bench.device.settle(changes[0]!, 'retry'), await bench.device.settle(changes[1]!, 'retry')];
  };
  // As long as the bench's own return is unsettled, the changes that were made on top of it cannot
  // go ahead.
  expect(await tryAgain()).toEqual([false, false]);
  const itsReturn = (await bench.device.refused()).find(({ op }) => op === 'create');
  // Giving up this return leaves the colleague's second visit as the one that counts, and the fee
  // and the technician can then go to it.
  await bench.device.settle(itsReturn!, 'keepServer');
  expect(await tryAgain()).toEqual([true, true]);
  await meet();
  for (const { read } of [counter, bench])
    expect(await read(cases, caseId)).toMatchObject({
      currentCycle: 2,
      extraFees: 200,
      technicianId: 'karim',
    });
});

/** Does something for which the member gets the right only after the server has refused it. */
async function doUnallowed({ device }: Member, work: (tx: SyncTransaction) => Promise<unknown>) {
  const { member } = device;
  await device.writer.transaction(work);
  // The work was written with the owner's rights and is sent without them, so the device takes it
  // and the server refuses it. The rights come back afterwards, so that a retry does not fail for
  // want of them.
  device.member = { ...member, isOwner: false };
  await device.sync('good');
  device.member = member;
}

/**
 * Each call makes a new id, so fees from two calls are different lines even if their labels are
 * equal.
 */
const fee = (label: string, amount: number) => ({ id: newId(), type: 'other', label, amount }) as const;

it.each(['is known to the server', 'waits to be sent'])(
  'bills a fee that is tried again, and one that the same device has added since and that %s',
  async (later) => {
    const { counter, bench, meet, caseId } = await openRepair('ready_for_pickup');
    await doUnallowed(bench, (tx) => setExtraFees(tx, caseId, [fee('Colle', 2000)]));
    // This list names only the second fee, since the first one was refused before it was written.
    await bench.device.writer.transaction(setExtraFees, caseId, [fee('Transport', 500)]);
    // Without this sync the second fee is still unsent when the first one is tried again.
    if (later === 'is known to the server') await meet();
    counter.pass(MINUTE);
    // The retry carries a list with 2000 and the repair has one with 500. Replacing one by the
    // other would bill 2000 or 500, so 2500 shows that the two were joined.
    expect(await bench.device.settle((await bench.device.refused())[0]!, 'retry')).toBe(true);
    await meet();
    for (const { read } of [counter, bench])
      expect(await read(cases, caseId)).toMatchObject({ extraFees: 2500 });
  },
);

it('bills no fee that was taken off again, though both were refused and are tried again', async () => {
  const { bench, meet, caseId } = await openRepair('ready_for_pickup');
  // The fee is not synced yet, so it leaves together with its removal and meets the same refusal.
  await bench.device.writer.transaction(setExtraFees, caseId, [fee('Colle', 2000)]);
  await doUnallowed(bench, (tx) => setExtraFees(tx, caseId, []));
  // Both retries must succeed, and the repair must still end without a fee: adding the line again
  // may not outlive its removal.
  for (const operation of await bench.device.refused())
    expect(await bench.device.settle(operation, 'retry')).toBe(true);
  await meet();
  expect(await bench.read(cases, caseId)).toMatchObject({ extraFees: 0, extraFeeLines: null });
});

it('keeps the label that a colleague gave a customer when a change of several parts is tried again', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const phone = { phone: '+213550000002', label: 'mobile', isPrimary: true, isWhatsapp: true } as const;
  const id = await counter.act((tx) => createCustomer(tx, { name: 'Amel', phones: [] }));
  await bench.sync();
  // The phone and the label travel in one change, so a retry has to bring in both.
  await doUnallowed(bench, (tx) =>
    updateCustomer(tx, id, { name: 'Amel', phones: [phone], tags: ['Fidèle'] }),
  );
  // The colleague writes the label straight to the column, which holds a JSON list as text.
  await counter.act((tx) => tx.update(customers, id, { tags: '["Professionnel"]' }));
  await bench.sync();
  expect(await bench.device.settle((await bench.device.refused())[0]!, 'retry')).toBe(true);
  // The customer began without labels and each side added one. The retry must add its own to the
  // list and not put its list in place of the other.
  expect(await bench.read(customers, id)).toMatchObject({ tags: '["Professionnel","Fidèle"]' });
});

it('brings no old price back with a delivery that is tried again after a later one', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const partId = await counter.stock((shop) =>
    shop.create(parts, { name: 'Écran', sellPrice: 1800, buyPrice: 900 }),
  );
  await bench.sync();
  await doUnallowed(bench, (tx) => receiveStock(tx, { lines: [{ partId, qty: 5, unitCost: 700 }] }));
  // The minute makes the counter's delivery the later one, although the retried delivery reaches
  // the server after it.
  counter.pass(MINUTE);
  await counter.act((tx) => receiveStock(tx, { lines: [{ partId, qty: 5, unitCost: 1200 }] }));
  expect(await bench.device.settle((await bench.device.refused())[0]!, 'retry')).toBe(true);
  await counter.sync();
  // Both deliveries count towards the stock, 5 + 5 = 10, but the buying price follows the later
  // delivery: 1200 and not the 700 that arrived last.
  expect(await counter.read(parts, partId)).toMatchObject({ qtyCache: 10, buyPrice: 1200 });
});

it('begins no second visit before the first was handed over, and takes all of both when it is tried again', async () => {
  const { counter, bench, meet, mendAndTakeBack, caseId } = await openRepair('pending');
  // The bench does the first visit and begins the second without a sync, so the server gets both
  // at once.
  await mendAndTakeBack(bench.device.writer);
  const owner = bench.device.member;
  // These rights cover moving a status and reopening, but they do not carry the first visit
  // through. The reopening would be allowed by itself, so something other than the rights has to
  // stop it.
  const permissions = new Set<Permission>(['cases.view_all', 'cases.change_status', 'cases.reopen']);
  // The version goes up with each change of rights, here to 2 and further down to 3.
  bench.device.member = { ...owner, isOwner: false, permissions, permissionsVersion: 2 };
  await meet();
  expect(await bench.refusal()).toBe('stale_status');
  expect(await counter.read(cases, caseId)).toMatchObject({ status: 'pending', currentCycle: 1 });

  bench.device.member = { ...owner, permissionsVersion: 3 };
  // The first refused operation is fetched anew each time, because one retry can settle several. A
  // retry that fails ends the test, so the loop cannot go on for ever.
  for (let [next] = await bench.device.refused(); next; [next] = await bench.device.refused())
    expect(await bench.device.settle(next, 'retry')).toBe(true);
  await meet();
  // The 9000 are those of the first visit, so its bill has survived the beginning of the second.
  for (const { read } of [counter, bench])
    expect(await read(cases, caseId)).toMatchObject({
      status: 'pending',
      currentCycle: 2,
      billedTotal: 9000,
    });
});

it.each<[string, string, (tx: SyncTransaction, caseId: string) => Promise<unknown>]>([
  ['cancels it', 'stale_status', (tx, caseId) => cancelCase(tx, { caseId, reason: 'duplicate' })],
  [
    'gives it to a colleague',
    'case_closed',
    (tx, caseId) => assignTechnician(tx, { caseId, technicianId: 'karim' }),
  ],
  [
    'adds a fee',
    'case_closed',
    (tx, caseId) => setExtraFees(tx, caseId, [{ id: newId(), type: 'other', label: 'Colle', amount: 2000 }]),
  ],
])(
  'leaves a repair that has come back as it is when somebody who still sees its last visit %s',
  async (_, refusal, change) => {
    const { counter, bench, meet, mendAndTakeBack, caseId } = await openRepair('pending');
    // The repair ends up 'pending' again, just as the bench still sees it. Its status alone does
    // not show that a whole visit lies between, so the visit has to count as well.
    await mendAndTakeBack(counter.device.writer);
    await counter.sync();
    await bench.device.writer.transaction((tx) => change(tx, caseId));
    await meet();
    expect(await bench.refusal()).toBe(refusal);
    // The bench has met the second visit by now, but its change was meant for the first one and
    // still does not carry over.
    expect(await bench.device.settle((await bench.device.refused())[0]!, 'retry')).toBe(false);
    const untouched = { status: 'pending', currentCycle: 2, extraFees: 0, technicianId: null };
    for (const { read } of [counter, bench]) expect(await read(cases, caseId)).toMatchObject(untouched);
  },
);

it('keeps a device on the visit that it was billed with, though somebody had removed it meanwhile', async () => {
  const { counter, bench, meet, caseId, itemId, today } = await openRepair('pending');
  const second = await counter.act((tx) => addDevice(tx, caseId, { problem: 'Batterie' }));
  await meet();
  // The removal stays on the bench while the counter hands the repair over and takes one device in
  // again.
  await bench.device.writer.transaction(removeDevice, { caseId, itemId: second, reason: 'Erreur' });
  // The status is set straight in the shop's data, which skips the diagnosis and the customer's
  // answer.
  await counter.stock((shop) => shop.update(cases, caseId, { status: 'ready_for_pickup' }));
  await counter.act((tx) => handOverCase(tx, { caseId, leavesDebt: true, today }));
  const why = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  await counter.act((tx) => reopenCase(tx, { ...why, caseId, itemIds: [itemId], today }));
  await meet();
  expect(await bench.refusal()).toBe('items_locked');
  // Two rows belong to the first visit and one to the return. Had the removal gone through, a
  // single 1 would be left.
  for (const { all } of [counter, bench])
    expect((await all(caseItems)).map(({ cycle }) => cycle)).toEqual([1, 1, 2]);
});

it('lets somebody take back their own return, not that of a colleague', async () => {
  const { counter, bench, meet, caseId, itemId, today } = await openRepair('delivered');
  const why = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  for (const { device } of [counter, bench])
    await device.writer.transaction(reopenCase, { ...why, caseId, itemIds: [itemId], today });
  // The bench means its own return, which is about to be refused. The cancellation must not fall
  // on the colleague's visit, which has the same number.
  await bench.device.writer.transaction(cancelCase, { caseId, reason: 'duplicate' });
  await meet();
  expect(await counter.read(cases, caseId)).toMatchObject({ status: 'pending', currentCycle: 2 });
  // Whoever holds the return that counts can still cancel it, so the refusal above was not about
  // the repair as such.
  await counter.act((tx) => cancelCase(tx, { caseId, reason: 'duplicate' }));
  expect(await counter.read(cases, caseId)).toMatchObject({ status: 'cancelled', currentCycle: 2 });
});

type Shop = Awaited<ReturnType<typeof openRepair>>;
type Member = Shop['bench'];
/**
 * The outer call fixes the answer, so that the tables below can hold ready-made actions. `seen`
 * carries the price that is answered, by default the 9000 from `openRepair`.
 */
const says =
  (isAccepted: boolean, proposedPrice = 9000) =>
  (by: Member, { caseId, itemId }: Shop) => {
    const entry = { itemId, isAccepted, seen: { proposedPrice } };
    return by.device.writer.transaction(recordCustomerDecision, { caseId, entries: [entry] });
  };
/**
 * 12,000 differs from the 9000 that the other device still shows, so an answer to the old price no
 * longer fits.
 */
const raises = (by: Member, { diagnose }: Shop) => diagnose(by.device.writer, 12_000);
const givesUp = (by: Member, { caseId, itemId }: Shop) =>
  by.device.writer.transaction(markNotRepairable, { caseId, itemId, reason: 'Oxydé' });

// The columns are the title, what the counter does, what the bench does without knowing of it, the
// refusal, the status that stays, and whether a retry is accepted.
it.each([
  ['a yes to a price that was raised', raises, says(true), 'version_conflict', 'inspected', true],
  ['a yes to what nobody can mend', givesUp, says(true), 'item_decision_locked', 'inspected', false],
  ['a no to a price that was raised', raises, says(false), 'version_conflict', 'inspected', true],
  ['a price for what nobody can mend', givesUp, raises, 'version_conflict', 'inspected', false],
  ['giving up what was agreed on', says(true), givesUp, 'version_conflict', 'quote_accepted', false],
  ['a price after the answer', says(true), raises, 'version_conflict', 'quote_accepted', false],
])(
  'refuses %s meanwhile, and lets who was later settle it',
  async (_, first, later, refusal, status, canBe) => {
    const shop = await openRepair('inspected');
    const { counter, bench, caseId } = shop;
    await first(counter, shop);
    await later(bench, shop);
    await shop.meet();
    expect(await bench.refusal()).toBe(refusal);
    for (const { read } of [counter, bench]) expect(await read(cases, caseId)).toMatchObject({ status });
    // An answer can be repeated once the raised price is known. Where the device was given up, or
    // the customer has agreed, the earlier decision stands against a retry too.
    expect(await bench.device.settle((await bench.device.refused())[0]!, 'retry')).toBe(canBe);
  },
);

it.each<[string, (tx: SyncTransaction, repair: { caseId: string; paymentId: string }) => Promise<unknown>]>([
  [
    'has added a fee',
    (tx, { caseId }) =>
      setExtraFees(tx, caseId, [{ id: newId(), type: 'other', label: 'Colle', amount: 2000 }]),
  ],
  ['has deleted the payment', (tx, { paymentId: id }) => deletePayment(tx, { id, reason: 'Erreur' })],
])('tells whoever lets a customer go as paid that a colleague %s', async (_, change) => {
  const { counter, bench, meet, caseId, today } = await openRepair('ready_for_pickup');
  // The payment equals the price of 9000, so the balance is 0 until the colleague changes
  // something.
  const payment = { id: newId(), caseId, amount: 9000, method: 'card_tpe', type: 'final' } as const;
  await counter.device.writer.transaction(recordCasePayment, payment);
  await meet();
  await counter.device.writer.transaction((tx) => change(tx, { caseId, paymentId: payment.id }));
  // The author saw a balance of 0. A fee of 2000 makes it 2000, and deleting the payment makes it
  // 9000, so in both cases the customer would leave with a debt nobody knew of.
  const handOver = { caseId, leavesDebt: false, today, seen: { balance: 0 } };
  await bench.device.writer.transaction(handOverCase, handOver);
  await meet();
  expect(await bench.refusal()).toBe('version_conflict');
  expect(await bench.read(cases, caseId)).toMatchObject({ status: 'ready_for_pickup' });
  // By now the bench has fetched the colleague's change, so trying again is a decision made with
  // the new balance in view.
  expect(await bench.device.settle((await bench.device.refused())[0]!, 'retry')).toBe(true);
  await meet();
  expect(await counter.read(cases, caseId)).toMatchObject({ status: 'delivered' });
});

it.each<[string, (shop: Shop) => Promise<unknown>, number, number]>([
  [
    'a colleague has named a lower one since',
    async ({ counter, bench, meet, diagnose }) => {
      // The bench names two prices before the counter names its own, but the counter's reaches the
      // server first. The second that passes lets the time of naming, not of arrival, decide for
      // 10,000. With the first 9000 that makes four versions.
      for (const price of [11_000, 12_000]) await diagnose(bench.device.writer, price);
      counter.pass(1000);
      await diagnose(counter.device.writer, 10_000);
      await meet();
    },
    10_000,
    4,
  ],
  [
    'it was refused, and is tried again after that of a colleague',
    async (shop) => {
      const { counter, bench, meet, diagnose, caseId, itemId } = shop;
      await raises(bench, shop);
      await givesUp(counter, shop);
      await meet();
      // Without a reason the device counts as repairable again, which clears the way for new
      // prices.
      await counter.act((tx) => markNotRepairable(tx, { caseId, itemId, reason: undefined }));
      await diagnose(counter.device.writer, 10_000);
      await meet();
      // The retry comes after the colleague's 10,000, so its 12,000 is now the latest. The
      // versions are 9000, 10,000 and 12,000: the refused attempt was not counted.
      expect(await bench.device.settle((await bench.device.refused())[0]!, 'retry')).toBe(true);
      await meet();
    },
    12_000,
    3,
  ],
])('offers, prints and bills the same price, though %s', async (_, namePrices, price, quoteVersion) => {
  const shop = await openRepair('inspected');
  const { counter, caseId, itemId } = shop;
  await namePrices(shop);
  expect(await counter.read(caseItems, itemId)).toMatchObject({ proposedPrice: price });
  // The printed document is read from the counter's own database, so its price and version must
  // agree with the device row checked above.
  const printed = await readCaseRows(counter.device.database, { tenantId: 'shop' }, caseId);
  expect(printed).toMatchObject({ quoteVersion, devices: [{ offer: { amount: price } }] });
  await says(true, price)(counter, shop);
  await shop.meet();
  expect(await counter.read(cases, caseId)).toMatchObject({ status: 'quote_accepted', billedTotal: price });
});

it('keeps a repair open while a device is in the shop that a colleague added meanwhile', async () => {
  const { counter, bench, meet, mendAndTakeBack, caseId, today } = await openRepair('pending');
  // The bench does not know of this device when it hands the repair over and takes it in again.
  const added = await counter.act((tx) => addDevice(tx, caseId, { problem: 'Batterie' }));
  await mendAndTakeBack(bench.device.writer);
  // The fee is meant for the second visit, which exists only on the bench so far.
  await bench.device.writer.transaction(setExtraFees, caseId, [fee('Colle', 200)]);
  await meet();
  const refused = await bench.device.refused();
  expect(refused.map(({ errorCode }) => errorCode)).toContain('items_not_returned');
  await bench.device.settle(refused.find(({ entity }) => entity === 'case_cycles')!, 'keepServer');
  // The return has been given up and the repair is still on its first visit, so the fee has no
  // visit to go to.
  expect(await bench.device.settle(refused.at(-1)!, 'retry')).toBe(false);
  // The steps up to 'ready_for_pickup' were taken. What stops is the handover, because it did not
  // mention the added device.
  for (const { read } of [counter, bench])
    expect(await read(cases, caseId)).toMatchObject({ status: 'ready_for_pickup', currentCycle: 1 });

  for (let [next] = await bench.device.refused(); next; [next] = await bench.device.refused())
    await bench.device.settle(next, 'keepServer');
  // Now the bench has both devices in its copy, so this handover includes the added one and gives
  // it a return date too.
  await bench.act((tx) => handOverCase(tx, { caseId, leavesDebt: true, today }));
  expect(await bench.read(cases, caseId)).toMatchObject({ status: 'delivered', billedTotal: 9000 });
  expect((await bench.read(caseItems, added)).returnedAt).not.toBeNull();
});

it('hands a repair over without a device that a colleague added, once somebody has read of it, and takes that in again', async () => {
  const { counter, bench, meet, mendAndTakeBack, caseId, today } = await openRepair('pending');
  const added = await counter.act((tx) => addDevice(tx, caseId, { problem: 'Batterie' }));
  await mendAndTakeBack(bench.device.writer);
  await meet();
  const handOver = (await bench.device.refused()).find(({ errorCode }) => errorCode === 'items_not_returned');
  // The refusal has told the bench of the added device. Trying again therefore means handing over
  // without it, and the server accepts that.
  expect(await bench.device.settle(handOver!, 'retry')).toBe(true);
  // What is left after the handover is given up, so the second visit that the bench had begun does
  // not come about.
  for (let [next] = await bench.device.refused(); next; [next] = await bench.device.refused())
    await bench.device.settle(next, 'discard');
  await meet();
  expect(await counter.read(cases, caseId)).toMatchObject({ status: 'delivered', billedTotal: 9000 });

  const why = { reason: 'other', laborFree: false, isOutOfWarrantyConfirmed: true } as const;
  const itemIds = likelyToReturn(await readCaseDevices(counter.device.database, caseId), today);
  // The device that stayed behind is proposed for the next visit, not the one that was handed
  // over.
  expect(itemIds).toEqual([added]);
  await counter.act((tx) => reopenCase(tx, { ...why, caseId, itemIds, today }));
  expect(await counter.read(cases, caseId)).toMatchObject({ status: 'pending', currentCycle: 2 });
  expect((await counter.all(caseItems)).at(-1)).toMatchObject({ cycle: 2, reportedProblem: 'Batterie' });
});

it('lets two technicians give up the same device', async () => {
  const shop = await openRepair('inspected');
  // Both reach the same result with the same reason, so the second one contradicts nothing.
  for (const member of [shop.counter, shop.bench]) await givesUp(member, shop);
  await shop.meet();
  expect(await shop.bench.refusal()).toBeUndefined();
});

it('tells whoever adds a device to a repair that a colleague has deleted', async () => {
  const { counter, bench, meet, caseId } = await openRepair('pending');
  await counter.device.writer.transaction(deleteCase, caseId, 'Erreur');
  // The bench still has the repair in its copy, so the device can be added there and the refusal
  // comes with the sync.
  await bench.device.writer.transaction(addDevice, caseId, { problem: 'Batterie' });
  await meet();
  expect(await bench.refusal()).toBe('entity_deleted');
});

it('takes no deposit for a repair that was given up, but an expense without its supplier', async () => {
  const counter = await openCounter();
  const { device, all } = counter;
  const { member, writer } = device;
  const supplierId = await writer.create(customers, { name: 'Grossiste' });
  const cost = { category: 'other', amount: 700, currency: 'DZD', method: 'cash' } as const;
  // The expense names its supplier but can stand without one, unlike the deposit below, which
  // belongs to its repair.
  await writer.create(expenses, { ...cost, supplierId, spentAt: counter.now() });
  const customer = { name: 'Amel', phone: '+213550000001' };
  const deposit = { amount: 2000, method: 'cash' } as const;
  const intake = {
    id: newId(),
    customer,
    priority: 'normal',
    devices: [{ problem: 'Écran' }],
    deposit,
  } as const;
  await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  // With this right alone the deposit could pass by itself, but the repair that it belongs to is
  // refused.
  device.member = { ...member, isOwner: false, permissions: new Set(['payments.create']) };
  await device.sync('good');
  // The owner's rights are back before anything is settled, so a retry that fails now does so for
  // another reason.
  device.member = member;
  const refusedTo = async (entity: string) =>
    (await device.refused()).find((operation) => operation.entity === entity)!;
  for (const entity of ['customers', 'cases']) await device.settle(await refusedTo(entity), 'discard');
  expect(await device.settle(await refusedTo('expenses'), 'retry')).toBe(true);
  // The repair was discarded just before, so there is nothing left for the deposit to belong to.
  expect(await device.settle(await refusedTo('payments'), 'retry')).toBe(false);
  expect([await all(expenses), await all(payments)]).toMatchObject([[{ amount: 700 }], []]);
});
