/*
 * Plays whole repairs through, from intake to hand-over, cancellation or return, and checks the
 * totals, statuses and refusals they leave behind. Each test opens a counter of its own, takes in
 * a repair with takeIn and drives it on with pay, move or the functions that the features offer.
 * Changes usually go through counter.act, while counter.stock prepares rows on the shop's side.
 * Where a test calls the device's writer directly and syncs later, it compares what the device
 * works out alone with what holds after the server has answered. The steps within a test build on
 * each other, so their order matters.
 */
import { expect, it } from 'vitest';
import type { CaseStatus } from '#core/codes/cases.ts';
import type { ContactOutcome } from '#core/codes/contacts.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { readVisitBill } from '#core/money/visit-bill.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { HOUR } from '#core/time/durations.ts';
import { callbackTime, listCaseContacts } from '#features/cases/data/detail/case-contacts.ts';
import { deleteCase } from '#features/cases/data/edits/delete-case.ts';
import { assignTechnician } from '#features/cases/data/edits/edit-case.ts';
import { markNotRepairable } from '#features/cases/data/edits/edit-devices.ts';
import { setExtraFees } from '#features/cases/data/edits/edit-prices.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { moveCaseStatus } from '#features/cases/data/workflow/move-case-status.ts';
import { recordContact } from '#features/cases/data/workflow/record-contact.ts';
import { recordCustomerDecision } from '#features/cases/data/workflow/record-decision.ts';
import { reopenCase } from '#features/cases/data/workflow/reopen.ts';
import { requoteCase } from '#features/cases/data/workflow/requote.ts';
import { saveDiagnosis, storedDiagnosis } from '#features/cases/data/workflow/save-diagnosis.ts';
import { listClosedCycles } from '#features/reports/data/closed-cycles.ts';
import { changeSettings } from '../../store/change-settings.ts';
import { type Counter, openCounter } from '../../testing/open-counter.ts';

/**
 * The warranty of 90 days reappears below as a date. The fee of 500 is only a default: a refused
 * device is billed 0 until a fee is named at the hand-over.
 */
const phone = { name: 'Téléphone', defaultWarrantyDays: 90, defaultDiagnosisFee: 500 };

/**
 * Creates the rows of one intake and returns their ids. The optional bill lets a test send a visit
 * with terms of its own choosing.
 */
async function takeIn(counter: Counter, bill?: string) {
  const deviceCategoryId = await counter.stock((shop) => shop.create(deviceCategories, phone));
  const now = counter.now();
  // The order of the rows counts. The cycle's step looks up the repair and stops if there is none,
  // and the device's step needs the repair to check its status and build the label.
  return counter.act(async (tx) => {
    const customerId = await tx.create(customers, { name: 'Amine Toumi' });
    const intake = { reference: 'MNT-000001', receivedAt: now, statusChangedAt: now, currency: 'DZD' };
    const caseId = await tx.create(cases, { ...intake, trackingToken: 'token', customerId });
    // As the repair has no current cycle yet, cycleStep takes this one for the first visit, makes
    // it current and notes the move to 'pending' in the history.
    const cycleId = await tx.create(caseCycles, { caseId, number: 1, openedAt: now, bill });
    const device = { itemIndex: 1, labelCode: 'MNT-000001-1', reportedProblem: 'Écran cassé' };
    const itemId = await tx.create(caseItems, { ...device, caseId, caseCycleId: cycleId, deviceCategoryId });
    return { customerId, caseId, cycleId, itemId };
  });
}

/**
 * Pays an amount and allots the whole of it to one repair, in a single act. The payment number is
 * made from the amount, so two payments in one test take different amounts to keep their numbers
 * apart.
 */
function pay(
  counter: Counter,
  { customerId, caseId }: { customerId: string; caseId: string },
  amount: number,
  method: PaymentMethod = 'cash',
) {
  return counter.act(async (tx) => {
    const money = { number: `PAY-${amount}`, amount, method, type: 'partial', currency: 'DZD' } as const;
    const paymentId = await tx.create(payments, { ...money, receivedAt: counter.now(), customerId, caseId });
    await tx.create(paymentAllocations, { paymentId, caseId, amount });
  });
}

/**
 * Asks for a status directly, without the checks of moveCaseStatus. The target is a plain string,
 * so that a test can also ask for a move that has to be refused.
 */
const move = (counter: Counter, caseId: string, to: string, meta: WireRow = {}) =>
  counter.act((tx) => tx.transition(cases, caseId, to, { meta }));

it('keeps the books of a repair until it is delivered, and when it comes back', async () => {
  const counter = await openCounter();
  const repair = await takeIn(counter);
  const { caseId, itemId, cycleId, customerId } = repair;
  await pay(counter, repair, 2000);
  // The balance is what was billed less what was paid: nothing is agreed yet, so 0 - 2000 gives
  // -2000, money held in the customer's favour.
  expect(await counter.read(cases, caseId)).toMatchObject({
    billedTotal: 0,
    balance: -2000,
    currentCycleId: cycleId,
  });

  await move(counter, caseId, 'inspected');
  expect((await counter.read(cases, caseId)).needsContact).toBe(true);
  // The answer is stored before the status moves, in the same act, so that the repair is accepted
  // with its price already known.
  await counter.act(async (tx) => {
    await tx.update(caseItems, itemId, { decision: 'accepted', agreedPrice: 9000 });
    await tx.transition(cases, caseId, 'quote_accepted');
  });
  for (const status of ['in_progress', 'completed', 'ready_for_pickup']) await move(counter, caseId, status);
  // The customer leaves with 7000 still open, and leave_debt says that this is intended.
  await move(counter, caseId, 'delivered', {
    handover: { leave_debt: true, pickup_signature_id: 'signature' },
  });
  // 9000 agreed less 2000 paid leaves 7000. The warranty date lies 90 days after 1 January 2026,
  // as the category sets it.
  expect(await counter.read(cases, caseId)).toMatchObject({
    outcome: 'delivered',
    closedBy: 'amel',
    invoiceNumber: 'FAC-000001',
    pickupSignatureId: 'signature',
    agreedTotal: 9000,
    billedTotal: 9000,
    paidTotal: 2000,
    balance: 7000,
    warrantyUntil: '2026-04-01',
  });
  // The customer's totals follow from the repair: the open 7000 counts as debt, the 2000 went into
  // the bill and left no credit, and the one repair has moved from open to closed.
  expect(await counter.read(customers, customerId)).toMatchObject({
    balanceCache: 7000,
    debtTotal: 7000,
    totalPaidCache: 2000,
    creditCache: 0,
    casesCount: 1,
    openCasesCount: 0,
    closedCasesCount: 1,
  });

  // The new cycle comes before the change of status, because cycleStep asks whether the repair can
  // come back while it still counts as delivered. Number 2 is accepted because it is the current
  // cycle 1 plus 1.
  await counter.act(async (tx) => {
    const again = { caseId, number: 2, labelSuffix: 'R1', openedAt: counter.now(), laborFree: true };
    const caseCycleId = await tx.create(caseCycles, again);
    const device = { itemIndex: 1, labelCode: 'MNT-000001-R1-1', reportedProblem: 'Écran noir', cycle: 2 };
    // Naming the earlier device marks this one as a return, which lets it past refuseTooLate
    // although the repair is not open for pricing yet.
    await tx.create(caseItems, { ...device, caseId, caseCycleId, reopenedFromItemId: itemId });
    await tx.transition(cases, caseId, 'pending', { meta: { reopen: { reason: 'same_problem' } } });
  });
  // The new visit has no agreed price, so agreedTotal starts again at 0, while billedTotal still
  // holds the 9000 of the first visit. The reopenCount is the cycle number less one: 2 - 1 = 1.
  expect(await counter.read(cases, caseId)).toMatchObject({
    closedAt: null,
    outcome: null,
    currentCycle: 2,
    reopenCount: 1,
    agreedTotal: 0,
    billedTotal: 9000,
  });
  expect(await counter.read(caseCycles, cycleId)).toMatchObject({ billedTotal: 9000, outcome: 'delivered' });
  const history = (await counter.all(caseStatusHistory)).map(({ toStatus }) => toStatus);
  // The first 'pending' is written by cycleStep at the intake, the last one by the transition. For
  // a return cycleStep notes no move itself, otherwise 'pending' would stand there twice at the
  // end.
  expect(history).toEqual([
    'pending',
    'inspected',
    'quote_accepted',
    'in_progress',
    'completed',
    'ready_for_pickup',
    'delivered',
    'pending',
  ]);
});

// The same calls and offers are played with and without a connection, because the device has to
// reach the same answers on its own as it does with the server.
it.each(['with', 'without'])('knows %s a connection whom to call', async (how) => {
  const counter = await openCounter();
  const { caseId, itemId } = await takeIn(counter);
  const isToCall = async () => (await counter.read(cases, caseId)).needsContact;
  // The agreed time to call back depends on both the repair and its contacts, so both are read
  // afresh each time.
  const callbackAt = async () => {
    const contacts = await listCaseContacts(
      counter.device.database,
      someViewer({ tenantId: 'shop' }),
      caseId,
    );
    return callbackTime(await counter.read(cases, caseId), contacts);
  };
  const call = async (outcome: ContactOutcome) => {
    // An hour passes before each contact, so that it clearly comes after the offer or call before
    // it. Whether to call depends on which of them was last.
    counter.pass(HOUR);
    // Only a wish to be called back carries a time. The value 99 is merely recognisable in the
    // check further down.
    const wanted = outcome === 'call_back' ? 99 : null;
    const contact = { channel: 'call', context: 'quote', outcome, callbackAt: wanted } as const;
    await counter.act((tx) => recordContact(tx, { caseId, contact }));
    return isToCall();
  };
  const offer = async (proposedPrice: number) => {
    counter.pass(HOUR);
    // Starts from the diagnosis as stored and replaces only the text and the price, so that the
    // rest of the device stays as it was.
    const device = storedDiagnosis(await counter.read(caseItems, itemId));
    const entries = [{ ...device, diagnosis: 'Écran', proposedPrice }];
    await counter.act((tx) => saveDiagnosis(tx, { caseId, entries, canSetPrice: true }));
    return isToCall();
  };
  const work = async () => {
    // The entries are awaited from left to right, so these are three calls in a row. Asking for a
    // call back or not answering leaves the customer on the list, and only reaching them takes
    // them off.
    expect([await call('call_back'), await call('no_answer'), await call('reached')]).toEqual([
      true,
      true,
      false,
    ]);
    // A new price has to be told, even though the customer was reached just before.
    expect([await offer(9000), await call('reached')]).toEqual([true, false]);
    // Raising the price from 9000 to 11000 calls for another contact. After that was settled, a
    // wish to be called back puts the customer on the list again.
    expect([await offer(11_000), await call('reached'), await call('call_back')]).toEqual([
      true,
      false,
      true,
    ]);

    expect(await callbackAt()).toBe(99);
    counter.pass(HOUR);
    const entries = [{ itemId, isAccepted: false }];
    // The refusal answers the open question, so both the need to call and the time agreed for it
    // lapse.
    await counter.act((tx) => recordCustomerDecision(tx, { caseId, entries }));
    expect([await isToCall(), await callbackAt()]).toEqual([false, undefined]);
    const prices = [{ itemId, amount: 8000 }];
    await counter.act((tx) => requoteCase(tx, { caseId, prices, reason: 'commercial_gesture' }));
    // The new offer has to be told, but the old time of 99 must not come back with it: that call
    // was about the earlier price.
    expect([await isToCall(), await callbackAt()]).toEqual([true, undefined]);
    await counter.act((tx) => recordCustomerDecision(tx, { caseId, entries }));
    // A call back is left open on purpose here, so that the next step can show that handing the
    // device back ends it.
    expect(await call('call_back')).toBe(true);

    await counter.act((tx) => moveCaseStatus(tx, { caseId, to: 'returned_unrepaired' }));
    expect(await isToCall()).toBe(false);
    const because = { reason: 'other', laborFree: false, isOutOfWarrantyConfirmed: true } as const;
    await counter.act((tx) => reopenCase(tx, { caseId, itemIds: [itemId], ...because, today: '2026-05-01' }));
    // The wish left open by the last visit must not carry over into the new one.
    expect(await isToCall()).toBe(false);
  };
  // Offline, the whole story is played before the connection returns. The check below then shows
  // that the final answer is still the same.
  await (how === 'with' ? work() : counter.offline(work));
  expect(await isToCall()).toBe(false);
});

it('begins anew with a repair that comes back: what was promised, estimated and printed was for the last time', async () => {
  const counter = await openCounter();
  const { caseId, itemId } = await takeIn(counter);
  await counter.act((tx) => tx.update(cases, caseId, { promisedAt: 9, estimatedPrice: 8000 }));
  // The counts are set on the shop's side, as if the papers had been printed earlier.
  await counter.stock((shop) =>
    shop.update(cases, caseId, { printCounts: '{"receipt":1,"invoice":1,"payment_receipt":2}' }),
  );
  await counter.act((tx) => tx.update(caseItems, itemId, { decision: 'accepted', agreedPrice: 9000 }));
  const way = ['inspected', 'quote_accepted', 'in_progress', 'completed', 'ready_for_pickup', 'delivered'];
  for (const status of way) await move(counter, caseId, status);
  // Earlier prints were only a pro forma.
  expect((await counter.read(cases, caseId)).printCounts).toBe('{"receipt":1,"payment_receipt":2}');

  const because = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  const reopening = { caseId, itemIds: [itemId], ...because, today: '2026-05-01', now: counter.now() };
  // Receipts and invoices are counted per visit and start again, while the count of payment
  // receipts goes on: of {"receipt":1,"payment_receipt":2} only the 2 remains.
  const afresh = { promisedAt: null, estimatedPrice: null, printCounts: '{"payment_receipt":2}' };
  // The device reopens the repair alone first, so the check before the sync covers its own result.
  // The check after it shows that the server's step arrives at the same values.
  await counter.device.writer.transaction(reopenCase, reopening);
  expect(await counter.read(cases, caseId)).toMatchObject(afresh);
  await counter.device.sync('good');
  expect(await counter.read(cases, caseId)).toMatchObject({ ...afresh, currentCycle: 2 });
});

it('charges the diagnosis of a device that goes back as it came once somebody names a fee', async () => {
  const counter = await openCounter();
  const { caseId, itemId } = await takeIn(counter);
  await move(counter, caseId, 'inspected');
  await counter.act(async (tx) => {
    await tx.update(caseItems, itemId, { decision: 'refused' });
    await tx.transition(cases, caseId, 'quote_refused');
  });
  // The customer has refused, and the category's default of 500 is not charged by itself.
  expect((await counter.read(cases, caseId)).billedTotal).toBe(0);
  // The fee named at the hand-over counts, not the default: 300 is billed instead of 500. Nothing
  // was repaired, so no warranty begins.
  const fees = [{ item_id: itemId, amount: 300 }];
  await move(counter, caseId, 'returned_unrepaired', {
    handover: { leave_debt: true, diagnosis_fees: fees },
  });
  expect(await counter.read(cases, caseId)).toMatchObject({
    billedTotal: 300,
    diagnosisFeesTotal: 300,
    warrantyUntil: null,
  });
});

it('notes when somebody found that a device cannot be mended', async () => {
  const counter = await openCounter();
  const { caseId, itemId } = await takeIn(counter);
  await move(counter, caseId, 'inspected');
  const { device } = counter;
  // Only the device has acted so far, so the check that follows shows that it notes the time
  // without waiting for the server.
  await device.writer.transaction(markNotRepairable, { caseId, itemId, reason: 'Carte mère' });
  const { decisionAt } = await counter.read(caseItems, itemId);
  expect(decisionAt).not.toBeNull();
  await device.sync('good');
  // deviceStep fills in a time of its own when the operation brings none, so the two may differ
  // slightly. Less than a second apart still counts as the same moment.
  expect(Math.abs((await counter.read(caseItems, itemId)).decisionAt! - decisionAt!)).toBeLessThan(1000);
});

it('reports a repair as soon as it is handed over, as the work of who had it last', async () => {
  const counter = await openCounter();
  const { caseId, itemId } = await takeIn(counter);
  const { writer } = counter.device;
  await counter.act((tx) => assignTechnician(tx, { caseId, technicianId: 'karim' }));
  await counter.act((tx) => assignTechnician(tx, { caseId, technicianId: 'lina' }));
  await counter.act((tx) => tx.update(caseItems, itemId, { decision: 'accepted', agreedPrice: 9000 }));
  const reported = async () => {
    // The condition 1 is true for every row, so no closed visit is filtered out.
    const cycles = await listClosedCycles(counter.device.database, someViewer(), sql`1`);
    return cycles.map(({ technicianId, billed }) => [technicianId, billed]);
  };

  const way = ['inspected', 'quote_accepted', 'in_progress', 'completed', 'ready_for_pickup', 'delivered'];
  // The moves stay on the device, so that the report is checked once before the sync and once
  // after it.
  for (const to of way as CaseStatus[]) await writer.transaction(moveCaseStatus, { caseId, to });
  expect(await reported()).toEqual([['lina', 9000]]);
  await counter.device.sync('good');
  expect(await reported()).toEqual([['lina', 9000]]);

  const because = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  await counter.act((tx) => reopenCase(tx, { caseId, itemIds: [itemId], ...because, today: '2026-05-01' }));
  // Another technician takes over the second visit. The closed one keeps the technician who had it
  // at the hand-over, and the visit still open is not reported yet.
  await counter.act((tx) => assignTechnician(tx, { caseId, technicianId: 'karim' }));
  expect(await reported()).toEqual([['lina', 9000]]);
});

// In both cases the repair itself ends at 0 paid. The choice decides where the 2000 go: they stay
// as credit, which shows as a balance of -2000, or they leave the customer's account altogether.
it.each([
  ['keep_as_credit', { creditCache: 2000, balanceCache: -2000 }],
  ['refund', { creditCache: 0, balanceCache: 0, totalPaidCache: 0 }],
])('gives back what a cancelled repair was paid: %s', async (handling, customer) => {
  const counter = await openCounter();
  const repair = await takeIn(counter);
  await pay(counter, repair, 2000);
  await move(counter, repair.caseId, 'cancelled', {
    cancel: { reason: 'duplicate', payment_handling: handling },
  });
  expect(await counter.read(cases, repair.caseId)).toMatchObject({
    cancelReason: 'duplicate',
    paidTotal: 0,
    balance: 0,
  });
  expect(await counter.read(customers, repair.customerId)).toMatchObject(customer);
});

it('bills a repair that came back and is cancelled as before, without the fee that was added since', async () => {
  const counter = await openCounter();
  const { caseId, itemId, customerId, cycleId } = await takeIn(counter);
  // Sets up a repair in its second visit directly. The first visit was billed 9500, which differs
  // from the agreed 9000, so the result shows that the figure of the closed cycle is kept and not
  // worked out anew.
  await counter.stock(async (shop) => {
    const { now } = shop;
    await shop.update(caseItems, itemId, { decision: 'accepted', agreedPrice: 9000 });
    await shop.update(caseCycles, cycleId, { closedAt: now, outcome: 'delivered', billedTotal: 9500 });
    const currentCycleId = await shop.create(caseCycles, { caseId, number: 2, openedAt: now });
    await shop.update(cases, caseId, { currentCycle: 2, currentCycleId, extraFees: 800 });
  });
  // 9800 paid against the 9500 of the first visit leaves 300 as credit. With the added fee of 800
  // the bill would be 10300, and nothing would be left over.
  await pay(counter, { caseId, customerId }, 9800);
  const { device } = counter;
  await device.writer.transaction(cancelCase, { caseId, reason: 'duplicate' });
  // The round without a connection has to come first, because the sync in the second round cannot
  // be undone.
  for (const line of ['without', 'with'] as const) {
    if (line === 'with') await device.sync('good');
    expect(await counter.read(cases, caseId)).toMatchObject({ billedTotal: 9500, balance: 0 });
    expect((await counter.read(customers, customerId)).creditCache).toBe(300);
  }
});

it('leaves out the fees that were waived when the device went back as it came, once it returns and is repaired', async () => {
  const counter = await openCounter();
  const { caseId, itemId } = await takeIn(counter);
  const { writer } = counter.device;
  const taxi = { id: newId(), type: 'delivery', label: 'Taxi', amount: 800 } as const;
  await writer.transaction(setExtraFees, caseId, [taxi]);
  await counter.act((tx) => tx.update(caseItems, itemId, { decision: 'refused' }));
  for (const status of ['inspected', 'quote_refused', 'returned_unrepaired'])
    await move(counter, caseId, status);
  const because = { reason: 'other', laborFree: false, isOutOfWarrantyConfirmed: true } as const;
  await writer.transaction(reopenCase, { caseId, itemIds: [itemId], ...because, today: '2026-05-01' });
  // The reopening clears the lines together with their sum, so that the taxi of the last visit is
  // not charged in the new one.
  expect(await counter.read(cases, caseId)).toMatchObject({ extraFeeLines: null, extraFees: 0 });
  // A device that comes back has a new row for its new visit. An answer on the old row would be
  // refused as 'stale_status', because it belongs to an earlier cycle.
  const again = (await counter.all(caseItems)).find(({ cycle }) => cycle === 2)!;
  await counter.act((tx) => tx.update(caseItems, again.id, { decision: 'accepted', agreedPrice: 9500 }));
  // The bill is 9500 and not 10300: the waived 800 must not return once there is a repair to
  // charge.
  expect(await counter.read(cases, caseId)).toMatchObject({ extraFeeLines: null, billedTotal: 9500 });
});

it('refuses what would falsify the books', async () => {
  const counter = await openCounter();
  const repair = await takeIn(counter);
  // A new repair is 'pending' and cannot jump to either status. After the refusal it has to read
  // 'pending' again, so the attempt leaves no trace.
  for (const status of ['delivered', 'shipped']) {
    await move(counter, repair.caseId, status);
    expect(await counter.refusal()).toBe('invalid_transition');
    expect((await counter.read(cases, repair.caseId)).status).toBe('pending');
  }

  // The customer has no credit to pay with, so the 700 are refused and must not count as paid.
  await pay(counter, repair, 700, 'customer_credit');
  expect(await counter.refusal()).toBe('insufficient_credit');
  expect((await counter.read(cases, repair.caseId)).paidTotal).toBe(0);

  // With real money booked on it, the repair can no longer be deleted, or the 2000 would lose the
  // repair they were paid for.
  await pay(counter, repair, 2000);
  await counter.act((tx) => tx.delete(cases, repair.caseId));
  expect(await counter.refusal()).toBe('case_not_deletable');
  expect((await counter.read(cases, repair.caseId)).deletedAt).toBeNull();
});

it('takes back a return that was opened by mistake, never the visit before it', async () => {
  const counter = await openCounter();
  const { caseId, itemId } = await takeIn(counter);
  const { writer } = counter.device;
  const reopening = {
    caseId,
    itemIds: [itemId],
    reason: 'other',
    laborFree: false,
    today: '2026-05-01',
  } as const;
  const comeBack = () =>
    counter.act((tx) => reopenCase(tx, { ...reopening, isOutOfWarrantyConfirmed: true }));
  const cancel = () => counter.act((tx) => cancelCase(tx, { caseId, reason: 'created_by_mistake' }));
  await counter.act((tx) => tx.update(caseItems, itemId, { decision: 'refused' }));
  for (const status of ['inspected', 'quote_refused', 'returned_unrepaired'])
    await move(counter, caseId, status);

  await comeBack();
  // Deletion is tried twice: with the return still open, then after it was cancelled. The first
  // round changes nothing beforehand. Either way the earlier, finished visit forbids it.
  for (const make of [async () => {}, cancel]) {
    await make();
    await expect(writer.transaction(deleteCase, caseId, '')).rejects.toThrow('case_not_deletable');
    // The device's own deleteCase has already thrown above. This plain delete goes around it, so
    // that the refusal has to come from the server.
    await counter.act((tx) => tx.delete(cases, caseId));
    expect(await counter.refusal()).toBe('case_not_deletable');
  }
  await comeBack();
  // The cancelled return keeps its number 2, so the next one is 3. Cancelling a return does not
  // prevent the repair from coming back.
  expect(await counter.read(cases, caseId)).toMatchObject({ status: 'pending', currentCycle: 3 });

  const other = await takeIn(counter);
  await counter.act((tx) => cancelCase(tx, { caseId: other.caseId, reason: 'duplicate' }));
  // No new cycle is created here, only the status is asked for. A repair cancelled in its first
  // visit cannot be set back to 'pending' like that.
  await counter.act((tx) => tx.transition(cases, other.caseId, 'pending'));
  expect(await counter.refusal()).toBe('invalid_transition');
});

it('bills by no terms that the shop never had', async () => {
  const counter = await openCounter();
  // The tax is switched on before the intake, so that today's terms differ from those without tax
  // and can be recognised in the bill.
  await counter.stock((shop) => changeSettings(shop, 'tax', { 'tax.enabled': true }));
  const { cycleId } = await takeIn(counter);
  const { bill } = await counter.read(caseCycles, cycleId);
  expect(readVisitBill(bill)?.terms).toMatchObject({ taxEnabled: true });
  // The altered text is a bill the shop never held, so keepKnownTerms finds it neither equal to
  // today's nor among the known ones and writes today's instead. The replacement has to change
  // something: an unaltered text would be accepted at once and prove nothing.
  const other = await takeIn(counter, bill!.replace('1900', '1'));
  expect((await counter.read(caseCycles, other.cycleId)).bill).toBe(bill);
});
