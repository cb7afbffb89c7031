/*
 * Plays customer merges, number corrections, wrong-number marks, anonymising and statements
 * through simulated devices and one server, and compares what they hold in the end. A test opens a
 * counter and often a second device beside it, the bench, which syncs once so that both start from
 * the same rows. What goes through `act` is on the server when the next step runs, while what goes
 * through a device's `writer` waits there until that device syncs. That difference is how the
 * tests let one device work on in ignorance of another. The order of the closing syncs matters: a
 * device sees what another sent only if it syncs after it, which is why one often appears twice.
 */
import { expect, it } from 'vitest';
import { readTexts } from '#core/data/json.ts';
import { newId } from '#core/data/new-id.ts';
import type { Database } from '#core/db/database.ts';
import { tables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messages } from '#core/db/tables/messages.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { insert } from '#core/db/write.ts';
import { beginBill } from '#core/money/visit-bill.ts';
import { customPeriod } from '#core/time/period.ts';
import { type CaseContact, recordContact } from '#features/cases/data/workflow/record-contact.ts';
import { setFlags } from '#features/customers/data/customer-flags.ts';
import { createCustomerOnlineApi } from '#features/customers/data/customer-online-api.ts';
import type { PhoneInput } from '#features/customers/data/customer-phones.ts';
import { readCustomerProfile } from '#features/customers/data/customer-profile.ts';
import { createCustomer, updateCustomer } from '#features/customers/data/save-customer.ts';
import { findRecipients } from '#features/messages/data/prepare/recipients.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { notifications, serverTables } from '../store/server-tables.ts';
import { type Counter, openCounter } from '../testing/open-counter.ts';
import { simulatedAction } from '../testing/simulated-action.ts';
import { simulatedMoney } from '../testing/simulated-money.ts';
import { mendTypedValues } from './mend-typed-values.ts';

/**
 * The number claims to be the primary one, so a test that gives a customer several overrides
 * `isPrimary`, unless it wants to see the claims settled.
 */
const phone = (number: string): PhoneInput => ({
  phone: number,
  label: 'mobile',
  isPrimary: true,
  isWhatsapp: true,
});

/**
 * Resolves to the id of the new customer, who is then known to the server, so another device gets
 * the row with its next sync.
 */
function add(counter: Pick<Counter, 'act'>, name: string, number: string, notes = ''): Promise<string> {
  return counter.act((tx) => createCustomer(tx, { name, phones: [phone(number)], notes }));
}

/**
 * Reference and tracking token are new on each call, so one customer can have several repairs
 * without a clash. Both times are `at`, a small number by default, because only the statement test
 * needs a real date.
 */
function repairOf(customerId: string, at = 1) {
  const names = { reference: newId(), trackingToken: newId(), currency: 'DZD' };
  return { customerId, ...names, status: 'pending', receivedAt: at, statusChangedAt: at } as const;
}

/**
 * Builds the online calls on the device's own connection and database, so the same helper can ask
 * as the counter or as the bench.
 */
const online = ({ device }: Pick<Counter, 'device'>) =>
  createCustomerOnlineApi(simulatedAction({ api: device.api('good'), database: device.database }));

// The bench knows the twin and goes on writing to it, so this covers rows created for the twin,
// changes of the twin and money taken from the twin, all of which must end with the kept customer.
it('makes one customer of two, with what other devices still send of the one that is gone', async () => {
  const counter = await openCounter();
  const kept = await add(counter, 'Amel Benali', '+213555000001', 'Passe le soir');
  const twin = await add(counter, 'Amel B.', '+213555000002', 'Préfère WhatsApp');
  await counter.act((tx) => tx.create(cases, repairOf(twin)));
  const bench = counter.beside('karim');
  // Must come before the merge: the bench needs the twin's row to be able to change it afterwards.
  await bench.device.sync('good');
  // The bench has not heard of the merge when it makes these changes.
  await bench.device.writer.create(cases, repairOf(twin, 2));
  // The list of numbers replaces the old one, so +213555000002 goes and +213555000003 takes its
  // place. That is why the end result below has the third number and not the second.
  await bench.device.writer.transaction(updateCustomer, twin, {
    name: 'Amel B.',
    email: 'amel@example.dz',
    phones: [phone('+213555000003')],
    notes: 'Rappeler lundi',
  });

  const api = online(counter);
  const preview = await api.previewMerge(kept, twin);
  // One repair and not two: the bench's own is still waiting on that device, and the preview comes
  // from the server.
  expect(preview).toMatchObject({ caseCount: 1, target: { name: 'Amel Benali' }, warnings: [] });
  // Taken before the merge and used after it, in the opposite direction, as by a colleague who had
  // the dialog open at the same time.
  const theirs = await online(bench).previewMerge(twin, kept);
  const attempt = newId();
  // Both sends carry the same attempt id and must leave the same result as one. The choice of
  // `target` keeps the name "Amel Benali".
  await api.merge(preview, new Map([['name', 'target']]), attempt);
  // Repeated, because the answer got lost.
  await api.merge(preview, new Map([['name', 'target']]), attempt);
  // A colleague was about to do the same.
  await online(bench).merge(theirs, new Map(), newId());
  // The money is taken in the twin's name after the twin is gone. It has to turn up as the credit
  // of 500 of the kept customer.
  const left = { customerId: twin, amount: 500, method: 'cash', reference: '', note: '' } as const;
  const { database } = bench.device;
  await simulatedMoney({ api: bench.device.api('good'), database }).takeFromCustomer(left, newId());
  // The bench first sends what it wrote, the counter then fetches it, and the bench syncs again to
  // end with the same state.
  for (const one of [bench, counter, bench]) await one.device.sync('good');

  // Two repairs are counted: the one the counter entered, and the one the bench made for the twin
  // without knowing of the merge.
  const merged = { casesCount: 2, openCasesCount: 2, creditCache: 500 };
  for (const one of [counter, bench]) {
    expect((await one.all(cases)).map(({ customerId }) => customerId)).toEqual([kept, kept]);
    // `toMatchObject` on an array also compares its length, so this proves that the twin's row is
    // gone from both devices. The email was typed on the bench for the twin.
    expect(await one.all(customers)).toMatchObject([
      { ...merged, id: kept, name: 'Amel Benali', email: 'amel@example.dz' },
    ]);
    const [found] = await one.all(customers);
    for (const note of ['Passe le soir', 'Préfère WhatsApp', 'Rappeler lundi'])
      expect(found?.notes).toContain(note);
    // Both numbers came in as primary, one with each customer. After the merge only one may still
    // be.
    const numbers = (await one.all(customerPhones)).filter(({ customerId }) => customerId === kept);
    expect(numbers.map((row) => row.phone)).toEqual(['+213555000001', '+213555000003']);
    expect(numbers.filter(({ isPrimary }) => isPrimary)).toHaveLength(1);
  }
});

// The kept customer starts without a company, so taking over the company name has to change the
// type as well.
it('makes a company of a person that a company is merged into, and keeps its name', async () => {
  const counter = await openCounter();
  const kept = await add(counter, 'Amel Benali', '+213555000001');
  const twin = await counter.act((tx) =>
    createCustomer(tx, {
      name: 'Benali',
      type: 'business',
      companyName: 'SARL Benali',
      phones: [phone('+213555000002')],
    }),
  );
  const api = online(counter);
  await api.merge(await api.previewMerge(kept, twin), new Map([['company_name', 'source']]), newId());
  await counter.sync();
  // Reads the profile and saves it again with only the notes changed, as a form would. Type and
  // company name have to survive that round trip, not just the merge itself.
  const { phones, ...merged } = (await readCustomerProfile(
    counter.device.database,
    { tenantId: 'shop' },
    kept,
  ))!;
  await counter.act((tx) => updateCustomer(tx, kept, { ...merged, phones, notes: 'Passe le soir' }));
  expect(await counter.read(customers, kept)).toMatchObject({ type: 'business', companyName: 'SARL Benali' });
});

// Flags, tags and consent each follow their own rule when two customers become one, and here the
// twin's latest values reach the server only after the merge.
it('keeps what another device noted of the twin before it heard of the merge', async () => {
  const counter = await openCounter();
  const kept = await add(counter, 'Amel Benali', '+213555000001');
  const twin = await add(counter, 'Amel B.', '+213555000002');
  await counter.act((tx) => tx.update(customers, kept, { tags: '["fidèle"]', marketingConsent: true }));
  await counter.act((tx) => tx.update(customers, twin, { marketingConsent: true }));
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  const { writer } = bench.device;
  // These two writes stay on the bench until after the merge, so the server merges a twin that is
  // neither VIP nor blacklisted yet.
  await writer.transaction(setFlags, twin, { isVip: true, blacklist: { reason: 'Chèque sans provision' } });
  await writer.update(customers, twin, { tags: '["garage"]', marketingConsent: false });

  const api = online(counter);
  await api.merge(await api.previewMerge(kept, twin), new Map(), newId());
  for (const one of [bench, counter]) await one.device.sync('good');
  // VIP and blacklist pass to the kept customer, and the tags of both are joined. Consent was true
  // for both at the merge, but the bench's withdrawal for the twin counts: false wins over the
  // kept customer's true.
  expect(await counter.all(customers)).toMatchObject([
    {
      id: kept,
      isVip: true,
      isBlacklisted: true,
      blacklistReason: 'Chèque sans provision',
      tags: '["fidèle","garage"]',
      marketingConsent: false,
    },
  ]);
});

// Three sources compete for name and notes: the bench's earlier edits, the choice made in the
// merge, and an edit at the counter after it.
it('lets what was said of a customer last stand, whatever comes of another device and of the twin', async () => {
  const counter = await openCounter();
  const kept = await add(counter, 'Amel Benali', '+213555000001');
  const twin = await add(counter, 'Amel Ben Ali', '+213555000002');
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  const { writer } = bench.device;
  // Both edits are made before the merge but arrive after it. Arriving late must not let them undo
  // what was decided in between.
  await writer.update(customers, twin, { notes: 'Préfère WhatsApp' });
  await writer.transaction(updateCustomer, kept, { name: 'Amel B.', phones: [], notes: 'Passe le soir' });

  const api = online(counter);
  // `source` picks the twin's name, "Amel Ben Ali". The bench's older rename to "Amel B." may not
  // replace it.
  await api.merge(await api.previewMerge(kept, twin), new Map([['name', 'source']]), newId());
  await counter.act((tx) => tx.update(customers, kept, { notes: 'Passe le matin' }));
  for (const one of [bench, counter]) await one.device.sync('good');
  for (const { read } of [counter, bench]) {
    // "Passe le soir" is gone because the counter wrote a newer note for the kept customer. The
    // twin's note is a different text, so it follows after a blank line.
    const notes = 'Passe le matin\n\nPréfère WhatsApp';
    // The search name is checked too, since it has to follow the name that was chosen and not the
    // one the bench sent last.
    expect(await read(customers, kept)).toMatchObject({
      name: 'Amel Ben Ali',
      searchName: 'amel ben ali',
      notes,
    });
  }
});

it.each(['before', 'after'])(
  'keeps what a merge brought a customer, and what a device that has not heard of it writes %s it',
  async (when) => {
    // Run twice with the same expectation: whether the bench wrote before or after the merge, its
    // text replaces only the kept customer's own words, never what the merge added.
    const counter = await openCounter();
    const kept = await add(counter, 'Amel Benali', '+213555000001', 'Passe le soir');
    const twin = await add(counter, 'Amel B.', '+213555000002', 'Chèque sans provision');
    await counter.act((tx) => tx.update(customers, twin, { tags: '["mauvais payeur"]' }));
    const bench = counter.beside('karim');
    await bench.device.sync('good');
    const { writer } = bench.device;
    const write = () => writer.update(customers, kept, { notes: 'Passe le matin', tags: '["fidèle"]' });
    if (when === 'before') await write();
    // Moves the clock on by a second before and after the merge, so that the write is clearly
    // older or clearly newer than the merge and never of the same moment.
    counter.pass(1000);
    const api = online(counter);
    await api.merge(await api.previewMerge(kept, twin), new Map(), newId());
    counter.pass(1000);
    if (when === 'after') await write();
    for (const one of [bench, counter]) await one.device.sync('good');
    for (const { read } of [counter, bench]) {
      const customer = await read(customers, kept);
      // The bench's note takes the place of "Passe le soir" in both cases, and the twin's note
      // stays behind it. A plain last-write-wins on the whole field would lose the twin's part in
      // the "after" case.
      expect(customer).toMatchObject({ notes: 'Passe le matin\n\nChèque sans provision' });
      // Sorted before comparing, because the order in which the two tags were joined is not part
      // of the rule.
      expect(readTexts(customer.tags).toSorted()).toEqual(['fidèle', 'mauvais payeur']);
    }
  },
);

// Both devices start from the same three numbers, add the same fourth one, and disagree about
// which is primary.
it('leaves a customer one primary number, and each once, when two devices changed them', async () => {
  const counter = await openCounter();
  const numbers = ['+213555000001', '+213555000002', '+213555000003'];
  // Only the first is primary at the start, so either device's choice is a real change.
  const phones = numbers.map((number, index) => ({ ...phone(number), isPrimary: index === 0 }));
  const id = await counter.act((tx) => createCustomer(tx, { name: 'Amel', phones }));
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  for (const [{ device }, chosen] of [
    [counter, numbers[1]],
    [bench, numbers[2]],
  ] as const) {
    const known = (await readCustomerProfile(device.database, { tenantId: 'shop' }, id))!.phones;
    // Exactly one row matches `chosen`, so each device by itself sends a valid list. Two primaries
    // could only come from putting both lists together.
    const changed = [...known, phone('+213555000004')].map((one) => ({
      ...one,
      isPrimary: one.phone === chosen,
    }));
    await device.writer.transaction(updateCustomer, id, { name: 'Amel', phones: changed });
  }
  // The counter's choice reaches the server first and the bench's second. The counter then syncs
  // again to learn how it ended.
  for (const one of [counter, bench, counter]) await one.device.sync('good');
  for (const one of [counter, bench]) {
    const all = await one.all(customerPhones);
    // +213555000004 was added on two devices but may be there only once, so four rows are expected
    // and not five.
    expect(all.map((row) => row.phone).toSorted()).toEqual([...numbers, '+213555000004']);
    const primary = all.filter(({ isPrimary }) => isPrimary);
    // The bench chose last and arrived last, so its third number wins over the counter's second.
    expect(primary.map((row) => row.phone)).toEqual([numbers[2]]);
    expect(await one.all(customers)).toMatchObject([{ primaryPhone: numbers[2] }]);
  }
});

// One device corrects the digits while the other, which still shows the old ones, changes the
// label of the same number.
it('gives a corrected number to every device, and to whoever changed the old one meanwhile', async () => {
  const counter = await openCounter();
  const id = await add(counter, 'Amel', '+213555000001');
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  for (const [{ device }, change] of [
    [counter, { phone: '+213555000002' }],
    [bench, { label: 'work' }],
  ] as const) {
    const opened = (await readCustomerProfile(device.database, { tenantId: 'shop' }, id))!;
    const phones = opened.phones.map((known) => ({ ...known, ...change }));
    // The profile as it was opened goes along as the last argument. The bench's form still
    // contains +213555000001, though only the label was changed there.
    await device.writer.transaction(
      updateCustomer,
      id,
      { ...opened, phones, notes: 'Passe le soir' },
      opened,
    );
  }
  for (const one of [counter, bench, counter]) await one.device.sync('good');
  for (const one of [counter, bench]) {
    // One row with the corrected digits: the bench's save must neither bring the old number back
    // nor add it as a second one.
    expect((await one.all(customerPhones)).map(({ phone }) => phone)).toEqual(['+213555000002']);
    expect(await one.all(customers)).toMatchObject([
      { primaryPhone: '+213555000002', notes: 'Passe le soir' },
    ]);
  }
});

// The counter replaces the only number and the bench removes it, both starting from the old one.
// The removal arrives second and must not take the new main number away with it.
it('keeps a corrected number the main one where a colleague has removed the old one', async () => {
  const counter = await openCounter();
  const id = await add(counter, 'Amel', '+213555000001');
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  for (const [{ device }, phones] of [
    [counter, [phone('+213555000002')]],
    [bench, []],
  ] as const) {
    await device.writer.transaction(updateCustomer, id, { name: 'Amel', phones });
  }
  for (const one of [counter, bench, counter]) await one.device.sync('good');
  expect(await counter.all(customers)).toMatchObject([{ primaryPhone: '+213555000002' }]);
});

// Covers the repair of rows whose columns contradict each other, which the usual writers would not
// produce, so the test makes them with plain SQL.
it('finds what was typed where a row kept an old number, or a name with marks that nobody sees', async () => {
  const counter = await openCounter();
  await add(counter, 'Amel', '+213555000001');
  // Only the digit columns are changed. The `phone` column still says +213555000001, so the row
  // now holds two different numbers.
  const typed = sql`phone_digits = '213555000002', national_digits = '0555000002'`;
  await counter.server.database.run(sql`UPDATE ${customerPhones} SET ${typed}`);
  // U+202A and U+202C are invisible marks of text direction. They make the stored name differ from
  // "Zoé" though it looks the same on screen.
  await counter.server.database.run(
    sql`UPDATE ${customers} SET name = ${'\u202aZoé\u202c'}, search_name = 'x'`,
  );
  // Takes the digit columns as what was typed and rebuilds `phone` from them, so 001 becomes 002.
  // The sync after it shows that the mended rows also travel to devices.
  await mendTypedValues(counter.server);
  await counter.device.sync('good');
  expect(await counter.all(customerPhones)).toMatchObject([{ phone: '+213555000002' }]);
  const mended = { primaryPhone: '+213555000002', name: 'Zoé', searchName: 'zoe' };
  expect(await counter.all(customers)).toMatchObject([mended]);
});

// The three outcomes build on each other: `wrong_number` stops messages, `no_answer` proves
// nothing and leaves it so, and `reached` allows them again.
it("writes to nobody on a number that turned out to be a stranger's, until the customer answers on it", async () => {
  const counter = await openCounter();
  const number = '+213555000001';
  const id = await add(counter, 'Amel', number);
  const caseId = await counter.act((tx) => tx.create(cases, repairOf(id)));
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  const recipients = ({ device }: Pick<Counter, 'device'>) => findRecipients(device.database, id, number);
  for (const [outcome, expected] of [
    ['wrong_number', []],
    ['no_answer', []],
    ['reached', [number]],
  ] as const) {
    const contact = { channel: 'call', context: 'other', phoneUsed: number, outcome } as const;
    await counter.device.writer.transaction(recordContact, { caseId, contact });
    // Checked before any sync as well, because the device that recorded the call has to stop
    // writing to the number at once, without waiting for the server.
    expect(await recipients(counter)).toEqual(expected);
    for (const one of [counter, bench]) await one.device.sync('good');
    for (const one of [counter, bench]) expect(await recipients(one)).toEqual(expected);
  }
});

it('takes the number for wrong where a stranger got the message, not the main one or one typed since', async () => {
  const counter = await openCounter();
  // The landline stays primary and the mobile does not, so taking the main number for the wrong
  // one would give a different result from taking the one the message went to.
  const [landline, mobile, corrected] = ['+21321000001', '+213555000001', '+213555000002'].map(phone);
  const phones = [landline!, { ...mobile!, isPrimary: false }];
  const id = await counter.act((tx) => createCustomer(tx, { name: 'Amel', phones }));
  const caseId = await counter.act((tx) => tx.create(cases, repairOf(id)));
  const message = { customerId: id, caseId, channel: 'whatsapp', transport: 'whatsapp_link' } as const;
  const words = { toAddress: mobile!.phone, locale: 'fr', body: 'Prêt', status: 'opened_on_device' } as const;
  await counter.act((tx) => tx.create(messages, { ...message, ...words, sentAt: tx.now }));
  const wrongNumbers = async () => {
    // No `phoneUsed` here: the number has to be worked out from the message that was sent for this
    // repair.
    const contact = { channel: 'whatsapp', context: 'other', outcome: 'wrong_number' } as const;
    await counter.act((tx) => recordContact(tx, { caseId, contact }));
    const known = await counter.all(customerPhones);
    return known.filter((one) => one.flaggedWrongNumberAt !== null).map((one) => one.phone);
  };
  expect(await wrongNumbers()).toEqual([mobile!.phone]);
  // The list now has only the corrected number. The one message on record went to the old mobile,
  // so a second `wrong_number` must not fall on a number nobody has written to yet.
  await counter.act((tx) => updateCustomer(tx, id, { name: 'Amel', phones: [corrected!] }));
  expect(await wrongNumbers()).toEqual([]);
});

// `needsContact` says whether somebody still has to tell the customer. Both repairs were announced
// to the same number, so a stranger there concerns both.
it('has a customer called whose message that the device is ready has gone to a stranger', async () => {
  const counter = await openCounter();
  const number = '+213555000001';
  const id = await add(counter, 'Amel', number);
  const [caseId, other] = await counter.act(async (tx) => [
    await tx.create(cases, repairOf(id)),
    await tx.create(cases, { ...repairOf(id), reference: 'MNT-2', trackingToken: 'other' }),
  ]);
  await counter.stock(async (shop) => {
    await shop.update(cases, caseId!, { status: 'completed' });
    await shop.update(cases, other!, { status: 'ready_for_pickup' });
  });
  const words = { toAddress: number, locale: 'fr', body: 'Prêt', status: 'opened_on_device' } as const;
  const sent = { customerId: id, event: 'ready_for_pickup', channel: 'whatsapp', ...words } as const;
  // Records the announcement for one repair. Both messages go to the same address, and that links
  // the two repairs in what follows.
  const tell = (about: string) =>
    counter.act((tx) =>
      tx.create(messages, { ...sent, caseId: about, transport: 'whatsapp_link', sentAt: tx.now }),
    );
  const messageId = await tell(caseId!);
  await tell(other!);
  // Records a contact and returns `needsContact` as the device worked it out by itself. The same
  // value is read again after the sync, so device and server must come to the same answer.
  const note = async (contact: Partial<CaseContact>, advanceToReady = false) => {
    const whole = { channel: 'whatsapp', context: 'ready', outcome: 'reached', ...contact } as const;
    await counter.device.writer.transaction(recordContact, {
      caseId: caseId!,
      contact: whole,
      advanceToReady,
    });
    const here = (await counter.read(cases, caseId!)).needsContact;
    await counter.sync();
    expect((await counter.read(cases, caseId!)).needsContact).toBe(here);
    return here;
  };
  const isOtherCalled = async () => (await counter.read(cases, other!)).needsContact;
  expect([await note({ messageId }, true), await isOtherCalled()]).toEqual([false, false]);
  // The note is about the first repair only, yet the second has to be called too, because its
  // message reached the same stranger.
  expect([await note({ outcome: 'wrong_number' }), await isOtherCalled()]).toEqual([true, true]);
  await counter.act((tx) => updateCustomer(tx, id, { name: 'Amel', phones: [phone('+213555000002')] }));
  // An unanswered call tells the customer nothing, so the repair still needs contact, even with a
  // new number on file. The visit below does reach the customer and settles it.
  expect(await note({ channel: 'call', outcome: 'no_answer' })).toBe(true);
  expect(await note({ channel: 'visit' })).toBe(false);
});

it.each([
  ['wrong_number', 'reached', true],
  ['reached', 'wrong_number', false],
] as const)(
  'after %s, which its device tells of last, and then %s, writes to the number: %s',
  async (earlier, later, isRight) => {
    // The counter's later call reaches the server before the bench's earlier one. What counts has
    // to be the time of the call and not the time of arrival.
    const counter = await openCounter();
    const number = '+213555000001';
    const id = await add(counter, 'Amel', number);
    const caseId = await counter.act((tx) => tx.create(cases, repairOf(id)));
    const bench = counter.beside('karim');
    await bench.device.sync('good');
    for (const [{ device }, outcome] of [
      [bench, earlier],
      [counter, later],
    ] as const) {
      const contact = { channel: 'call', context: 'other', phoneUsed: number, outcome } as const;
      await device.writer.transaction(recordContact, { caseId, contact });
    }
    // The counter goes first on purpose, so that the older outcome arrives on top of the newer
    // one. The last sync lets the counter see it.
    for (const one of [counter, bench, counter]) await one.device.sync('good');
    for (const { device } of [counter, bench]) {
      expect(await findRecipients(device.database, id, number)).toEqual(isRight ? [number] : []);
    }
  },
);

// A number both customers have can be marked wrong for one and confirmed for the other. After the
// merge one verdict must remain, the latest.
it.each([
  ['twin', 'nothing', false],
  ['kept', 'reached', true],
  ['kept', 'typed again', true],
] as const)(
  'goes by what was learned last of a number that two merged customers had: wrong for the %s, then %s',
  async (wrongFor, later, isRight) => {
    const counter = await openCounter();
    const number = '+213555000001';
    const ids = {
      kept: await add(counter, 'Amel', number),
      twin: await add(counter.beside('karim'), 'Amel', number),
    };
    await counter.sync();
    const call = (customerId: string, outcome: 'wrong_number' | 'reached') =>
      counter.act(async (tx) => {
        const caseId = await tx.create(cases, repairOf(customerId));
        const contact = { channel: 'call', context: 'other', phoneUsed: number, outcome } as const;
        await recordContact(tx, { caseId, contact });
      });
    await call(ids[wrongFor], 'wrong_number');
    // The confirmation is always learned from the twin. In the "kept" cases it therefore has to
    // cross over to the other customer's mark and lift it.
    if (later === 'reached') await call(ids.twin, later);
    // Typing the same number again counts as confirming it, though no call was made.
    if (later === 'typed again')
      await counter.act((tx) => updateCustomer(tx, ids.twin, { name: 'Amel', phones: [phone(number)] }));
    const api = online(counter);
    await api.merge(await api.previewMerge(ids.kept, ids.twin), new Map(), newId());
    await counter.sync();
    // With "nothing" after it, the mark learned from the twin passes to the kept customer, and the
    // list of recipients is empty.
    expect(await findRecipients(counter.device.database, ids.kept, number)).toEqual(isRight ? [number] : []);
  },
);

/** The tables that still contain one of these words. */
async function placesOf(database: Database, words: readonly string[]): Promise<string[]> {
  const found: string[] = [];
  for (const table of [...tables, ...serverTables]) {
    // A table that cannot be read in this database counts as empty, so the same list of tables
    // serves for the server and for devices.
    const rows = await database.all(sql`SELECT * FROM ${table}`, table).catch(() => []);
    // Searches the rows as one text, which also finds words inside columns that hold JSON, such as
    // the context of a status change.
    const written = JSON.stringify(rows);
    if (words.some((word) => written.includes(word))) found.push(table.name);
  }
  return found;
}

// Spreads the customer's name over many kinds of rows, anonymises, and then searches whole
// databases for it. The name and numbers are unusual, so a hit can only come from this customer.
it('forgets who somebody was on the server and on every device, whatever still comes of them', async () => {
  const counter = await openCounter();
  const id = await add(counter, 'Zoubida Aït-Kaci', '+213779912837', 'Rue Didouche');
  await counter.act((tx) => tx.create(cases, { ...repairOf(id), intakeNotes: 'Zoubida revient lundi' }));
  const twin = await add(counter, 'Zoubida A.', '+213779912839', 'Rue Didouche');
  await counter.stock(async (shop) => {
    // The twin's repair is delivered and invoiced before the merge, so the customer to be
    // forgotten also has history that began under another customer.
    const invoiced = { ...repairOf(twin), status: 'delivered', closedAt: 4, invoiceNumber: 'FAC-1' } as const;
    const bill = beginBill({
      taxEnabled: false,
      pricesIncludeTax: true,
      defaultTaxRate: 0,
      roundTotalTo: 100,
    });
    const visit = { number: 1, openedAt: 3, closedAt: 4, bill };
    await shop.create(caseCycles, { ...visit, caseId: await shop.create(cases, invoiced) });
  });
  await online(counter).merge(await online(counter).previewMerge(id, twin), new Map(), newId());
  await counter.stock(async (shop) => {
    const [repair] = await shop.find(cases, sql`customer_id = ${id}`);
    await shop.update(cases, repair!.id, { status: 'delivered', closedAt: 5, cancelNote: 'Zoubida' });
    // The identity check is nested two levels down in a JSON column, where clearing plain text
    // columns would miss it.
    const context = JSON.stringify({ handover: { id_check: { type: 'national_id', last4: '4Z7K' } } });
    const step = {
      caseId: repair!.id,
      caseCycleId: repair!.id,
      toStatus: 'delivered',
      occurredAt: 5,
    } as const;
    await shop.create(caseStatusHistory, { ...step, note: 'Zoubida est venue', context });
    await shop.update(customers, id, { openCasesCount: 0 });
    const paid = {
      amount: 0,
      currency: 'DZD',
      type: 'partial',
      receivedAt: 5,
      note: 'Zoubida',
      reason: 'Zoubida',
    } as const;
    const paymentId = await shop.create(payments, { number: 'P-1', customerId: id, ...paid });
    const offered = { number: 'D-1', customerId: id, currency: 'DZD', issuedAt: 5, validUntil: '2026-01-31' };
    await shop.create(quotes, { ...offered, status: 'refused', refusalReason: 'Zoubida hésite encore' });
    const notice = { id: newId(), userId: 'amel', event: 'payment_received', subject: paymentId } as const;
    const told = { title: 'Paiement reçu', body: 'P-1 · Zoubida Aït-Kaci', createdAt: 5 };
    const link = JSON.stringify({ type: 'payment', id: paymentId });
    await shop.tx.run(insert(notifications, { ...notice, ...told, link }));
    const assigned = {
      id: newId(),
      userId: 'karim',
      event: 'case_assigned',
      subject: 'x',
      createdAt: 5,
    } as const;
    // This notice has "x" as its subject, so only the repair's id in its link leads to the
    // customer. The one before it is about the payment instead.
    const why = { title: 'MNT-1 assignée', body: 'Zoubida attend', link: JSON.stringify({ id: repair!.id }) };
    await shop.tx.run(insert(notifications, { ...assigned, ...why }));
    const visit = {
      caseId: repair!.id,
      number: 2,
      openedAt: 3,
      closedAt: 4,
      reasonNote: 'Zoubida est fâchée',
    };
    const device = {
      caseId: repair!.id,
      cycle: 2,
      itemIndex: 1,
      labelCode: 'x',
      reportedProblem: visit.reasonNote,
    };
    await shop.create(caseItems, { ...device, caseCycleId: await shop.create(caseCycles, visit) });
  });
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  // Written while the customer is still known but sent after the anonymising, with a new number
  // and address that must not come back.
  await bench.device.writer.transaction(updateCustomer, id, {
    name: 'Zoubida Aït-Kaci',
    phones: [phone('+213779912838')],
    notes: 'Rue Didouche 12',
  });
  const [{ id: caseId } = { id: '' }] = await bench.all(cases);
  const late = { id: newId(), caseId, amount: 2_000, method: 'cash', type: 'deposit' } as const;
  await bench.device.writer.transaction((tx) => recordCasePayment(tx, late));
  const api = online(counter);
  // The wrong word is refused, and the next call shows that the refusal left the customer ready to
  // be anonymised with the right one.
  await expect(api.anonymise(id, 'Demande du client', 'oui', newId())).rejects.toThrow(
    'confirmation_mismatch',
  );
  await api.anonymise(id, 'Demande du client', 'anonymiser', newId());
  for (const one of [bench, counter, bench]) await one.device.sync('good');

  for (const database of [counter.server.database, counter.device.database, bench.device.database]) {
    // "77991283" is the part that the three numbers ending in 837, 838 and 839 have in common, so
    // one word finds them all.
    expect(await placesOf(database, ['Zoubida', 'Didouche', '77991283', '4Z7K'])).toEqual([]);
  }
  // Forgetting the person must not lose the shop's work or money: both repairs stay, and so does
  // the payment of 2,000 that arrived late.
  expect(await counter.all(cases)).toHaveLength(2);
  expect(await counter.read(payments, late.id)).toMatchObject({ amount: 2_000, customerId: id });
});

it('tells what somebody owed, what changed it, and what they owe', async () => {
  const counter = await openCounter();
  const id = await add(counter, 'Mohand', '+213561837294');
  const caseId = await counter.act((tx) => tx.create(cases, repairOf(id, Date.UTC(2026, 0, 5))));
  await counter.stock((shop) => shop.update(cases, caseId, { extraFees: 6_500 }));
  // Moves the clock to 1 February 2026, so the repair of 5 January lies before the period and the
  // deposit within it.
  counter.pass(Date.UTC(2026, 1, 1) - counter.now());
  const payment = { id: newId(), caseId, amount: 2_000, method: 'cash', type: 'deposit' } as const;
  await counter.act((tx) => recordCasePayment(tx, payment));
  const read = (from: string, to: string) => online(counter).statement(id, customPeriod(from, to));
  const { casesCount, balanceCache } = await counter.read(customers, id);
  expect(casesCount).toBe(1);
  // A payment lowers what is owed, so the opening balance is the present one plus 2,000. With
  // 4,500 owed now, it would be 6,500. The statement is held against `balanceCache`, so the two
  // ways of counting have to agree.
  expect(await read('2026-02-01', '2026-02-28')).toMatchObject({
    openingBalance: balanceCache + 2_000,
    entries: [{ kind: 'payment', credit: 2_000, balance: balanceCache }],
    closingBalance: balanceCache,
  });
});
