/*
 * Takes a repair through its steps, from diagnosis over the customer's answer to a new quote,
 * against a test database, and checks the rows that each step leaves. Before each test a new
 * writer takes in one repair with two devices, whose ids are kept in `screen` and `battery`. The
 * tests run the step functions in `writer.transaction` and compare what `stored` reads back. The
 * order of calls within a test matters, since each step starts from the status that the one before
 * it left.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { readCaseDetail } from '../detail/case-detail.ts';
import { addDevice, markNotRepairable } from '../edits/edit-devices.ts';
import { saveIntake } from '../intake/save-intake.ts';
import { changeCustomerDecision } from './change-decision.ts';
import { InvalidTransition, moveCaseStatus } from './move-case-status.ts';
import { recordContact } from './record-contact.ts';
import { recordCustomerDecision } from './record-decision.ts';
import { requoteCase } from './requote.ts';
import { type DiagnosisEntry, lacksLateDiagnosis, lacksOnlyPrice, saveDiagnosis } from './save-diagnosis.ts';

const caseId = 'case';

let db: Database;
let writer: SyncWriter;
let screen: string;
let battery: string;

beforeEach(async () => {
  ({ db, writer } = testWriter());
  const customer = { name: 'Amel', phone: '+213555123456' };
  const devices = [{ problem: 'Écran' }, { problem: 'Batterie' }];
  const intake = { id: caseId, customer, devices, priority: 'normal' } as const;
  // The ids come in the order of the devices above, and the cast to a pair holds because exactly
  // two are taken in.
  const { itemIds } = await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false });
  [screen, battery] = itemIds as [string, string];
});

/**
 * A complete diagnosis with a price, unless `change` says otherwise: it is spread last and so
 * wins. The spaces around the diagnosis are there to show that it is trimmed when saved.
 */
function entry(itemId: string, change: Partial<DiagnosisEntry> = {}): DiagnosisEntry {
  const found = { diagnosis: ' Dalle morte ', proposedRepair: '', laborPrice: 200, proposedPrice: 900 };
  return { itemId, ...found, notRepairable: false, notRepairableReason: '', ...change };
}

/**
 * Saves as a member who may set prices. The test about members who may not calls `saveDiagnosis`
 * itself.
 */
const diagnose = (...entries: DiagnosisEntry[]) =>
  writer.transaction(saveDiagnosis, { caseId, entries, canSetPrice: true });

/**
 * Reads the repair, its devices in their order, and the price versions of the screen only, so a
 * change to the battery's price never shows in `prices`. Each version becomes an array of amount,
 * previous amount, reason and status, which keeps the expectations short.
 */
async function stored() {
  // No condition is needed, as the database holds a single repair.
  const { status } = (await db.first(sql`SELECT * FROM ${cases}`, cases))!;
  const items = await db.all(sql`SELECT * FROM ${caseItems} ORDER BY item_index`, caseItems);
  const prices = await db.all(
    sql`SELECT * FROM ${quoteVersions} WHERE case_item_id = ${screen} ORDER BY version`,
    quoteVersions,
  );
  return {
    status,
    items,
    prices: prices.map(({ amount, previousAmount, reason, status }) => [
      amount,
      previousAmount,
      reason,
      status,
    ]),
  };
}

it('takes no answer for a no', async () => {
  await diagnose(entry(screen), entry(battery));
  // Both devices still wait for an answer, so an empty list is an error, not a refusal, and the
  // status stays as it was.
  await expect(writer.transaction(recordCustomerDecision, { caseId, entries: [] })).rejects.toThrow(
    RowMissing,
  );
  expect(await stored()).toMatchObject({ status: 'inspected' });
});

it('goes back to the customer if no device can be repaired', async () => {
  const lost = { proposedPrice: null, notRepairable: true, notRepairableReason: 'Oxydé' };
  // With both devices beyond repair there is nothing left to answer, so here the same empty list
  // is accepted.
  await diagnose(entry(screen, lost), entry(battery, lost));
  expect(await writer.transaction(recordCustomerDecision, { caseId, entries: [] })).toBe('quote_refused');
});

it('is inspected once every device has a price, or a reason why it cannot be repaired', async () => {
  // The battery has no diagnosis yet here, and no price in the next call, so neither save moves
  // the repair on and both return undefined.
  expect(await diagnose(entry(screen))).toBeUndefined();
  expect(await diagnose(entry(screen), entry(battery, { proposedPrice: null }))).toBeUndefined();
  // This still carries the price of 900 from `entry`, yet null is expected in the row: a device
  // that cannot be repaired keeps no price.
  const lost = entry(battery, { notRepairable: true, notRepairableReason: 'Oxydée' });
  // The screen was saved twice at 900, which made one version. Going down to 800 adds a second
  // one, with 900 as its previous amount.
  expect(await diagnose(entry(screen, { proposedPrice: 800 }), lost)).toBe('inspected');
  expect(await stored()).toMatchObject({
    status: 'inspected',
    items: [
      { diagnosis: 'Dalle morte', decision: 'pending', laborPrice: 200, proposedPrice: 800 },
      { decision: 'not_repairable', notRepairableReason: 'Oxydée', proposedPrice: null },
    ],
    prices: [
      [900, null, 'initial', 'proposed'],
      [800, 900, 'other', 'proposed'],
    ],
  });
});

it('leaves the prices to who may set them', async () => {
  // The labor price of 200 and the price of 900 are dropped without an error, while the diagnosis
  // itself is saved.
  await writer.transaction(saveDiagnosis, { caseId, entries: [entry(screen)], canSetPrice: false });
  expect(await stored()).toMatchObject({ items: [{ laborPrice: 0, proposedPrice: null }, {}], prices: [] });
  // Reads the repair again at each call, because the check judges the detail it is given and not
  // the database.
  const lacksPrice = async () => lacksOnlyPrice((await readCaseDetail(db, someViewer(), caseId))!);
  // The battery lacks its diagnosis, too, so more than a price is missing.
  expect(await lacksPrice()).toBe(false);
  await writer.transaction(saveDiagnosis, { caseId, entries: [entry(battery)], canSetPrice: false });
  expect(await lacksPrice()).toBe(true);
  expect(await diagnose(entry(screen), entry(battery))).toBe('inspected');
  expect(await lacksPrice()).toBe(false);
});

it('asks for the price of a device that was added late, or can be repaired after all', async () => {
  const lost = { notRepairable: true, notRepairableReason: 'Oxydée' };
  await diagnose(entry(screen), entry(battery, lost));
  const detail = async () => (await readCaseDetail(db, someViewer(), caseId))!;
  const missing = async () => [lacksOnlyPrice(await detail()), lacksLateDiagnosis(await detail())];
  expect(await missing()).toEqual([false, false]);
  // Without a reason the mark is taken back, which leaves the battery diagnosed but without a
  // price.
  await writer.transaction(markNotRepairable, { caseId, itemId: battery, reason: undefined });
  expect(await missing()).toEqual([true, false]);
  // The new device has no diagnosis at all, so the answer turns from one check to the other.
  await writer.transaction(addDevice, caseId, { problem: 'Micro' });
  expect(await missing()).toEqual([false, true]);
});

it('takes another answer at the same price, as often as the customer changes their mind', async () => {
  await diagnose(entry(screen), entry(battery));
  // Gives the same answer for both devices. Without a price the key is left out altogether, so the
  // agreed price has to come from what is stored.
  const answer = (isAccepted: boolean, price?: number) => {
    const entries = [screen, battery].map((itemId) => ({ itemId, isAccepted, ...(price && { price }) }));
    return { caseId, entries };
  };
  await writer.transaction(recordCustomerDecision, answer(true, 850));
  // Accepting 850 instead of 900 made the second version. Later answers add no third one, they
  // only change the status of the last.
  const offers = (status: string) => [
    [900, null, 'initial', 'superseded'],
    [850, 900, 'other', status],
  ];
  // The last round moves nowhere first, so it changes the answer straight from the
  // `quote_accepted` in which the round before ended.
  for (const to of ['waiting_parts', 'in_progress', undefined] as const) {
    if (to) await writer.transaction(moveCaseStatus, { caseId, to });
    expect(await writer.transaction(changeCustomerDecision, answer(false))).toBe('quote_refused');
    expect(await stored()).toMatchObject({ items: [{ decision: 'refused' }, {}], prices: offers('refused') });
    expect(await writer.transaction(changeCustomerDecision, answer(true))).toBe('quote_accepted');
    expect(await stored()).toMatchObject({
      items: [{ decision: 'accepted', agreedPrice: 850 }, { agreedPrice: 850 }],
      prices: offers('accepted'),
    });
  }
  // Set directly, to get to a late status without the steps that lead there.
  await db.run(sql`UPDATE ${cases} SET status = 'completed'`);
  await expect(writer.transaction(changeCustomerDecision, answer(false))).rejects.toThrow(InvalidTransition);
});

it('keeps the price that was bargained for, and asks again when it changes', async () => {
  await diagnose(entry(screen), entry(battery));
  const answers = [
    { itemId: screen, isAccepted: true, price: 850 },
    { itemId: battery, isAccepted: true, price: 900 },
  ];
  expect(await writer.transaction(recordCustomerDecision, { caseId, entries: answers })).toBe(
    'quote_accepted',
  );
  expect(await stored()).toMatchObject({
    items: [{ decision: 'accepted', agreedPrice: 850 }, { agreedPrice: 900 }],
    prices: [
      [900, null, 'initial', 'superseded'],
      [850, 900, 'other', 'accepted'],
    ],
  });

  // Work has begun by now, so the new price has to bring the repair back to `inspected`.
  await writer.transaction(moveCaseStatus, { caseId, to: 'in_progress' });
  const prices = [{ itemId: screen, amount: 1200 }];
  await writer.transaction(requoteCase, { caseId, prices, reason: 'hidden_fault', note: ' Nappe ' });
  const asked = await stored();
  expect(asked).toMatchObject({
    status: 'inspected',
    items: [{ decision: 'pending', proposedPrice: 1200 }, {}],
  });
  // The previous amount is the 850 that was agreed, not the 900 that was asked first.
  expect(asked.prices.at(-1)).toEqual([1200, 850, 'hidden_fault', 'proposed']);

  // Only the screen is refused. The battery stays accepted, so the repair as a whole goes on as
  // `quote_accepted`.
  const refusal = [{ itemId: screen, isAccepted: false }];
  const contact = { channel: 'call', outcome: 'refused', context: 'quote' } as const;
  expect(await writer.transaction(recordCustomerDecision, { caseId, entries: refusal, contact })).toBe(
    'quote_accepted',
  );
  // The highest version is the quote of 1200. It keeps how the answer came in and which contact
  // brought it.
  const last = await db.first(sql`SELECT * FROM ${quoteVersions} ORDER BY version DESC`, quoteVersions);
  expect(last).toMatchObject({ status: 'refused', decidedVia: 'call', caseContactId: expect.any(String) });

  // The price that the customer agreed to first is offered again, as a new one.
  await writer.transaction(moveCaseStatus, { caseId, to: 'in_progress' });
  const former = [{ itemId: screen, amount: 850 }];
  await writer.transaction(requoteCase, { caseId, prices: former, reason: 'other' });
  expect((await stored()).prices.at(-1)).toEqual([850, 1200, 'other', 'proposed']);
});

it('writes nothing of a step that the repair does not allow', async () => {
  // The intake has already queued its own operations, so the test compares with this state and not
  // with an empty table.
  const before = await db.all(sql`SELECT * FROM ${outboxOps}`, outboxOps);
  const contact = { channel: 'call', outcome: 'reached', context: 'ready' } as const;
  for (const step of [
    writer.transaction(recordContact, { caseId, contact, advanceToReady: true }),
    writer.transaction(recordCustomerDecision, { caseId, entries: [{ itemId: screen, isAccepted: true }] }),
    writer.transaction(requoteCase, { caseId, prices: [{ itemId: screen, amount: 1 }], reason: 'other' }),
  ]) {
    await expect(step).rejects.toThrow(InvalidTransition);
  }
  // An accepted quote closes the way back to a diagnosis, even though the entry itself is
  // complete.
  await db.run(sql`UPDATE ${cases} SET status = 'quote_accepted'`);
  await expect(diagnose(entry(screen))).rejects.toThrow(InvalidTransition);
  // Here the status is right, but the repair is in its second cycle and the screen was taken in
  // before. Given a string, `toThrow` checks that the message contains it, here the id of the
  // device.
  await db.run(sql`UPDATE ${cases} SET status = 'inspected', current_cycle = 2`);
  await expect(diagnose(entry(screen))).rejects.toThrow(screen);
  expect(await db.all(sql`SELECT * FROM ${outboxOps}`, outboxOps)).toEqual(before);
});
