/*
 * Takes one repair with two devices to its possible ends, which are hand-over, return unrepaired
 * and cancellation, and back into the shop through reopening. Each test starts at pending. The
 * helpers answer and repair, called in this order, bring the repair to ready_for_pickup. The tests
 * then compare the stored rows, the customer's counts and the newest status change waiting in the
 * outbox. Some tests set a state with plain SQL, which goes around the writer and its workflow
 * checks.
 */
import { beforeEach, expect, it } from 'vitest';
import type { PaymentHandling } from '#core/codes/cases.ts';
import type { Database } from '#core/db/database.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { someRow } from '#core/db/test-database.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { CashRegisterClosed } from '#features/cash-register/data/index.ts';
import { recordCasePayment } from '#features/payments/data/index.ts';
import { readBilledCase } from '../bill/case-content.ts';
import { paidForVisit } from '../bill/paid-for-visit.ts';
import type { FunctionalChecks } from '../device/functional-checks.ts';
import { deleteCase } from '../edits/delete-case.ts';
import { saveIntake } from '../intake/save-intake.ts';
import { cancelCase } from './cancel.ts';
import { handOverCase } from './hand-over.ts';
import { InvalidTransition, moveCaseStatus } from './move-case-status.ts';
import { nameDiagnosisFees } from './name-diagnosis-fees.ts';
import { recordCustomerDecision } from './record-decision.ts';
import { reopenCase } from './reopen.ts';
import { saveDiagnosis } from './save-diagnosis.ts';

const caseId = 'case';
/**
 * The same moment as the writer's clock in beforeEach, so that returnedAt and closedAt can be
 * compared with it.
 */
const now = 5;
const today = '2026-04-01';

let db: Database;
let writer: SyncWriter;
let screen: string;
let battery: string;

beforeEach(async () => {
  ({ db, writer } = testWriter({ now: 5 }));
  // The default fee of 500 is not charged by itself: a test below names a fee of 300 for one of
  // two devices and expects a balance of 300.
  await db.run(someRow(deviceCategories, { id: 'phone', defaultDiagnosisFee: 500 }));
  const customer = { name: 'Amel', phone: '+213555123456' };
  const devices = ['Écran', 'Batterie'].map((problem) => ({ problem, categoryId: 'phone' }));
  const intake = { id: caseId, customer, devices, priority: 'normal' } as const;
  const { itemIds } = await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: true });
  // The ids come in the order of the devices in the intake, so the first belongs to the screen and
  // the second to the battery.
  [screen, battery] = itemIds as [string, string];
});

/** Both devices are offered at 3,250 DA, and the customer answers for each. */
async function answer(...accepted: boolean[]): Promise<void> {
  // Amounts are in hundredths: 325_000 is 3,250 DA, and both devices together make the 650_000
  // that the tests expect as billed total.
  const found = { diagnosis: 'Usée', proposedRepair: '', laborPrice: null, proposedPrice: 325_000 };
  const entries = [screen, battery].map((itemId) => ({
    ...found,
    itemId,
    notRepairable: false,
    notRepairableReason: '',
  }));
  // The diagnosis must come first: it moves the repair to inspected, the status from which an
  // answer of the customer can be recorded.
  await writer.transaction(saveDiagnosis, { caseId, entries, canSetPrice: true });
  // Answers are matched by position, the screen first. Callers have to pass two values, as the
  // exclamation mark hides a missing one from the type check.
  const answers = entries.map(({ itemId }, index) => ({ itemId, isAccepted: accepted[index]! }));
  await writer.transaction(recordCustomerDecision, { caseId, entries: answers });
}

async function repair(): Promise<void> {
  // The order follows the table of moves from quote_accepted onwards. After a refusal the first
  // step would already be impossible.
  for (const to of ['in_progress', 'completed', 'ready_for_pickup'] as const) {
    await writer.transaction(moveCaseStatus, { caseId, to });
  }
}

/**
 * Takes the first repair without a condition, so it is clear which one is meant only while the
 * database holds a single repair.
 */
const read = async () => (await db.first(sql`SELECT * FROM ${cases}`, cases))!;

/** How many repairs their customer has, and how many of them are open and closed. */
async function counts() {
  const amel = await db.first(sql`SELECT * FROM ${customers}`, customers);
  return [amel?.casesCount, amel?.openCasesCount, amel?.closedCasesCount];
}

/** What the last change of status tells the server, besides the visit that it belongs to. */
async function told() {
  // The highest seq is the newest operation, so after several moves only the last one is looked
  // at.
  const moves = sql`SELECT * FROM ${outboxOps} WHERE op = 'transition' ORDER BY seq DESC`;
  const { cycle_id, ...meta } = JSON.parse((await db.first(moves, outboxOps))?.meta ?? '');
  // The visit's id is checked here and then left out, so each test can compare the rest with fixed
  // values. After a reopening it must be the id of the new visit.
  expect(cycle_id).toBe((await read()).currentCycleId);
  return meta;
}

it('knows without the server which repairs a customer still has in the shop', async () => {
  await answer(true, true);
  await repair();
  expect(await counts()).toEqual([1, 1, 0]);
  // Nothing has been paid, so the customer leaves with the whole 650_000 as debt. The repair moves
  // from the open count to the closed one, and the total stays at 1.
  await writer.transaction(handOverCase, { caseId, today, leavesDebt: true });
  expect(await counts()).toEqual([1, 0, 1]);
  const why = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  await writer.transaction(reopenCase, { caseId, itemIds: [screen], ...why, today });
  expect(await counts()).toEqual([1, 1, 0]);

  // The customer's id has to be read before the second repair is saved, because read does not say
  // which repair it wants.
  const { customerId } = await read();
  const mistaken = { id: 'mistaken', customer: { id: customerId }, devices: [], priority: 'normal' } as const;
  await writer.transaction(saveIntake, mistaken, { currency: 'DZD', isOffline: true });
  await writer.transaction(deleteCase, 'mistaken', '');
  // The counts are read only after both intake and deletion, so this checks that the two together
  // leave no trace.
  expect(await counts()).toEqual([1, 1, 0]);
});

it('counts the repair of the sample once it comes back, as it was not counted before', async () => {
  await answer(true, true);
  await repair();
  // Sets the counts as if this repair had been left out of them. A total of 1 at the end shows
  // that it was added on the way, not just moved between open and closed.
  await db.run(sql`UPDATE ${customers} SET cases_count = 0, open_cases_count = 0`);
  await writer.transaction(handOverCase, { caseId, today, leavesDebt: true });
  const why = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: true } as const;
  await writer.transaction(reopenCase, { caseId, itemIds: [screen], ...why, today });
  expect(await counts()).toEqual([1, 1, 0]);
});

it('hands a repair over, and knows without the server what it costs', async () => {
  await answer(true, true);
  await repair();
  // The costs are already known before the hand-over: two accepted prices of 325_000 and no
  // payment.
  expect(await read()).toMatchObject({ billedTotal: 650_000, balance: 650_000 });
  const attached: unknown[] = [];
  // The fee of 100 for the screen has no effect. Fees are passed on only when the repair leaves
  // from quote_refused, and this one was accepted, so the message below has no diagnosis_fees.
  const to = await writer.transaction(handOverCase, {
    caseId,
    today,
    leavesDebt: true,
    idCheck: { type: 'passport', lastFour: ' ab1c' },
    signature: { id: 'ink', file: { attach: async (_, purpose) => void attached.push(purpose) } },
    checks: new Map<string, FunctionalChecks>([
      [screen, { wifi: 'ok', touch: 'fail' }],
      [battery, {}],
    ]),
    diagnosisFees: new Map([[screen, 100]]),
  });
  expect([to, (await read()).status]).toEqual(['delivered', 'delivered']);
  // The number of the document was given as ' ab1c'. It is trimmed and put in capitals before it
  // goes out as AB1C.
  expect(await told()).toEqual({
    from: 'ready_for_pickup',
    handover: {
      leave_debt: true,
      id_check: { type: 'passport', last4: 'AB1C' },
      pickup_signature_id: 'ink',
    },
  });
  // The attached file only notes the purpose it is given, which shows that the signature is tied
  // to this repair and marked as one for pickup.
  expect(attached).toEqual([expect.objectContaining({ kind: 'signature_pickup', caseId })]);
  // The checks are stored with touch before wifi, though the map names wifi first, so the text
  // does not depend on the order of entry. An empty set of checks leaves the column null.
  expect(await db.all(sql`SELECT * FROM ${caseItems} ORDER BY item_index`, caseItems)).toMatchObject([
    { returnedAt: now, returnedBy: 'amel', checksHandover: '{"touch":"fail","wifi":"ok"}' },
    { returnedAt: now, checksHandover: null },
  ]);
});

it('hands nothing over whose devices are still on their way', async () => {
  await db.run(sql`DELETE FROM ${caseItems}`);
  // The status has to allow the hand-over, because that is tested before the devices are read.
  // Only then does the missing device cause the error.
  await db.run(sql`UPDATE ${cases} SET status = 'ready_for_pickup'`);
  await expect(writer.transaction(handOverCase, { caseId, leavesDebt: false, today })).rejects.toThrow(
    RowMissing,
  );
});

it('gives devices back as they came, and charges only for a diagnosis whose fee was named', async () => {
  // With both prices refused the repair stops at quote_refused, and from there the same hand-over
  // leads to returned_unrepaired instead of delivered.
  await answer(false, false);
  expect(await read()).toMatchObject({ status: 'quote_refused', balance: 0 });
  const diagnosisFees = new Map([[screen, 300]]);
  const checks = new Map([[screen, { wifi: 'ok' } as const]]);
  const handOver = { caseId, today, now, leavesDebt: false, diagnosisFees, checks };
  expect(await writer.transaction(handOverCase, handOver)).toBe('returned_unrepaired');
  expect(await read()).toMatchObject({ balance: 300 });
  expect(await told()).toMatchObject({
    handover: { leave_debt: false, diagnosis_fees: [{ item_id: screen, amount: 300 }] },
  });
  const [device] = await db.all(sql`SELECT * FROM ${caseItems} ORDER BY item_index`, caseItems);
  // Checks were passed for this device, but a hand-over without repair drops them.
  expect(device?.checksHandover).toBeNull();
  // The second call finds returned_unrepaired, not quote_refused, and so aims at delivered. The
  // table has no such move.
  await expect(writer.transaction(handOverCase, handOver)).rejects.toThrow(InvalidTransition);
});

// A note of blanks is left out of the message, and ' Volé ' loses its spaces. Without a
// paymentHandling the server gets no such key.
it.each([
  [{ reason: 'duplicate', note: ' ' }, { reason: 'duplicate' }],
  [
    { reason: 'other', note: ' Volé ', paymentHandling: 'refund' },
    { reason: 'other', note: 'Volé', payment_handling: 'refund' },
  ],
] as const)(
  'tells the server once why a repair is cancelled, and what becomes of its money',
  async (why, cancel) => {
    await writer.transaction(cancelCase, { caseId, ...why });
    expect(await told()).toEqual({ from: 'pending', cancel });
    // Nothing leads out of cancelled, so the second attempt fails and the server is not told
    // twice.
    await expect(writer.transaction(cancelCase, { caseId, ...why })).rejects.toThrow(InvalidTransition);
  },
);

it('gives a deposit back in cash only while the register is open, where the shop wants that', async () => {
  const deposit = { id: 'deposit', caseId, amount: 1000, method: 'cash', type: 'deposit' } as const;
  await writer.transaction(recordCasePayment, deposit);
  const values = JSON.stringify({ 'cash.require_open_session': true });
  // The setting is stored after the deposit was taken. No register is opened in this test, so a
  // refund in cash has to fail from here on.
  await db.run(someRow(tenantSettings, { id: 'cash', values }));
  const cancel = (paymentHandling: PaymentHandling) =>
    writer.transaction(cancelCase, { caseId, reason: 'duplicate', paymentHandling });
  await expect(cancel('refund')).rejects.toThrow(CashRegisterClosed);
  // The refused refund must leave nothing half done: the status and the paid total are as before.
  expect(await read()).toMatchObject({ status: 'pending', paidTotal: 1000 });
  // Keeping the money as credit takes no cash out of the register, so it works while the register
  // is closed.
  await cancel('keep_as_credit');
  expect(await read()).toMatchObject({ status: 'cancelled', paidTotal: 0 });
});

it('says what the customer of a cancelled repair gets back, though one device was diagnosed already', async () => {
  const found = { diagnosis: 'Oxydée', proposedRepair: '', laborPrice: null, proposedPrice: null };
  const entry = { ...found, itemId: screen, notRepairable: true, notRepairableReason: 'Oxydée' };
  // Only the screen is diagnosed, so the repair as a whole stays at pending.
  await writer.transaction(saveDiagnosis, { caseId, entries: [entry], canSetPrice: true });
  await writer.transaction(nameDiagnosisFees, caseId, new Map([[screen, 500]]));
  await db.run(sql`UPDATE ${cases} SET paid_total = 1500`);
  const billed = (await readBilledCase(db, { tenantId: (await read()).tenantId }, caseId))!;
  expect(billed.content.repair).toMatchObject({ status: 'pending', billedTotal: 500 });
  // The fee of 500 is billed but not taken off here: the amount paid for the visit is the full
  // 1500.
  expect(paidForVisit(billed)).toBe(1500);
});

it('begins anew with the devices that came back, those under warranty for free', async () => {
  await answer(true, true);
  await repair();
  // This has to be set before the hand-over, since that is when each device's warranty is worked
  // out from its days.
  await db.run(sql`UPDATE ${caseItems} SET warranty_days = 0 WHERE id = ${screen}`);
  await writer.transaction(handOverCase, { caseId, leavesDebt: true, today });
  expect(await read()).toMatchObject({ closedAt: now, outcome: 'delivered' });
  const because = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: false } as const;
  const reopening = { caseId, itemIds: [battery], ...because, today: '2026-05-01', now };
  // The result is the number of the new visit. The battery comes back 30 days after the hand-over.
  expect(await writer.transaction(reopenCase, reopening)).toBe(2);

  const { reference, ...reopened } = await read();
  const cycle = await db.first(sql`SELECT * FROM ${caseCycles} WHERE number = 2`, caseCycles);
  expect(cycle).toMatchObject({ labelSuffix: 'R1', isWarranty: true, laborFree: true });
  expect(reopened).toMatchObject({
    status: 'pending',
    currentCycle: 2,
    currentCycleId: cycle?.id,
    reopenCount: 1,
    // The first cycle has not been paid yet.
    balance: 650_000,
  });
  // The label ends in 2 although the battery comes back alone: a returning device is not numbered
  // from 1 again. The price agreed before is not taken over, and the customer has to decide anew.
  expect(await db.all(sql`SELECT * FROM ${caseItems} WHERE cycle = 2`, caseItems)).toEqual([
    expect.objectContaining({
      labelCode: `${reference}-R1-2`,
      reopenedFromItemId: battery,
      reportedProblem: 'Batterie',
      isWarrantyReturn: true,
      laborFree: true,
      decision: 'pending',
      agreedPrice: null,
    }),
  ]);
  // The server is told that the lack of warranty is confirmed, although the call passes false for
  // it.
  expect((await told()).reopen).toEqual({
    reason: 'same_problem',
    labor_free: true,
    keep_technician: true,
    cycle_id: cycle?.id,
    confirm_out_of_warranty: true,
  });

  // The repair is at pending again, and pending does not lead to itself.
  await expect(writer.transaction(reopenCase, reopening)).rejects.toThrow(InvalidTransition);
  await db.run(sql`UPDATE ${cases} SET status = 'returned_unrepaired'`);
  // The status would now allow a reopening, but the id given is the battery's row of visit 1,
  // which already has a successor in visit 2. The error names that row.
  await expect(writer.transaction(reopenCase, reopening)).rejects.toThrow(battery);
  // Neither failed attempt left a visit behind.
  expect(await db.all(sql`SELECT * FROM ${caseCycles}`, caseCycles)).toHaveLength(2);
});

it.each([
  ['refused', false],
  ['repaired for a shorter time', true],
])('keeps the warranty of a device that came back and was %s', async (_, isAccepted) => {
  await answer(true, true);
  await repair();
  await db.run(sql`UPDATE ${caseItems} SET warranty_days = 90`);
  await writer.transaction(handOverCase, { caseId, leavesDebt: true, today });
  const because = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: false } as const;
  await writer.transaction(reopenCase, { caseId, itemIds: [battery], ...because, today: '2026-05-01' });

  const again = (await db.first(sql`SELECT * FROM ${caseItems} WHERE cycle = 2`, caseItems))!;
  // Goes to inspected without a diagnosis, which the table allows. The single answer that follows
  // then decides the status of the whole repair.
  await writer.transaction(moveCaseStatus, { caseId, to: 'inspected' });
  await writer.transaction(recordCustomerDecision, { caseId, entries: [{ itemId: again.id, isAccepted }] });
  // After a refusal the repair goes back from quote_refused, from where no move leads to
  // in_progress.
  if (isAccepted) await repair();
  await db.run(sql`UPDATE ${caseItems} SET warranty_days = 30 WHERE id = ${again.id}`);
  await writer.transaction(handOverCase, { caseId, leavesDebt: true, today: '2026-05-02' });
  const given = await db.first(sql`SELECT * FROM ${caseItems} WHERE id = ${again.id}`, caseItems);
  // 90 days from 2026-04-01 end on 2026-06-30. The 30 days of the second repair would end on
  // 2026-06-01, so the earlier promise lasts longer and is kept.
  expect(given?.warrantyUntil).toBe('2026-06-30');
});

it('takes in a device that stayed at home the last time, and says nothing of earlier visits as of today', async () => {
  await answer(true, true);
  await repair();
  await db.run(sql`UPDATE ${caseItems} SET warranty_days = 90`);
  await writer.update(cases, caseId, { priority: 'urgent', intakeNotes: 'Part en voyage demain' });
  await writer.transaction(handOverCase, { caseId, leavesDebt: true, today });
  const why = { reason: 'same_problem', laborFree: true, isOutOfWarrantyConfirmed: false } as const;
  const comeBack = (itemIds: readonly string[]) =>
    writer.transaction(reopenCase, {
      caseId,
      itemIds,
      ...why,
      today,
      noteOf: (remark) => `Avant : ${remark}`,
    });
  await comeBack([battery]);
  // The urgency and the remark belonged to the first visit. The remark is not lost: it moves to
  // the notes, worded by noteOf.
  expect(await read()).toMatchObject({ priority: 'normal', intakeNotes: null });
  expect(await db.all(sql`SELECT * FROM ${caseNotes}`, caseNotes)).toMatchObject([
    { caseId, body: 'Avant : Part en voyage demain' },
  ]);

  // Both have number 1, as devices of different visits can.
  await db.run(sql`UPDATE ${caseItems} SET item_index = 1 WHERE cycle = 2`);
  // Skips the hand-over of visit 2, and with it the step that gives a warranty. That is why the
  // battery below is no warranty return, while the screen still has its 90 days from visit 1.
  await db.run(sql`UPDATE ${cases} SET status = 'delivered'`);
  const [again] = await db.all(sql`SELECT * FROM ${caseItems} WHERE cycle = 2`, caseItems);
  await comeBack([again!.id, screen]);
  // Both devices had number 1 in their own visits, so one must get a new number: they become 1 and
  // 2 in the order in which they were passed.
  const third = await db.all(sql`SELECT * FROM ${caseItems} WHERE cycle = 3 ORDER BY item_index`, caseItems);
  expect(third).toMatchObject([
    { itemIndex: 1, reopenedFromItemId: again!.id, isWarrantyReturn: false },
    { itemIndex: 2, reopenedFromItemId: screen, isWarrantyReturn: true, laborFree: true },
  ]);
  // Makes the status fit for a reopening again, so that the anonymized customer is what stops it.
  await db.run(sql`UPDATE ${cases} SET status = 'delivered'`);
  await db.run(sql`UPDATE ${customers} SET anonymized_at = 1`);
  await expect(comeBack([third[0]!.id])).rejects.toThrow(RowMissing);
});
