/*
 * Plays through the life of a repair on a device, syncs it, and reads the timeline back from the
 * server's database. The first test takes one step after another and joins the app's
 * `fetchTimelinePage` to the server's `readTimeline` without HTTP. The second deletes a payment
 * before or after the server heard of it, and compares the device's own list with what the server
 * tells.
 */
import { expect, it } from 'vitest';
import { answerTo } from '#core/api/own-answer.ts';
import { newId } from '#core/data/new-id.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { users } from '#core/db/tables/users.ts';
import { someRow } from '#core/db/test-database.ts';
import { assignTechnician, editCase } from '#features/cases/data/edits/edit-case.ts';
import { removeDevice } from '#features/cases/data/edits/edit-devices.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { addCaseNote } from '#features/cases/data/notes/add-note.ts';
import { fetchTimelinePage } from '#features/cases/data/timeline/timeline-page.ts';
import { recordContact } from '#features/cases/data/workflow/record-contact.ts';
import { saveDiagnosis } from '#features/cases/data/workflow/save-diagnosis.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { deletedPaymentsOf, listDeletedPayments } from '#features/payments/data/deleted-payments.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { openCounter } from '../testing/open-counter.ts';
import { readTimeline } from './case-timeline.ts';

it('tells what happened to a repair, page by page, and each action once', async () => {
  const counter = await openCounter();
  const { writer, member } = counter.device;
  // The timeline looks up names in `users`, so the member needs a row there to appear by name as
  // the assigned technician.
  await counter.server.database.run(someRow(users, { id: member.userId, name: 'Amel Benali' }));
  // Moves the clock on by a minute before each step, so that events of different steps never share
  // a time and their order is certain. Each step is synced before the next begins.
  const step = async (work: (now: number) => Promise<unknown>) => {
    counter.pass(60_000);
    await work(counter.now());
    await counter.device.sync('good');
  };
  const customer = { name: 'Amel', phone: '+213555123456' };
  const caseId = 'c0ffee00-0000-4000-8000-000000000001';
  const devices = [{ problem: 'Écran' }, { problem: 'Batterie' }, { problem: 'Coque' }];
  // Filled by the first step. The later steps read it inside their callbacks, which run only after
  // that step has finished.
  let itemIds: readonly string[] = [];
  await step(async () => {
    const intake = { id: caseId, customer, devices, priority: 'normal' } as const;
    ({ itemIds } = await writer.transaction(saveIntake, intake, { currency: 'DZD', isOffline: false }));
  });
  await step(() =>
    writer.transaction(removeDevice, { caseId, itemId: itemIds[2]!, reason: 'Repris par le client' }),
  );
  await step(() =>
    writer.transaction(assignTechnician, { caseId, technicianId: member.userId, note: 'Avant midi' }),
  );
  await step(() => {
    const found = { diagnosis: 'Dalle', proposedRepair: '', notRepairable: false, notRepairableReason: '' };
    // Leaves out the third device, which was removed above. The two prices are offered in one
    // transaction and must come back as a single `quote` event.
    const entries = itemIds
      .slice(0, 2)
      .map((itemId) => ({ ...found, itemId, laborPrice: 0, proposedPrice: 9000 }));
    return writer.transaction(saveDiagnosis, { caseId, entries, canSetPrice: true });
  });
  await step(() =>
    writer.transaction(recordContact, {
      caseId,
      contact: { channel: 'sms', outcome: 'no_answer', context: 'quote' },
    }),
  );
  // Changes neither technician nor devices and gives no note, so this edit has null in all three
  // fields when the edits are read below.
  await step(() => writer.transaction(editCase, caseId, { priority: 'urgent' }));
  await step(() => writer.transaction(addCaseNote, caseId, 'Rappeler ce soir'));

  const pageOf = (kinds: string[], limit: number) => (cursor: string | undefined) =>
    fetchTimelinePage(
      {
        // The server's half takes kinds, cursor and limit from the enclosing functions, not from
        // the request. That lets the test ask for pages of 2.
        call: async (request) =>
          answerTo(
            request,
            await readTimeline(counter.server.database, member, { caseId, kinds, cursor, limit }),
          ),
      },
      { caseId, kinds: new Set(), cursor },
    );
  const happened = [];
  let cursor: string | undefined;
  // Eight events in pages of 2 make four pages. The fourth is full but has nothing after it, so it
  // carries no cursor and no empty fifth page is fetched.
  do {
    const page = await pageOf([], 2)(cursor);
    happened.push(...page.events.map(({ kind }) => kind));
    cursor = page.next;
  } while (cursor);
  expect(happened.slice(0, 3)).toEqual(['note', 'edit', 'contact']);
  // Sorted, because the quote and the status change come from the same step and their order is not
  // fixed. The intake and the diagnosis add no `edit` of their own: each is told by its status
  // event.
  expect(happened.slice(3).sort()).toEqual(['edit', 'edit', 'quote', 'status', 'status']);

  // Newest first: the contact, the move to `inspected` that came with the diagnosis, and the
  // intake, whose `from` is null because no status preceded it.
  const { events } = await pageOf(['status', 'contact'], 25)(undefined);
  expect(events.map(({ data }) => data)).toMatchObject([
    { channel: 'sms', outcome: 'no_answer' },
    { from: 'pending', to: 'inspected' },
    { from: null, to: 'pending' },
  ]);

  const edits = await pageOf(['edit'], 25)(undefined);
  // The removed device was given no brand or model, so it is named by its label code, which ends
  // in -3 for the third device.
  expect(edits.events.map(({ data }) => data)).toMatchObject([
    { technician: null, removed_device: null, note: null },
    { technician: 'Amel Benali', note: 'Avant midi' },
    { removed_device: expect.stringMatching(/-3$/), note: 'Repris par le client' },
  ]);
});

it.each([
  ['at once, before anybody heard of it', false],
  ['later', true],
])('says who deleted a payment %s, and why', async (_, isSent) => {
  const counter = await openCounter();
  const { device, server } = counter;
  await server.database.run(someRow(users, { id: device.member.userId, name: 'Amel Benali' }));
  const caseId = newId();
  await counter.stock(async (shop) => {
    const customerId = await shop.create(customers, { name: 'Amine' });
    const intake = {
      reference: 'MNT-1',
      trackingToken: 't',
      currency: 'DZD',
      receivedAt: 1,
      statusChangedAt: 1,
    };
    await shop.create(cases, { id: caseId, customerId, ...intake });
  });
  const payment = { id: newId(), caseId, amount: 5000, method: 'cash', type: 'partial' } as const;
  await device.writer.transaction((tx) => recordCasePayment(tx, payment));
  // If it is not sent here, the payment and its deletion leave in the same sync, and the server
  // first hears of a payment that is already deleted.
  if (isSent) await counter.sync();
  await device.writer.transaction(deletePayment, { id: payment.id, reason: 'Mauvais client' });
  const told = { data: { deleted_amount: 5000, note: 'Mauvais client' } };
  const local = () => listDeletedPayments(device.database, deletedPaymentsOf(caseId));
  // The device lists the deletion at once, marked as not yet sent. After the sync the same entry
  // remains with `localDirty` false.
  expect(await local()).toMatchObject([{ deletedReason: 'Mauvais client', localDirty: true }]);
  await counter.sync();
  expect(await counter.refusal()).toBeUndefined();
  const query = { caseId, kinds: ['payment'], cursor: undefined, limit: 9 };
  const { data } = await readTimeline(server.database, device.member, query);
  // Exactly one event: the deletion takes the place of the receipt rather than standing beside it.
  expect(data).toMatchObject([{ ...told, user: { name: 'Amel Benali' } }]);
  expect(await local()).toMatchObject([{ deletedReason: 'Mauvais client', localDirty: false }]);
  // The deleted 5000 must no longer count as paid on the repair.
  expect(await counter.read(cases, caseId)).toMatchObject({ paidTotal: 0 });
});
