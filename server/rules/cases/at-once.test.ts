/*
 * Lets two devices change the same repair while neither hears of the other, then brings them
 * together and checks that both end with the same, sensible state. `openShop` creates the repair
 * and makes both devices know it; a test then writes on each side, calls `meet`, and looks at the
 * rows or at `bench.refusal()`. The counter syncs first in `meet`, so its change is normally the
 * one that stands, and the bench's is merged into it or refused. `takeDeposit` builds on the same
 * start for the tests about refunds. Some tests write in the middle of a sync, where a device has
 * sent its changes but not yet received the others'.
 */
import { expect, it } from 'vitest';
import type { CaseStatus, PaymentHandling } from '#core/codes/cases.ts';
import { newId } from '#core/data/new-id.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { type CaseFeeLine, readFeeLines } from '#core/money/case-fees.ts';
import { DAY } from '#core/time/durations.ts';
import {
  type FunctionalChecks,
  readFunctionalChecks,
} from '#features/cases/data/device/functional-checks.ts';
import { deleteCase } from '#features/cases/data/edits/delete-case.ts';
import { assignTechnician, editCase } from '#features/cases/data/edits/edit-case.ts';
import {
  addDevice,
  editDevice,
  markNotRepairable,
  removeDevice,
} from '#features/cases/data/edits/edit-devices.ts';
import { setExtraFees } from '#features/cases/data/edits/edit-prices.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { changeCustomerDecision } from '#features/cases/data/workflow/change-decision.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { moveCaseStatus } from '#features/cases/data/workflow/move-case-status.ts';
import { nameDiagnosisFees } from '#features/cases/data/workflow/name-diagnosis-fees.ts';
import { recordCustomerDecision } from '#features/cases/data/workflow/record-decision.ts';
import { reopenCase } from '#features/cases/data/workflow/reopen.ts';
import { requoteCase } from '#features/cases/data/workflow/requote.ts';
import { saveDiagnosis } from '#features/cases/data/workflow/save-diagnosis.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { recordCasePayment } from '#features/payments/data/index.ts';
import { openCounter } from '../../testing/open-counter.ts';
import type { SimulatedDevice } from '../../testing/simulated-device.ts';
import { simulatedMoney } from '../../testing/simulated-money.ts';

/** A repair that two devices know. From then on, neither hears of the other's changes. */
async function openShop() {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const id = newId(counter.now());
  const customer = { name: 'Amine Toumi', phone: '+213550123456' };
  const intake = { id, customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  const now = counter.now();
  await counter.device.writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  // The order decides the outcome of a conflict. The counter sends first, the bench sends its
  // changes on top of that, and the counter's second turn fetches what the bench added. Without
  // that last turn the counter would still show its own version.
  const meet = async () => {
    for (const { device } of [counter, bench, counter]) await device.sync('good');
  };
  // Gives the bench the new repair. Otherwise it would have nothing to change.
  await meet();
  return { counter, bench, id, now, meet };
}

it('numbers the devices that two members add to a repair at once', async () => {
  const { counter, bench, id, meet } = await openShop();
  await counter.device.writer.transaction(addDevice, id, { problem: 'Batterie' });
  // The bench still knows one device in the repair, as the counter did, so both members number
  // theirs from the same starting point.
  await bench.device.writer.transaction(addDevice, id, { problem: 'Micro' });
  await meet();
  for (const { all } of [counter, bench]) {
    // Sorted because the test is about the numbers being distinct and without gaps, not about
    // which device got which.
    const labels = (await all(caseItems)).map(({ labelCode }) => labelCode.slice(-2)).sort();
    expect(labels).toEqual(['-1', '-2', '-3']);
  }
});

it('keeps what two members add to the fees and the accessories of a repair at once, and leaves out what one took out', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  const { id: itemId } = (await counter.all(caseItems))[0]!;
  // The ids are made once, so both devices mean the same fee when they write `taxi` or `box`
  // again.
  const [taxi, box, film, glue] = [300, 200, 500, 50].map((amount) => {
    return { id: newId(), type: 'other', label: String(amount), amount } as const;
  }) as [CaseFeeLine, CaseFeeLine, CaseFeeLine, CaseFeeLine];
  // Hands over the complete lists as a member would see them on saving. What a device knew before
  // and leaves out here counts as taken out.
  async function write({ device }: typeof bench, fees: CaseFeeLine[], accessories: string[]) {
    await device.writer.transaction(setExtraFees, caseId, fees);
    const input = { problem: 'Écran', accessories };
    await device.writer.transaction(editDevice, { caseId, itemId, input });
  }
  await write(counter, [taxi], ['sim']);
  await meet();
  await write(counter, [box], ['charger']);
  // Both start from the taxi fee. The counter replaces it with the box, and the bench keeps it and
  // adds the film. Keeping is not adding, so the taxi stays removed and 200 + 500 = 700 remains.
  // The accessories go the same way: `sim` is dropped, `charger` and `cover` stay.
  await write(bench, [taxi, film], ['sim', 'cover']);
  await meet();
  async function expectBothToFind(fees: CaseFeeLine[], total: number, accessories: string[]) {
    for (const { read } of [counter, bench]) {
      const { extraFeeLines, extraFees } = await read(cases, caseId);
      // Compares the lines in order and the stored sum along with them, since the two are separate
      // columns and must agree.
      expect([readFeeLines(extraFeeLines), extraFees]).toEqual([fees, total]);
      expect((await read(caseItems, itemId)).accessories).toBe(JSON.stringify(accessories));
    }
  }
  await expectBothToFind([box, film], 700, ['charger', 'cover']);

  // Entries that came from the other device can be removed as well.
  await write(counter, [box, film, glue], ['charger', 'cover', 'box']);
  // The bench drops the box fee, which the counter had entered, while the counter adds the glue.
  // That leaves 500 + 50 = 550.
  await write(bench, [film], ['cover']);
  await meet();
  await expectBothToFind([film, glue], 550, ['cover', 'box']);
});

it('keeps the functional checks that two members note at once, and leaves out what one cleared', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  const { id: itemId } = (await counter.all(caseItems))[0]!;
  // Saves the full set of checks, so a check that is missing from it is cleared.
  const note = ({ device }: typeof bench, checks: FunctionalChecks) =>
    device.writer.transaction(editDevice, { caseId, itemId, input: { problem: 'Écran', checks } });
  const found = async () => readFunctionalChecks((await counter.read(caseItems, itemId)).checksIntake);
  await note(counter, { touch: 'fail' });
  await note(bench, { wifi: 'ok' });
  await meet();
  expect(await found()).toEqual({ touch: 'fail', wifi: 'ok' });
  await note(counter, {});
  // The bench repeats two checks it already knew and adds the battery. The repeated ones are no
  // new notes and do not bring back what the counter cleared, so just the battery is left.
  await note(bench, { touch: 'fail', wifi: 'ok', battery: 'ok' });
  await meet();
  expect(await found()).toEqual({ battery: 'ok' });
});

/**
 * Passing an empty list as the last argument makes the fee an addition to whatever is there, where
 * `setExtraFees` without it replaces the lines the device knows. That is why several calls add up
 * in the tests below.
 */
function addFee(device: SimulatedDevice, caseId: string, amount: number) {
  const fee = { id: newId(), type: 'other', label: 'Film', amount } as const;
  return device.writer.transaction(setExtraFees, caseId, [fee], []);
}

it('keeps a fee that a device had not heard of when it sent something else of the repair', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  await addFee(counter.device, caseId, 300);
  await counter.device.sync('good');
  // Gives the bench something to send, so that the server answers about this repair before the
  // bench has fetched the counter's fee.
  await bench.device.writer.update(cases, caseId, { intakeNotes: 'Urgent' });
  // The bench has the answer to its change, but has not yet fetched the other device's.
  await bench.device.sync('good', () => addFee(bench.device, caseId, 200));
  await meet();
  // 300 + 200. The bench's fee must not be read as a wish to remove the 300, which it had not seen
  // when it wrote.
  expect(await counter.read(cases, caseId)).toMatchObject({ extraFees: 500 });
});

it('keeps a fee that arrived while somebody added their own, also once they add another', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  await addFee(counter.device, caseId, 300);
  await counter.device.sync('good');
  // The bench writes its 200 while the counter's 300 is on its way in. The arriving row must not
  // wipe out the local fee, nor the other way round.
  await bench.device.sync('good', () => addFee(bench.device, caseId, 200));
  await addFee(bench.device, caseId, 100);
  await meet();
  // 300 + 200 + 100. The third fee is written after the first two have come together on the bench,
  // so it also shows that the merged list is a sound base for further edits.
  expect(await counter.read(cases, caseId)).toMatchObject({ extraFees: 600 });
});

it.each([
  ['charges no fee', (device: SimulatedDevice, caseId: string) => addFee(device, caseId, 2000)],
  [
    'gives nobody else the work',
    ({ writer }: SimulatedDevice, caseId: string) =>
      writer.transaction(assignTechnician, { caseId, technicianId: 'karim' }),
  ],
])(
  '%s once a customer has left with their device, though somebody did so before they heard',
  async (_, change) => {
    const { counter, bench, id: caseId, meet } = await openShop();
    const { id: itemId } = (await counter.all(caseItems))[0]!;
    // Sets up an accepted repair that is ready for pickup with plain updates, without going
    // through diagnosis and quote.
    await counter.stock(async (shop) => {
      await shop.update(caseItems, itemId, { decision: 'accepted', agreedPrice: 6000 });
      await shop.update(cases, caseId, { status: 'ready_for_pickup' });
    });
    await meet();
    // Goes through on the bench at first, because its own copy still says that the repair is ready
    // for pickup.
    await change(bench.device, caseId);
    // Leaves the agreed 6000 unpaid, so the balance below would show a fee that slipped in: it
    // would be 8000 instead of 6000.
    await counter.act((tx) => handOverCase(tx, { caseId, leavesDebt: true, today: '2026-01-01' }));
    await meet();
    expect(await bench.refusal()).toBe('case_closed');
    for (const { read } of [counter, bench]) {
      const bill = { extraFees: 0, balance: 6000, technicianId: null };
      expect(await read(cases, caseId)).toMatchObject({ status: 'delivered', ...bill });
    }
    // By now the bench knows that the repair was delivered, so the change already fails on the
    // device instead of being refused after a sync.
    await expect(change(bench.device, caseId)).rejects.toThrow('case_closed');
  },
);

it('leaves what somebody noted for the last visit out of a return that they had not heard of', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  const { id: itemId } = (await counter.all(caseItems))[0]!;
  await counter.stock((shop) => shop.update(cases, caseId, { status: 'ready_for_pickup' }));
  await meet();
  // The fee and the remark belong to the first visit. When they are sent, the repair is open
  // again, so its status alone would not tell that they are too late.
  await addFee(bench.device, caseId, 200);
  const remark = { priority: 'urgent', promisedAt: counter.now(), intakeNotes: 'Part demain' } as const;
  await bench.device.writer.transaction(editCase, caseId, remark);
  counter.pass(DAY);
  const today = '2026-01-02';
  await counter.act((tx) => handOverCase(tx, { caseId, leavesDebt: true, today }));
  const because = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  // Starts a second visit of the same repair, which is why the case keeps its id and the bench's
  // changes still find it.
  await counter.act((tx) => reopenCase(tx, { caseId, itemIds: [itemId], ...because, today }));
  await meet();
  expect(await bench.refusal()).toBe('case_closed');
  // The values of a fresh visit. A 200 or an `urgent` here would mean that a note for the old
  // visit had leaked into the new one.
  const afresh = { extraFees: 0, priority: 'normal', promisedAt: null, intakeNotes: null };
  for (const { read } of [counter, bench]) expect(await read(cases, caseId)).toMatchObject(afresh);
  // From now on they know.
  await addFee(bench.device, caseId, 300);
  await meet();
  expect(await counter.read(cases, caseId)).toMatchObject({ extraFees: 300 });
});

it('stays with the visit that somebody begins while the last one still arrives from the server', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  const { device, read, all } = counter;
  const { id: itemId } = (await all(caseItems))[0]!;
  await addFee(device, caseId, 200);
  await counter.stock((shop) => shop.update(cases, caseId, { status: 'ready_for_pickup' }));
  const today = '2026-01-01';
  const because = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  await device.writer.transaction(handOverCase, { caseId, leavesDebt: true, today });
  // The repair is reopened while the device is still syncing its hand-over. The delivered state
  // that comes back from the server is older than the local one and must not replace it.
  await device.sync('good', () =>
    device.writer.transaction(reopenCase, { caseId, itemIds: [itemId], ...because, today }),
  );
  const begun = { status: 'pending', currentCycle: 2, extraFees: 0, closedAt: null };
  // Checked before `meet`, to see that the device kept the second visit by itself. The 200 from
  // the first visit is not carried over.
  expect(await read(cases, caseId)).toMatchObject(begun);
  await meet();
  // The bench finds the second visit as well, so the reopening was also sent and not just kept
  // locally.
  expect(await bench.read(cases, caseId)).toMatchObject(begun);
});

it('keeps a fee that somebody added while another was refused, once that is tried again', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  const { device } = bench;
  await addFee(device, caseId, 200);
  // Kept so that the rights can be given back after the refusal.
  const owner = device.member;
  // Without the owner's rights the bench's fee is refused during the next sync. The version of the
  // rights goes up with the change here, and again when they are restored.
  device.member = { ...owner, isOwner: false, permissionsVersion: 2 };
  await device.sync('good');
  device.member = { ...owner, permissionsVersion: 3 };
  // Comes in while the bench's 200 is set aside as refused, so the retry meets a repair that has a
  // fee it did not know when it was written.
  await addFee(counter.device, caseId, 300);
  await meet();
  // Sends the refused fee again, now with the owner's rights. It is added to the counter's: 300 +
  // 200 = 500.
  await device.settle((await device.refused())[0]!, 'retry');
  await meet();
  expect(await counter.read(cases, caseId)).toMatchObject({ extraFees: 500 });
});

it('leaves a repair its last device, though two members each take out another', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  await counter.device.writer.transaction(addDevice, caseId, { problem: 'Batterie' });
  await meet();
  const [screen, battery] = (await counter.all(caseItems)).map(({ id }) => id);
  // Each removal is fine by itself, because each device still sees two entries. Together they
  // would leave the repair empty.
  await counter.device.writer.transaction(removeDevice, { caseId, itemId: screen!, reason: '' });
  await bench.device.writer.transaction(removeDevice, { caseId, itemId: battery!, reason: '' });
  await meet();
  // The counter's removal arrived first, so the bench's is the one that would take the last
  // device. It is refused, and the battery returns on the bench too.
  expect(await bench.refusal()).toBe('last_item');
  for (const { all } of [counter, bench]) expect(await all(caseItems)).toMatchObject([{ id: battery }]);
});

// Each row gives the steps the counter takes after the quote is accepted, and the refusal the
// bench should get. Undefined means that its device is taken in.
it.each<[CaseStatus[], string | undefined]>([
  [['in_progress'], undefined],
  [['in_progress', 'completed'], 'items_locked'],
])(
  'takes a device that was added while the others got as far as %j only if it can get a price: %s',
  async (steps, refusal) => {
    const { counter, bench, id: caseId, meet } = await openShop();
    const { id: itemId } = (await counter.all(caseItems))[0]!;
    await counter.device.writer.transition(cases, caseId, 'inspected');
    await meet();
    // The bench adds the device while its copy says `inspected`, a state in which the counter has
    // not yet agreed on anything.
    const added = await bench.device.writer.transaction(addDevice, caseId, { problem: 'Batterie' });
    const accept = (itemId: string) => {
      const entries = [{ itemId, isAccepted: true, price: 5000 }];
      return counter.device.writer.transaction(recordCustomerDecision, { caseId, entries });
    };
    await accept(itemId);
    // Runs before the two devices meet, so the addition arrives at a repair that has already moved
    // on.
    for (const to of steps) await counter.device.writer.transaction(moveCaseStatus, { caseId, to });
    await meet();
    expect(await bench.refusal()).toBe(refusal);
    // A refused device is not part of the repair, so there is nothing to price or accept.
    if (refusal) return;
    const prices = [{ itemId: added, amount: 5000 }];
    // The late device came without a price. The new quote gives it one, and accepting it brings
    // the repair back to `quote_accepted` with 5000 + 5000 = 10,000.
    await counter.device.writer.transaction(requoteCase, { caseId, prices, reason: 'other' });
    await accept(added);
    await meet();
    expect(await bench.read(cases, caseId)).toMatchObject({ status: 'quote_accepted', billedTotal: 10_000 });
  },
);

it('keeps the price that was agreed first, and tells who agreed on another', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  const { id: itemId } = (await counter.all(caseItems))[0]!;
  // The proposed 6500 differs from both agreed prices, so the total below shows which agreement
  // was used.
  const found = { itemId, diagnosis: 'Cassé', proposedRepair: '', laborPrice: null, proposedPrice: 6500 };
  const entries = [{ ...found, notRepairable: false, notRepairableReason: '' }];
  await counter.device.writer.transaction(saveDiagnosis, { caseId, entries, canSetPrice: true });
  await meet();
  // Both devices record an answer on the same quote. The order of this loop does not decide;
  // `meet` sends the counter's 6000 first, so the bench's 5000 finds the item already decided.
  for (const [{ device }, price] of [[counter, 6000] as const, [bench, 5000] as const]) {
    await device.writer.transaction(recordCustomerDecision, {
      caseId,
      entries: [{ itemId, isAccepted: true, price }],
    });
  }
  await meet();
  expect(await bench.refusal()).toBe('item_decision_locked');
  for (const { read } of [counter, bench]) {
    expect(await read(cases, caseId)).toMatchObject({ status: 'quote_accepted', billedTotal: 6000 });
  }
});

it('takes no yes to a repair that a colleague has found to be impossible meanwhile', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  const { id: itemId } = (await counter.all(caseItems))[0]!;
  await counter.stock(async (shop) => {
    await shop.update(caseItems, itemId, { proposedPrice: 6000 });
    await shop.update(cases, caseId, { status: 'inspected' });
  });
  await meet();
  // What the bench showed when the customer said yes. It goes along with the answer, so that the
  // answer can be refused if the item looks different by then.
  const seen = { proposedPrice: 6000, decision: 'pending' } as const;
  const entries = [{ itemId, isAccepted: true, seen }];
  await bench.device.writer.transaction(recordCustomerDecision, { caseId, entries });
  await counter.device.writer.transaction(markNotRepairable, { caseId, itemId, reason: 'Carte morte' });
  await meet();
  // The item is `not_repairable` by now and no longer `pending`, so it does not match what was
  // seen.
  expect(await bench.refusal()).toBe('version_conflict');
  await bench.device.settle((await bench.device.refused())[0]!, 'retry');
  await meet();
  // Trying again does not force the yes through. The retry meets an item whose decision is already
  // settled, and is refused for that reason instead.
  expect(await bench.refusal()).toBe('item_decision_locked');
  for (const { read } of [counter, bench]) {
    // The refused answer must leave no half behind: neither the status of the repair nor the
    // item's decision has moved.
    expect(await read(cases, caseId)).toMatchObject({ status: 'inspected' });
    expect(await read(caseItems, itemId)).toMatchObject({ decision: 'not_repairable' });
  }
});

it('lets a customer change their mind, also after they had changed it before', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  const { id: itemId } = (await counter.all(caseItems))[0]!;
  await counter.stock(async (shop) => {
    await shop.update(caseItems, itemId, { proposedPrice: 6000 });
    await shop.update(cases, caseId, { status: 'inspected' });
  });
  // Names no price, so an accepted item is billed at the proposed 6000.
  const answer = (isAccepted: boolean) => ({ caseId, entries: [{ itemId, isAccepted }] });
  await counter.device.writer.transaction(recordCustomerDecision, answer(true));
  await counter.device.writer.transaction(changeCustomerDecision, answer(false));
  await meet();
  // The bench turns around a no that was itself a change of mind on the counter. The final yes has
  // to stand on both devices without a refusal.
  await bench.device.writer.transaction(changeCustomerDecision, answer(true));
  await meet();
  for (const { read, refusal } of [counter, bench]) {
    expect(await refusal()).toBeUndefined();
    expect(await read(cases, caseId)).toMatchObject({ status: 'quote_accepted', billedTotal: 6000 });
  }
});

it('keeps money as credit that was taken for a repair while somebody deleted it', async () => {
  const { counter, bench, id: caseId, now, meet } = await openShop();
  await counter.device.writer.transaction(deleteCase, caseId, '');
  const payment = { id: newId(now), caseId, amount: 1000, method: 'card_tpe', type: 'partial' } as const;
  // The bench does not know that the repair is gone, and the customer has really paid. The payment
  // therefore cannot just be dropped with the repair.
  await bench.device.writer.transaction((tx) => recordCasePayment(tx, payment));
  await meet();
  // The full 1000 moves to the customer's credit, and both devices agree on it.
  for (const { all } of [counter, bench]) expect(await all(customers)).toMatchObject([{ creditCache: 1000 }]);
});

it('shows what a customer owes to whose diagnosis came too late', async () => {
  const { counter, bench, id: caseId, meet } = await openShop();
  const { id: itemId } = (await counter.all(caseItems))[0]!;
  // Saves the same diagnosis with either verdict, so that the second call takes back the first.
  const diagnose = (notRepairable: boolean) => {
    const found = { itemId, diagnosis: 'Carte morte', proposedRepair: '', laborPrice: null };
    const entry = { ...found, proposedPrice: 6000, notRepairable, notRepairableReason: 'Oxydée' };
    return counter.device.writer.transaction(saveDiagnosis, { caseId, entries: [entry], canSetPrice: true });
  };
  await diagnose(true);
  // Charges 500 for the diagnosis of an item that cannot be repaired. This is the debt that the
  // test follows.
  await counter.device.writer.transaction(nameDiagnosisFees, caseId, new Map([[itemId, 500]]));
  await meet();
  await diagnose(false);
  await bench.device.writer.transaction(markNotRepairable, { caseId, itemId, reason: 'Carte morte' });
  // The bench goes first here, unlike in `meet`. Its finding reaches the server before the
  // counter's withdrawal, which then comes too late, so the 500 stays owed.
  for (const { device } of [bench, counter, bench]) await device.sync('good');
  for (const { all } of [counter, bench]) expect(await all(customers)).toMatchObject([{ balanceCache: 500 }]);
});

/** A deposit of 2000 that both devices know, on a repair that has changed since. */
async function takeDeposit() {
  // Takes `now` out, so that the rest can be passed on to the tests unchanged.
  const { now, ...shop } = await openShop();
  const { counter, bench, id: caseId, meet } = shop;
  const payment = { id: newId(now), caseId, amount: 2000, method: 'cash', type: 'deposit' } as const;
  await counter.device.writer.transaction((tx) => recordCasePayment(tx, payment));
  await counter.device.sync('good');
  // Sent after the payment has been synced, so the repair is newer than its deposit when the bench
  // learns of both.
  await counter.device.writer.transaction(editCase, caseId, { priority: 'urgent' });
  await meet();
  // Cancels on the given device. The handling decides whether the deposit is paid out or stays as
  // credit.
  const cancel = ({ device }: typeof bench, paymentHandling: PaymentHandling) =>
    device.writer.transaction(cancelCase, { caseId, reason: 'duplicate', paymentHandling });
  return { ...shop, paymentId: payment.id, cancel };
}

it('hands out what another device took, though the repair was changed since', async () => {
  const { counter, bench, meet, cancel } = await takeDeposit();
  await cancel(bench, 'refund');
  await meet();
  for (const { all } of [counter, bench]) {
    // A refund is a payment of its own with a negative amount; the deposit's row stays. The two
    // cancel out, so no credit remains.
    expect((await all(payments)).map(({ amount }) => amount)).toEqual([2000, -2000]);
    expect(await all(customers)).toMatchObject([{ creditCache: 0 }]);
  }
});

it('hands out only what a device had heard of when it sent something else of the repair', async () => {
  const { counter, bench, id: caseId, meet, cancel } = await takeDeposit();
  const payment = { id: newId(), caseId, amount: 500, method: 'cash', type: 'partial' } as const;
  await counter.act((tx) => recordCasePayment(tx, payment));
  await bench.device.writer.update(cases, caseId, { intakeNotes: 'Urgent' });
  // Cancels after the bench has had the answer to its note but before it has fetched the 500. It
  // hands out the 2000 it knows of, since nobody at the bench could have counted out more.
  await bench.device.sync('good', () => cancel(bench, 'refund'));
  await meet();
  expect((await counter.all(payments)).map(({ amount }) => amount)).toEqual([2000, 500, -2000]);
  // 2000 + 500 - 2000 leaves 500 that the customer paid and did not get back, which becomes
  // credit.
  expect(await counter.all(customers)).toMatchObject([{ creditCache: 500 }]);
});

it('tells who hands out money that somebody else has given back, left as credit or never had', async () => {
  // Pairs the refusal that the bench should get with what happens to the deposit before its refund
  // arrives: it is kept as credit, reversed, or deleted as a mistake.
  const meanwhile: [refusal: string, (shop: Awaited<ReturnType<typeof takeDeposit>>) => Promise<unknown>][] =
    [
      ['stale_status', ({ counter, cancel }) => cancel(counter, 'keep_as_credit')],
      [
        'refund_exceeds_paid',
        async ({ counter: { device }, paymentId }) => {
          const money = simulatedMoney({ api: device.api('good'), database: device.database });
          await money.reverse(paymentId, 'Erreur', newId());
        },
      ],
      [
        'refund_exceeds_paid',
        ({ counter: { device }, paymentId: id }) =>
          device.writer.transaction(deletePayment, { id, reason: 'Erreur' }),
      ],
    ];
  for (const [refusal, work] of meanwhile) {
    // Each case needs its own shop, because the work before it has already used up the deposit or
    // closed the repair.
    const shop = await takeDeposit();
    await work(shop);
    // The bench still sees a deposit of 2000 and refunds it. In the last two cases nothing paid is
    // left to cover that; in the first, the repair has already been cancelled.
    await shop.cancel(shop.bench, 'refund');
    await shop.meet();
    expect(await shop.bench.refusal()).toBe(refusal);
  }
});
