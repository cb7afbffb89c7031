/*
 * Tests how customers are saved, found and shown, by running the real functions on a test
 * database. Most tests create customers with `add`, change them through `updateCustomer` and read
 * them back, or look with `queued` at what waits to be sent to the server. Some rows are changed
 * with plain SQL, which passes by the checks of a save and so plays what another device may have
 * written. `db` and `writer` are set anew before each test.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messages } from '#core/db/tables/messages.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { someRow } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { writeState } from '#core/sync/sync-state.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { listCustomerWilayas } from './customer-filter-options.ts';
import {
  type CustomerListFilter,
  countCustomers,
  everyCustomer,
  filteredBy,
  listCustomers,
} from './customer-list.ts';
import { PhoneAlreadyUsed, type PhoneInput } from './customer-phones.ts';
import { readCustomerProfile, whatsappPhoneOf } from './customer-profile.ts';
import { readCustomerTimeline } from './customer-timeline.ts';
import { type CustomerInput, createCustomer, updateCustomer } from './save-customer.ts';

let db: Database;
let writer: SyncWriter;

/**
 * A number as the form gives it: not primary, but marked for WhatsApp, unless `change` says
 * otherwise.
 */
const number = (phone: string, change: Partial<PhoneInput> = {}): PhoneInput => ({
  phone,
  label: 'mobile',
  isPrimary: false,
  isWhatsapp: true,
  ...change,
});

/**
 * Gives the id of the new customer.
 */
const add = (name: string, phones: readonly PhoneInput[], change: Partial<CustomerInput> = {}) =>
  writer.transaction((tx) => createCustomer(tx, { name, phones, ...change }));

/**
 * Each waiting operation in the order of `seq`, as its kind, its table and the names of the
 * changed columns. The values are left out. A deletion has no columns, so it gives just two words.
 */
const queued = async () =>
  (await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps)).map(({ entity, op, changes }) => [
    op,
    entity,
    ...Object.keys(JSON.parse(changes)),
  ]);

beforeEach(() => {
  // Both come from one call, so `db` reads what `writer` has written.
  ({ db, writer } = testWriter());
});

it('tells the server only what changed of a customer, and moves the primary number', async () => {
  const id = await add('Amel', [number('+213555000001'), number('+33612345678', { isPrimary: true })]);
  const before = (await readCustomerProfile(db, { tenantId: 'shop' }, id))!;
  // The French number was added second but is marked as primary, so it is listed first and copied
  // to the customer.
  expect(before).toMatchObject({ primaryPhone: '+33612345678', phones: [{ phone: '+33612345678' }, {}] });
  // Removes what the creation has queued, so that only the updates are compared below.
  await db.run(sql`DELETE FROM ${outboxOps}`);

  // The stored order is the French number, then the Algerian one. Reversed, the Algerian one has
  // index 0 and becomes primary.
  const phones = before.phones.toReversed().map((phone, index) => ({ ...phone, isPrimary: index === 0 }));
  await writer.transaction(updateCustomer, id, { name: 'Amel', phones, marketingConsent: true });
  // The name was sent unchanged and so is missing here. The consent brings its own date along, and
  // moving the primary number takes two updates: one number loses the mark, the other gets it.
  expect(await queued()).toEqual([
    ['update', 'customers', 'primary_phone', 'marketing_consent', 'marketing_consent_at'],
    ['update', 'customer_phones', 'is_primary'],
    ['update', 'customer_phones', 'is_primary'],
  ]);

  // The second number is no longer in the list, which deletes it.
  await writer.transaction(updateCustomer, id, {
    name: 'Amel',
    phones: phones.slice(0, 1),
    marketingConsent: true,
  });
  // Skips the three operations from before. The consent, given again, adds none.
  expect((await queued()).slice(3)).toEqual([['delete', 'customer_phones']]);
});

// Numbers that are wrong or cannot take messages drop out first. Among the rest, one marked for
// WhatsApp wins, and otherwise the first. In the fourth case the second number is used although it
// is not marked, because the first is wrong.
it.each([
  ['the main one', [{}, {}], '+213555000001'],
  ['the one marked for it', [{ isWhatsapp: false }, {}], '+213555000002'],
  ['the main one again, where none is', [{ isWhatsapp: false }, { isWhatsapp: false }], '+213555000001'],
  ['another, where that is wrong', [{ flaggedWrongNumberAt: 1 }, { isWhatsapp: false }], '+213555000002'],
  ['a mobile', [{ phone: '+21321000000' }, {}], '+213555000002'],
  ['nobody, where all are wrong', [{ flaggedWrongNumberAt: 1 }, { flaggedWrongNumberAt: 1 }], undefined],
])('writes on WhatsApp to %s', (_, changes, expected) => {
  // Each case changes two usable numbers, which end in 1 and 2 by their position.
  const phones = changes.map((change, index) => ({
    ...number(`+21355500000${index + 1}`),
    id: `${index}`,
    flaggedWrongNumberAt: null,
    ...change,
  }));
  expect(whatsappPhoneOf({ phones })?.phone).toBe(expected);
});

it('keeps the number that a colleague has added since the customer was opened', async () => {
  const id = await add('Amel', [number('+213555000001')]);
  const opened = (await readCustomerProfile(db, { tenantId: 'shop' }, id))!;
  const added = [...opened.phones, number('+213555000002')];
  // Stands for the colleague: the second number is stored after `opened` was read.
  await writer.transaction(updateCustomer, id, { ...opened, phones: added });
  const corrected = opened.phones.map((phone) => ({ ...phone, isWhatsapp: false }));
  // The last argument is the customer as the form had opened them. The second number is missing
  // from the form, but also from `opened`, so it was not removed by this member and has to stay.
  await writer.transaction(updateCustomer, id, { ...opened, phones: corrected }, opened);
  expect((await readCustomerProfile(db, { tenantId: 'shop' }, id))?.phones).toMatchObject([
    { phone: '+213555000001', isWhatsapp: false },
    { phone: '+213555000002', isWhatsapp: true },
  ]);
});

it('takes the new number for one that a colleague has removed since the customer was opened', async () => {
  const id = await add('Amel', [number('+213555000001')]);
  const opened = (await readCustomerProfile(db, { tenantId: 'shop' }, id))!;
  // Stands for the colleague, who removes the only number.
  await writer.transaction(updateCustomer, id, { ...opened, phones: [] });
  // Keeps the id of the removed number but carries a new one, so the save cannot simply update the
  // row of that id.
  const corrected = opened.phones.map((phone) => ({ ...phone, phone: '+213555000002' }));
  // The form has already received that the customer has no number any more.
  await writer.transaction(updateCustomer, id, { ...opened, phones: corrected }, { ...opened, phones: [] });
  // The new number is stored all the same, and is primary as the only one.
  expect((await readCustomerProfile(db, { tenantId: 'shop' }, id))?.phones).toMatchObject([
    { phone: '+213555000002', isPrimary: true },
  ]);
});

it('corrects a customer whose number a device without connection has given to another, too', async () => {
  const amel = await add('Amel', [number('+213555000001')]);
  const twin = await add('Amel B.', [number('+213555000002')]);
  // A save would refuse this with `PhoneAlreadyUsed`; the plain SQL gives both customers the same
  // number, as a sync can.
  await db.run(sql`UPDATE ${customerPhones} SET phone = '+213555000001' WHERE customer_id = ${twin}`);
  const opened = (await readCustomerProfile(db, { tenantId: 'shop' }, amel))!;
  // Only the notes differ from what was opened. Numbers that were not touched must not stop the
  // save, even if someone else has them too.
  await writer.transaction(updateCustomer, amel, { ...opened, notes: 'Fidèle' }, opened);
  expect(await readCustomerProfile(db, { tenantId: 'shop' }, amel)).toMatchObject({ notes: 'Fidèle' });
});

// The two ways in which a number becomes free. The search for its owner looks only at live
// customers and at numbers that are not flagged as wrong, so either one takes Amel out of it.
it.each<[string, (owner: string) => Promise<unknown>]>([
  ['that one is gone', (owner) => writer.delete(customers, owner)],
  [
    'it has reached a stranger there',
    (owner) =>
      db.run(sql`UPDATE ${customerPhones} SET flagged_wrong_number_at = 1 WHERE customer_id = ${owner}`),
  ],
])('refuses a number that another customer has, until %s', async (_, letGo) => {
  const amel = await add('Amel', [number('+213555000001')]);
  const karim = await add('Karim', [number('+213555000002')]);
  const taken = { name: 'Karim', phones: [number('+213555000001')] };
  await expect(writer.transaction(updateCustomer, karim, taken)).rejects.toThrow(PhoneAlreadyUsed);
  await letGo(amel);
  // The same input that was refused before now passes, which shows that only the owner stood in
  // its way.
  await writer.transaction(updateCustomer, karim, taken);
  // The list must match in length, so Karim's former number is gone as well.
  expect((await readCustomerProfile(db, { tenantId: 'shop' }, karim))?.phones).toMatchObject([
    { phone: '+213555000001' },
  ]);
});

it('keeps what happens to a sample customer on this device', async () => {
  const id = await add('Exemple', [number('+213555000001')]);
  // From here on the customer counts as a sample.
  await writeState(db, 'onboarding.sample_ids', JSON.stringify({ customers: [id] }));
  // The creation came before that mark, so what it queued is removed first.
  await db.run(sql`DELETE FROM ${outboxOps}`);
  await writer.transaction(updateCustomer, id, { name: 'Autre', phones: [number('+213555000002')] });
  expect(await queued()).toEqual([]);
  // The query does not leave out deleted rows. A single row therefore shows that the replaced
  // number was really removed and not just marked as deleted.
  expect(await db.all(sql`SELECT * FROM ${customerPhones}`, customerPhones)).toHaveLength(1);
});

// Each case is one change to the empty filter and the names it must find, in order. A blank search
// finds everyone. Words match in any order, without regard to accents or capitals, and a typed `%`
// or `_` is no wildcard. Marks of text direction around a number are ignored. `3456` finds Karim
// by the end of his number, whereas `56` has fewer than four digits and is not compared with the
// end. Wilaya `9` finds the stored `09`.
it.each<[Partial<CustomerListFilter>, string]>([
  [{ search: '  ' }, 'Élodie Ben Saïd, Karim, أحمد'],
  [{ search: 'said ELO' }, 'Élodie Ben Saïd'],
  [{ search: '50%_' }, ''],
  [{ search: 'احمد' }, 'أحمد'],
  [{ search: '0555 12' }, 'Karim'],
  [{ search: '\u20660555 12 34 56\u2069' }, 'Karim'],
  [{ search: '3456' }, 'Karim'],
  [{ search: '56' }, ''],
  [{ tag: "l'ami" }, 'Élodie Ben Saïd'],
  [{ withDebt: true }, 'Karim'],
  [{ wilaya: '16' }, 'Karim'],
  [{ wilaya: '9' }, 'أحمد'],
])('lists customers by %j', async (change, names) => {
  await add('Élodie Ben Saïd', [number('+33612000000')], { tags: ["l'ami"] });
  await add('Karim', [number('+213555123456')], { wilaya: '16' });
  await add('أحمد', [number('+213661000000')], { wilaya: '09' });
  // A deposit of 8000 for one phone does not pay the 5000 that he owes for another.
  await db.run(
    sql`UPDATE ${customers} SET tags = 'x', debt_total = 5000, balance_cache = -3000 WHERE name = 'Karim'`,
  );
  // Karim's tags are now `x`, which is not JSON, so the filter by tag also has to cope with a
  // broken value.
  const where = filteredBy({ tenantId: 'shop' }, { ...everyCustomer, ...change });
  const found = await listCustomers(db, where, 200);
  expect(found.map(({ name }) => name).join(', ')).toBe(names);
  // The totals have to agree with the list under the same condition. Debt is counted from
  // `debtTotal`, not from the balance, which for Karim is 5000 − 8000 = −3000 and would hide what
  // he owes.
  expect(await countCustomers(db, where)).toMatchObject({
    count: found.length,
    withDebt: found.filter(({ debtTotal }) => debtTotal > 0).length,
  });
});

it('lists customers with a number on which they answer', async () => {
  await add('Amel', [number('+213555000001', { isPrimary: true }), number('+213555000002')]);
  // The number remains the primary one of the customer but is marked as wrong, so the list has to
  // show the other.
  await db.run(sql`UPDATE ${customerPhones} SET flagged_wrong_number_at = 1 WHERE phone = '+213555000001'`);
  const where = filteredBy({ tenantId: 'shop' }, everyCustomer);
  expect(await listCustomers(db, where, 1)).toMatchObject([{ primaryPhone: '+213555000002' }]);
});

it('knows the customers of Blida as those of one wilaya, whether “9” or “09” was typed', async () => {
  // Two spellings of the same wilaya, a different one, and a customer without any.
  await db.batch(['09', '9', '16', ''].map((wilaya) => someRow(customers, { id: `of ${wilaya}`, wilaya })));
  // `09` and `9` become one option, and the empty value gives none.
  expect(await listCustomerWilayas(db, { tenantId: 'shop' })).toEqual(['16', '9']);
  const ofBlida = filteredBy({ tenantId: 'shop' }, { ...everyCustomer, wilaya: '9' });
  // The filter counts both spellings, so choosing the option finds all whom it stands for.
  expect(await countCustomers(db, ofBlida)).toMatchObject({ count: 2 });
});

it('shows who sees only their own repairs nothing that was said of others', async () => {
  // Two repairs of the same customer, one of Karim's and one of Lina's, each with a call and a
  // message. The member who looks is Karim.
  for (const id of ['own', 'other']) {
    const technicianId = id === 'own' ? 'karim' : 'lina';
    const said = { caseId: id, customerId: 'amel', channel: 'call', outcome: 'reached' } as const;
    const sent = {
      toAddress: '',
      body: id,
      transport: 'copy',
      status: 'sent',
      channel: 'sms',
      locale: 'fr',
    } as const;
    await db.batch([
      someRow(cases, { id, customerId: 'amel', technicianId }),
      someRow(caseContacts, { ...said, id: `${id} call`, occurredAt: 1 }),
      someRow(messages, { ...sent, id: `${id} sms`, caseId: id, customerId: 'amel' }),
    ]);
  }
  // The ids that a member sees, in the order of the timeline. Without `branchIds` no branch is
  // set.
  const seenBy = async (onlyOwn: boolean, branchIds?: readonly string[]) => {
    const viewer = someViewer({ seesRepairs: onlyOwn ? 'own' : 'all', branchIds });
    const { rows } = await readCustomerTimeline(db, viewer, { customerId: 'amel', limit: 500 });
    return rows.map(({ id }) => id);
  };
  expect(await seenBy(false)).toHaveLength(4);
  expect(await seenBy(true)).toEqual(['own sms', 'own call']);
  // Their repair is one of another branch than theirs.
  await db.run(sql`UPDATE ${cases} SET branch_id = 'east'`);
  // Both repairs are now in `east` while the member belongs to `centre`. Their own repair stays
  // visible either way; the other is hidden even from a member who is not held to their own.
  for (const onlyOwn of [true, false])
    expect(await seenBy(onlyOwn, ['centre'])).toEqual(['own sms', 'own call']);

  // One text about both repairs.
  const how = { channel: 'sms', transport: 'copy', status: 'sent', sentAt: 2 } as const;
  // Event, text and time are the same for both messages, which is what makes them one reminder.
  // The time of 2 puts it at the top of the list.
  const reminder = { ...how, event: 'uncollected_reminder', body: 'Rappel' } as const;
  const reminderAbout = (caseId: string) =>
    someRow(messages, { ...reminder, id: `reminder of ${caseId}`, caseId, customerId: 'amel' });
  await db.batch(['other', 'own'].map(reminderAbout));
  // Of the two, the smaller id is listed: `reminder of other` comes before `reminder of own`.
  expect((await seenBy(false))[0]).toBe('reminder of other');
  // The four entries from before and one reminder, not two.
  expect(await seenBy(false)).toHaveLength(5);
  // Whoever sees only their own repairs gets the copy about theirs, although its id is the greater
  // one, because the other copy is hidden from them.
  expect((await seenBy(true))[0]).toBe('reminder of own');
});
