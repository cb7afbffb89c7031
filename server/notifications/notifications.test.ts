/*
 * Runs the server with several devices and checks what each member is told of the events in a
 * shop. `twoMembers` signs in an owner at the counter and a technician at the bench. A test then
 * writes through a device, or straight into the server's rows with `inShop`, and reads the list as
 * a screen would. The order of writes and syncs is the point of the conflict tests: a device that
 * acts before it has heard of a change sends something that the server can no longer take as it
 * is. Time moves only where a test calls `pass`.
 */
import { expect, it } from 'vitest';
import { workingBranchProvider } from '#core/auth/session.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { users } from '#core/db/tables/users.ts';
import { update } from '#core/db/write.ts';
import type { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { dayOf } from '#core/time/day.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import { defaultZone } from '#core/time/zone.ts';
import {
  dismiss,
  loadMore,
  markAllRead,
  markRead,
  notificationListProvider,
  reloadNotifications,
} from '#features/notifications/data/notification-list.ts';
import { notificationsApiProvider } from '#features/notifications/data/notifications-api.ts';
import { preferencesProvider, setPreference } from '#features/notifications/data/preference-list.ts';
import { unreadNotificationsProvider } from '#features/notifications/data/unread-count.ts';
import { notificationPath } from '#features/notifications/notification-path.ts';
import { serverMoneyProvider } from '#features/payments/data/corrections/server-money.ts';
import { recordCasePayment } from '#features/payments/data/index.ts';
import { createQuote } from '#features/quotes/data/write/save-quote.ts';
import { someQuote, someRules } from '#features/quotes/testing/some-quote.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { voidSale } from '#features/sales/data/void-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { inShop } from '../in-shop.ts';
import { writeReminders } from '../messages/reminders.ts';
import { sampleShop, sampleStaff } from '../sample/sample-shops.ts';
import { roles } from '../store/server-tables.ts';
import { testShop } from '../testing/test-shop.ts';
import { sumUpLowStock } from './sum-up-low-stock.ts';
import { tellOfOverdue } from './tell-of-overdue.ts';

const karim = sampleStaff.technician.id;

/** The devices of the owner and the technician, and a function that assigns a new repair. */
async function twoMembers() {
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  const sync = () => counter.read(syncEngineProvider).requestSync();
  const writer = counter.read(syncWriterProvider);
  await sync();
  const yacine = await writer.create(customers, { name: 'Yacine' });
  // Rises with each call of `give`, so the first repair of a test is ATL-1. The expected titles
  // rely on that.
  let number = 0;
  // Passing `null` gives a repair without a technician, since the default applies only to a
  // missing argument.
  async function give(branchId: string, technicianId: string | null = karim, customerId = yacine) {
    const names = { reference: `ATL-${++number}`, trackingToken: String(number), currency: 'DZD' };
    const times = { receivedAt: 1, statusChangedAt: 1 };
    const id = await writer.create(cases, { customerId, branchId, ...names, ...times, technicianId });
    // When `give` returns, the server has heard of the repair, and of whatever else the counter
    // had still to send.
    await sync();
    return id;
  }
  return { ...shop, counter, bench, writer, sync, give, own: sampleShop.branches[0].id };
}

/** Watches the number of unread notifications as the bell does. */
async function showUnread(device: Container) {
  // The listener does nothing; the subscription is there so that the provider is being watched.
  device.subscribe(unreadNotificationsProvider, () => {});
  await expect.poll(() => device.read(unreadNotificationsProvider).status).toBe('data');
}

/** Watches the list as the screen does. */
async function list(device: Container, unreadOnly = false) {
  device.subscribe(notificationListProvider(unreadOnly), () => {});
  await device.load(notificationListProvider(unreadOnly));
  // That asks for a list of its own, which can be there first.
  const watched = () => device.read(notificationListProvider(unreadOnly));
  // The watched list can still be loading when `load` has returned, and `data!` below needs it to
  // be there.
  await expect.poll(() => watched().status).toBe('data');
  return watched().data!.notifications;
}

it('tells each member only of the reminders that they can send, and of one for a customer', async () => {
  const { bench, counter, give, own, pass, context } = await twoMembers();
  const [, elsewhere] = sampleShop.branches;
  const customerIds = await inShop(context, sampleShop.id, async (shop) => {
    const ids = [
      await shop.create(customers, { name: 'Amel' }),
      await shop.create(customers, { name: 'Lina' }),
    ];
    for (const [index, customerId] of ids.entries()) {
      const phone = `+21355500007${index}`;
      await shop.create(customerPhones, { customerId, phone, phoneDigits: '', nationalDigits: '' });
    }
    return ids;
  });
  // Three repairs for two customers: two of the first customer in the other branch, and one of the
  // second in the technician's own.
  const repairs = [
    await give(elsewhere.id, null, customerIds[0]),
    await give(elsewhere.id, null, customerIds[0]),
    await give(own, null, customerIds[1]),
  ];
  await inShop(context, sampleShop.id, async (shop) => {
    for (const id of repairs) await shop.update(cases, id, { status: 'ready_for_pickup', readyAt: shop.now });
  });
  // The repairs became ready just before, so these eight days are the time that they have been
  // waiting.
  pass(8 * DAY);
  // Two and not three: the two repairs of the first customer share a reminder.
  expect(await writeReminders(context, sampleShop.id, '')).toBe(2);
  const dueOf = async (device: Container) =>
    (await list(device)).find(({ category }) => category === 'uncollected_reminders_due')?.title;
  // The title ends with the number of reminders that the member can send. The owner has both, the
  // technician only the one of their own branch.
  expect([await dueOf(counter), await dueOf(bench)]).toEqual([
    expect.stringMatching(/: 2$/),
    expect.stringMatching(/: 1$/),
  ]);
});

it('tells a technician once of a repair that is theirs, as long as it is, and leads there', async () => {
  const { bench, counter, writer, sync, give, own, pass, context } = await twoMembers();
  const id = await give(own);
  // A repair without a technician, and one for the owner: the technician hears of neither.
  await give(own, null);
  await give(own, sampleStaff.owner.id);
  const told = await list(bench);
  expect(told).toMatchObject([
    { category: 'case_assigned', title: 'Réparation ATL-1 assignée', readAt: undefined },
  ]);
  expect(notificationPath(told[0]!.link)).toBe(`/cases/${id}`);
  expect(await list(counter)).toEqual([]);

  // Makes the mention later than the assignment. The newest comes first, so the mention is
  // expected at index 0.
  pass(1);
  const body = `@[Karim](user:${karim}) la dalle est là`;
  const noteId = await writer.create(caseNotes, { caseId: id, body, mentions: JSON.stringify([karim]) });
  await sync();
  reloadNotifications(bench);
  expect((await list(bench))[0]).toMatchObject({
    category: 'mention',
    body: 'ATL-1 : @Karim la dalle est là',
  });
  // Deleting the note takes its notification back; the assignment stays.
  await writer.delete(caseNotes, noteId);
  await sync();
  reloadNotifications(bench);
  expect(await list(bench)).toMatchObject([{ category: 'case_assigned' }]);

  // Without this right, the technician sees a repair only while it is assigned to them. Handing it
  // to the owner next must therefore empty their list.
  await context.database.run(
    sql`UPDATE ${users} SET permission_revocations = '["cases.view_all"]' WHERE id = ${karim}`,
  );
  await writer.update(cases, id, { technicianId: sampleStaff.owner.id });
  await sync();
  reloadNotifications(bench);
  expect(await list(bench)).toEqual([]);
  for (const device of [bench, counter]) await device.dispose();
});

it('tells whoever may settle it that a phone was sold twice, and leads to the later sale', async () => {
  const { counter, writer, sync, context, ...shop } = await twoMembers();
  const till = shop.newDevice();
  await shop.signIn(till, 'cashier');
  // The phone is created on the server, so both devices have to sync before either of them can
  // sell it.
  const usedDeviceId = await inShop(context, sampleShop.id, (rows) =>
    rows.create(usedDevices, { reference: 'OCC-1', purchasePrice: 1, currency: 'DZD', purchasedAt: 1 }),
  );
  await till.read(syncEngineProvider).sync();
  await sync();
  const phone = { usedDeviceId, name: 'Galaxy A54', unitPrice: 500 };
  // A function, because the two sales need different ids while they share the phone.
  const sale = () => someSale({ id: newId(), lines: [phone], tenders: [{ method: 'cash', amount: 500 }] });
  await writer.transaction(recordSale, sale());
  // The till has not heard of the first sale, so it sells the same phone again. The counter syncs
  // first, which makes this sale the later one.
  const late = await till.read(syncWriterProvider).transaction(recordSale, sale());
  await sync();
  await till.read(syncEngineProvider).sync();
  // Owner and cashier are both told, and both are led to the sale of the till, not to that of the
  // counter.
  for (const device of [counter, till]) {
    const [told] = (await list(device)).filter(({ category }) => category === 'sync_conflict');
    expect(told).toMatchObject({ title: `Vente ${late.number} à régler` });
    expect(notificationPath(told!.link)).toBe(`/sales/history/${late.id}`);
  }
  for (const device of [shop.bench, counter, till]) await device.dispose();
});

it('tells once of several changes that were not taken', async () => {
  const { bench, counter, writer, sync, give, own } = await twoMembers();
  const ids = [await give(own), await give(own)];
  const late = bench.read(syncEngineProvider);
  // The bench needs its own copy of the repairs before they are deleted, or it would have nothing
  // to change.
  await late.sync();
  for (const id of ids) {
    await writer.delete(cases, id);
    // The bench does not know of the deletion yet, so it accepts the change locally.
    await bench.read(syncWriterProvider).update(cases, id, { intakeNotes: 'Fragile' });
  }
  // The deletions have to arrive first; only then are the two changes of the bench too late.
  await sync();
  await late.sync();
  reloadNotifications(bench);
  const told = (await list(bench)).filter(({ category }) => category === 'sync_conflict');
  // An array pattern also fixes the length, so the two refused changes must have led to a single
  // notification.
  expect(told).toMatchObject([{ title: "Une modification n'a pas été prise" }]);
  for (const device of [bench, counter]) await device.dispose();
});

it('tells a technician once of a repair that became late while the server was off', async () => {
  const { bench, counter, writer, sync, give, own, pass, context } = await twoMembers();
  const id = await give(own);
  // Promised in an hour: not late at the first check, but late after the three days below.
  await writer.update(cases, id, { promisedAt: context.now() + HOUR });
  await sync();
  const late = async () => {
    await tellOfOverdue(context, sampleShop.id);
    reloadNotifications(bench);
    return (await list(bench)).filter(({ category }) => category === 'case_overdue').length;
  };
  expect(await late()).toBe(0);
  // The clock jumps in one step and no check runs in between, as if the server had been off.
  pass(3 * DAY);
  expect(await late()).toBe(1);
  // A second run finds the same late repair and must not tell of it again.
  expect(await late()).toBe(1);
  for (const device of [bench, counter]) await device.dispose();
});

it('tells who wants it of all money that comes in, and not of credit that is spent', async () => {
  const { context, counter, give, own, sync, ...shop } = await twoMembers();
  // Set before any money comes in, as this event is told to those who want it.
  await setPreference(counter, 'payment_received', 'in_app', true);
  const till = shop.newDevice();
  await shop.signIn(till, 'cashier');
  const caseId = await give(own);
  await till.read(syncEngineProvider).sync();
  // The till learns the customer from the repair, the only one it has synced.
  const customerId = (await till.read(appDatabaseProvider).first(sql`SELECT * FROM ${cases}`, cases))!
    .customerId;
  // Amounts are in hundredths: 777_000 appears as 7 770 DA in the title.
  const taken = { customerId, amount: 777_000, method: 'cash', reference: '', note: '' } as const;
  await till.read(serverMoneyProvider).takeFromCustomer(taken, newId());
  // Pays 1 000 DA from the credit that the payment above left. No new money comes in, so the list
  // must still hold one entry.
  const spent = { caseId, amount: 100_000, method: 'customer_credit', type: 'deposit' } as const;
  await till.read(syncWriterProvider).transaction(recordCasePayment, { ...spent, id: newId() });
  await till.read(syncEngineProvider).sync();
  const told = (await list(counter)).filter(({ category }) => category === 'payment_received');
  // Formatted amounts can contain special spaces, such as non-breaking ones; `\s` matches them too
  // and makes them plain.
  expect(told.map(({ title }) => title.replace(/\s/g, ' '))).toEqual(['Paiement reçu : 7 770 DA']);
  for (const device of [shop.bench, counter, till]) await device.dispose();
});

it('tells who works in one branch of the sales there alone', async () => {
  const { context, counter, bench, writer, sync } = await twoMembers();
  // Replaces what the technician role may do with this one right.
  const permissions = JSON.stringify(['reports.financial']);
  await context.database.run(update(roles, { permissions }, sql`name = 'technician'`));
  await setPreference(bench, 'payment_received', 'in_app', true);
  for (const [index, { id: branchId }] of sampleShop.branches.entries()) {
    const { id: userId } = sampleStaff.owner;
    // Moves the counter to each branch in turn, so that every sale belongs to a different one.
    counter.set(workingBranchProvider, { tenantId: sampleShop.id, userId, branchId });
    // The amounts tell the branches apart: 1 000 DA in the first, 2 000 DA in the second. The
    // bench must hear of the first alone.
    const amount = 100_000 * (index + 1);
    const paid = { lines: [{ unitPrice: amount }], tenders: [{ method: 'cash', amount }] } as const;
    await writer.transaction(recordSale, someSale({ id: newId(), ...paid }));
  }
  await sync();
  expect((await list(bench)).map(({ title }) => title.replace(/\s/g, ' '))).toEqual([
    'Paiement reçu : 1 000 DA',
  ]);
  for (const device of [bench, counter]) await device.dispose();
});

it('tells whoever took money for a repair that a colleague had deleted', async () => {
  const { context, give, own, ...shop } = await twoMembers();
  const till = shop.newDevice();
  await shop.signIn(till, 'cashier');
  const caseId = await give(own);
  await till.read(syncEngineProvider).sync();
  const deposit = { id: newId(), caseId, amount: 200_000, method: 'cash', type: 'deposit' } as const;
  await till.read(syncWriterProvider).transaction(recordCasePayment, deposit);
  // Deleted on the server while the till still shows the repair and holds a deposit that it has
  // not sent.
  await inShop(context, sampleShop.id, (rows) => rows.delete(cases, caseId));
  await till.read(syncEngineProvider).sync();
  // The money is not lost with the repair: the notice says that the customer has the 2 000 DA as
  // credit. The dots in the pattern stand for whatever space the amount is written with.
  expect(await list(till)).toMatchObject([
    {
      title: 'Réparation ATL-1 supprimée',
      body: expect.stringMatching(/^2.000 DA .* Yacine les a en avoir/),
    },
  ]);
  for (const device of [shop.bench, shop.counter, till]) await device.dispose();
});

it('tells whoever served a customer that a colleague had anonymised', async () => {
  const { context, counter, writer, sync, give, own, bench } = await twoMembers();
  const customerId = await writer.create(customers, { name: 'Amel' });
  await sync();
  // The counter does not sync after this, so it goes on serving the customer as if nothing had
  // happened.
  await inShop(context, sampleShop.id, (rows) => rows.update(customers, customerId, { anonymizedAt: 1 }));
  await writer.transaction(recordSale, someSale({ id: newId(), customerId, tenders: [] }));
  const quote = someQuote({ customerId }, { ...someRules(), today: dayOf(context.now()) });
  await writer.transaction(createQuote, quote, someRules());
  // `give` ends with a sync, which sends the sale, the quote and this repair together.
  const caseId = await give(own, null, customerId);
  const told = (await list(counter)).filter(({ category }) => category === 'sync_conflict');
  // All came at the same moment.
  const links = told.map(({ link }) => notificationPath(link)).sort();
  // Sorting by path makes the order certain: "/cases" comes before "/quotes", and that before
  // "/sales".
  expect(links).toEqual([`/cases/${caseId}`, `/quotes/${quote.id}`, expect.stringContaining('/sales/')]);
  for (const device of [bench, counter]) await device.dispose();
});

it('tells whoever voids a sale that a colleague had taken its payment back already', async () => {
  const { context, writer, sync, ...shop } = await twoMembers();
  const till = shop.newDevice();
  await shop.signIn(till, 'owner');
  const customerId = await writer.create(customers, { name: 'Amel' });
  const sale = someSale({ id: newId(), customerId, tenders: [{ method: 'cash', amount: 500 }] });
  const { number } = await writer.transaction(recordSale, sale);
  await sync();
  // The till needs the sale and its payment before it can void them.
  await till.read(syncEngineProvider).sync();
  await till
    .read(syncWriterProvider)
    .transaction(voidSale, { id: sale.id, reason: 'Erreur', zone: defaultZone });
  // The payments go on the server while the voiding still waits on the till, so the same money is
  // given back twice without either side knowing.
  await inShop(context, sampleShop.id, async (rows) => {
    for (const { id } of await rows.find(payments, sql`sale_id = ${sale.id}`))
      await rows.delete(payments, id);
  });
  await till.read(syncEngineProvider).sync();
  const told = (await list(till)).filter(({ category }) => category === 'sync_conflict');
  // The title carries the number that the counter gave the sale when it was recorded.
  expect(told).toMatchObject([{ title: `Argent rendu deux fois : ${number}` }]);
  for (const device of [shop.bench, shop.counter, till]) await device.dispose();
});

it('keeps what was read, dismissed and turned off', async () => {
  const { bench, counter, give, own } = await twoMembers();
  // One more than a page of 30, so that there is something left for `loadMore`.
  for (let count = 0; count < 31; count++) await give(own);
  expect(await bench.load(unreadNotificationsProvider)).toBe(31);
  expect(await list(bench)).toHaveLength(30);
  await loadMore(bench, false);
  const [first, second] = await list(bench);
  expect(await list(bench)).toHaveLength(31);

  // Opens the list of unread ones as well, so that the changes below have to show in both lists.
  await list(bench, true);
  await markRead(bench, first!);
  await dismiss(bench, second!);
  // Of the 31 loaded, only the dismissed one is gone; the one that was read stays.
  expect(await list(bench)).toHaveLength(30);
  // This list had loaded just its first page of 30. It loses the read one and the dismissed one,
  // which leaves 28.
  expect(await list(bench, true)).toHaveLength(28);
  // The count covers all pages, not just the loaded ones: 31 - 2 = 29.
  expect(await bench.load(unreadNotificationsProvider)).toBe(29);
  await markAllRead(bench);
  expect(await list(bench, true)).toEqual([]);
  expect(await bench.load(unreadNotificationsProvider)).toBe(0);

  await setPreference(bench, 'case_assigned', 'in_app', false);
  expect((await bench.load(preferencesProvider)).get('case_assigned')?.in_app?.enabled).toBe(false);
  // A required event cannot be turned off: the server refuses it, and the call rejects.
  await expect(setPreference(bench, 'security_alert', 'in_app', false)).rejects.toThrow();
  await give(own);
  bench.refresh(unreadNotificationsProvider);
  expect(await bench.load(unreadNotificationsProvider)).toBe(0);
  // Shows that the last repair did arrive, 31 + 1 = 32. The count of 0 is therefore due to the
  // choice and not to a missing repair.
  expect(await counter.read(appDatabaseProvider).all(sql`SELECT * FROM ${cases}`, cases)).toHaveLength(32);
  for (const device of [bench, counter]) await device.dispose();
});

it('adds news to an open list, unless somebody reads further pages', async () => {
  const { bench, counter, give, own } = await twoMembers();
  // Exactly one page, so the next repair is number 31.
  for (let count = 0; count < 30; count++) await give(own);
  await showUnread(bench);
  await list(bench);
  // Reads what the list holds at the moment, without asking for it to be loaded.
  const newest = () => bench.read(notificationListProvider(false)).data?.notifications[0]?.title;
  const hear = async () => {
    await give(own);
    // The list itself is not reloaded here. The news has to reach it by way of the unread count.
    bench.refresh(unreadNotificationsProvider);
    await bench.load(unreadNotificationsProvider);
  };
  await hear();
  await expect.poll(newest).toBe('Réparation ATL-31 assignée');
  // From here on somebody reads further pages, and news must no longer move the list under them.
  await loadMore(bench, false);
  await hear();
  // Waits for an answer of the server, so that the check below does not pass merely because it
  // comes too early.
  await bench.read(notificationsApiProvider).fetchPage(false);
  // ATL-32 exists by now, but the open list still begins with ATL-31.
  expect(newest()).toBe('Réparation ATL-31 assignée');
  for (const device of [bench, counter]) await device.dispose();
});

it('adds news to an open list also while somebody reads it', async () => {
  const { bench, counter, give, own } = await twoMembers();
  for (let count = 0; count < 3; count++) await give(own);
  await showUnread(bench);
  const [first] = await list(bench);
  // The bench is not told to refresh, so its open list still holds three.
  await give(own);
  await markRead(bench, first!);
  // 3 + 1 = 4: the new one turns up although all that the bench did was to mark another as read.
  await expect.poll(() => bench.read(notificationListProvider(false)).data?.notifications.length).toBe(4);
  for (const device of [bench, counter]) await device.dispose();
});

it('sums up each morning what runs low, for those who asked for it', async () => {
  const { context, pass, signIn, newDevice } = await testShop();
  const counter = newDevice();
  await signIn(counter, 'owner');
  await inShop(context, sampleShop.id, (shop) => shop.create(parts, { name: 'Écran A12' }));
  const toldOnceMore = async () => {
    await sumUpLowStock(context, sampleShop.id);
    reloadNotifications(counter);
    return list(counter);
  };
  // There is a part to order, but nobody has asked for the summary yet.
  expect(await toldOnceMore()).toEqual([]);
  await setPreference(counter, 'low_stock_digest', 'in_app', true);
  await toldOnceMore();
  // Two runs on the same morning still leave one summary.
  expect(await toldOnceMore()).toMatchObject([
    { title: 'Résumé du stock bas', body: 'Pièces à commander : 1' },
  ]);
  // First at six in the morning, then at ten.
  pass(20 * HOUR);
  expect(await toldOnceMore()).toHaveLength(1);
  pass(4 * HOUR);
  // The two steps add up to 24 hours, a full day after the first summary, so a second one is due.
  expect(await toldOnceMore()).toHaveLength(2);
  await counter.dispose();
});
