/*
 * Runs the purchase, return and seizure of used devices against a device's local database and a
 * server, and checks that both agree on stock, money and seller data. The first three tests act on
 * one or two members' devices and read back what the server refused or stored. Later ones move the
 * shop's clock by hand and run the hourly work to see when a seller is forgotten and when a look
 * at the ID number is logged. Each test builds its own counter or shop, so no rows carry over
 * between them.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { update } from '#core/db/write.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { DAY } from '#core/time/durations.ts';
import { readCashSessionTotals } from '#features/cash-register/data/sessions/cash-session-totals.ts';
import { openRegister } from '#features/cash-register/data/sessions/run-register.ts';
import { buyDevice } from '#features/used-devices/data/buying/buy-device.ts';
import { imeiFindingsProvider } from '#features/used-devices/data/buying/imei-findings.ts';
import { readIdNumber, revealIdNumber } from '#features/used-devices/data/seller/reveal-id-number.ts';
import { moveDevice } from '#features/used-devices/data/stock/move-device.ts';
import { somePurchase } from '#features/used-devices/testing/some-purchase.ts';
import { doHourlyWork } from '../hourly-work.ts';
import { inShop } from '../in-shop.ts';
import { sampleShop, sampleStaff } from '../sample/sample-shops.ts';
import { auditEvents, operations, roles } from '../store/server-tables.ts';
import { openCounter } from '../testing/open-counter.ts';
import { testShop } from '../testing/test-shop.ts';

const currency = 'DZD';

it('pays for a device out of the till, and puts back what its seller returns', async () => {
  const counter = await openCounter();
  // Opening the till first gives the purchase a cash session to join; its id must come back on the
  // device and on both expenses.
  const till = await counter.act((tx) => openRegister(tx, { openingFloat: 5_000_000, currency }));
  const id = await counter.act((tx) => buyDevice(tx, somePurchase({ id: newId() })));
  const bought = await counter.read(usedDevices, id);
  expect(bought).toMatchObject({ status: 'in_stock', serialImei: '356938035643809', cashSessionId: till });
  // A partial repayment: 1,500,000 of the 2,000,000 paid, so the two amounts can't be mistaken for
  // each other below.
  const refund = { amount: 1_500_000, method: 'cash' } as const;
  await counter.act((tx) => moveDevice(tx, { id, move: 'returnToSeller', reason: '', refund }));

  expect(await counter.refusal()).toBeUndefined();
  const paid = { category: 'used_device_purchase', reference: bought.reference, cashSessionId: till };
  // Ordering by spent_at puts the purchase before the repayment, which the positional match below
  // relies on.
  const stored = sql`SELECT * FROM ${expenses} ORDER BY spent_at`;
  const [here, there] = await Promise.all([
    counter.device.database.all(stored, expenses),
    counter.server.database.all(stored, expenses),
  ]);
  // The repayment is stored as an expense of the same category and reference with a negative
  // amount. Only the purchase is linked from the device by expenseId, so the second row's id is
  // not checked here.
  expect(there).toMatchObject([
    { ...paid, id: bought.expenseId, amount: 2_000_000 },
    { ...paid, amount: -1_500_000 },
  ]);
  // The ids must match too, or the device and the server would each have booked a repayment of
  // their own.
  expect(here.map((expense) => expense.id)).toEqual(there.map((expense) => expense.id));
  // A repayment by the seller counts as money received, not as a negative expense.
  const totals = await readCashSessionTotals(counter.device.database, await counter.read(cashSessions, till));
  // Netting the repayment would give cashExpenses of 500,000. Instead 2,000,000 stays as spent and
  // 1,500,000 appears under cashIn.
  expect(totals).toMatchObject({ cashIn: 1_500_000, cashOut: 2_000_000, cashExpenses: 2_000_000 });
});

it('takes the money of a purchase or a return back with it where the shop refuses', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  // The device takes a price of 0 and it is the server that refuses it. The two empty lists below
  // show that the refusal undoes the device row and its expense together.
  await counter.act((tx) => buyDevice(tx, somePurchase({ id: newId(), purchasePrice: 0 })));
  expect(await counter.refusal()).toBe('amount_invalid');
  expect(await counter.all(usedDevices)).toEqual([]);
  expect(await counter.all(expenses)).toEqual([]);

  const id = await counter.act((tx) => buyDevice(tx, somePurchase({ id: newId() })));
  // The second member needs the device row locally before moving it.
  await bench.device.sync('good');
  // More than the shop had paid for the device.
  const tooMuch = { amount: 2_000_001, method: 'cash' } as const;
  const askTooMuch = { id, move: 'returnToSeller', reason: '', refund: tooMuch } as const;
  // With the price of 2,000,000 known locally, 2,000,001 is rejected at once, before anything is
  // recorded.
  await expect(counter.act((tx) => moveDevice(tx, askTooMuch))).rejects.toThrow(RangeError);
  // The price is not here yet, as after a member who may not see it. Then the server compares.
  await counter.device.database.run(sql`UPDATE ${usedDevices} SET purchase_price = NULL`);
  // The same request now passes locally, because there is no price to compare with, and fails on
  // the server instead.
  await counter.act((tx) => moveDevice(tx, askTooMuch));
  expect(await counter.refusal()).toBe('amount_invalid');
  // Two members record the seller's repayment.
  const refund = { amount: 2_000_000, method: 'cash' } as const;
  const giveBack = { id, move: 'returnToSeller', reason: '', refund } as const;
  // Recorded on the second device while it still sees the device in stock, and not synced until
  // after the counter's return. That is what makes it the stale one.
  await bench.device.writer.transaction(moveDevice, giveBack);
  // Taken while this repayment is still waiting here, so restoring it later brings back an entry
  // that has since been settled.
  const backup = await bench.device.backUp();
  await counter.act((tx) => moveDevice(tx, giveBack));
  await bench.device.sync('good');
  expect(await bench.refusal()).toBe('stale_status');
  // The default sort compares as text, where the minus sign comes before digits, so the negative
  // amount is first whatever order the rows are read in.
  const amounts = async () => (await bench.all(expenses)).map(({ amount }) => amount).sort();
  // One purchase and one repayment: the refused second repayment must not remain next to the
  // accepted one, or the shop would seem to have got its 2,000,000 back twice.
  expect(await amounts()).toEqual([-2_000_000, 2_000_000]);
  // A backup still has what was settled since.
  await bench.device.settle((await bench.device.refused())[0]!, 'keepServer');
  await bench.device.replace(backup);
  await bench.device.sync('good');
  // If the restored entry were booked again, a second -2,000,000 would show up here.
  expect(await amounts()).toEqual([-2_000_000, 2_000_000]);
});

it('books what a seller paid back to two members, once the second says so', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const id = await counter.act((tx) => buyDevice(tx, somePurchase({ id: newId() })));
  await bench.device.sync('good');
  const giveBack = { id, move: 'returnToSeller', reason: '' } as const;
  // Each member takes part of the money, 1,500,000 and 500,000, which together make exactly the
  // price of 2,000,000. The second acts without having synced the first one's return.
  for (const [{ act }, amount] of [[counter, 1_500_000] as const, [bench, 500_000] as const]) {
    await act((tx) => moveDevice(tx, { ...giveBack, refund: { amount, method: 'cash' } }));
  }
  expect(await bench.refusal()).toBe('stale_status');
  const [refused] = await bench.device.refused();
  // A retry is the member's word that this was separate money. In contrast to keepServer in the
  // test above, it books the amount although the device has already been returned.
  expect(await bench.device.settle(refused!, 'retry')).toBe(true);
  const booked = await bench.all(expenses);
  expect(booked.map(({ amount }) => amount)).toEqual([2_000_000, -1_500_000, -500_000]);
});

it('shows who sold a device to who may ask, notes each look, and forgets them when the time is over', async () => {
  const shop = await testShop();
  const till = shop.newDevice();
  await shop.signIn(till, 'owner');
  const id = await till.read(syncWriterProvider).transaction(buyDevice, somePurchase({ id: newId() }));
  expect(await revealIdNumber(till, id)).toBe('109 876 543');
  const { database } = shop.context;
  // Reads the log on the server, so it proves the look was recorded there and not just on the
  // till.
  const looks = () => database.all(sql`SELECT * FROM ${auditEvents}`, auditEvents);
  expect(await looks()).toMatchObject([{ userId: sampleStaff.owner.id, subjectId: id }]);

  await shop.signIn(till, 'cashier');
  // The cashier is turned away by the same call that worked for the owner.
  await expect(revealIdNumber(till, id)).rejects.toThrow();

  // Forgetting happens in the hourly work, so it has to run after the clock moves and before the
  // row is read.
  const seller = async () => {
    await doHourlyWork(shop.context, shop.address);
    return (await database.first(sql`SELECT * FROM ${usedDevices} WHERE id = ${id}`, usedDevices))!;
  };
  // 3 × 365 is 1,095 days, while three calendar years have 1,096 when they include a leap day. The
  // name must still be there now, and two days more pass the limit in either case.
  shop.pass(3 * 365 * DAY);
  expect((await seller()).sellerName).toBe('Omar Belkacem');
  shop.pass(2 * DAY);
  // Only what identifies the seller is cleared; the device row and its model stay.
  expect(await seller()).toMatchObject({ sellerName: null, sellerIdNumber: null, model: 'Galaxy A54' });
  const sent = await database.all(sql`SELECT * FROM ${operations}`, operations);
  // The stored operations hold a copy of what the device sent, so clearing the table row alone
  // would leave the name behind.
  expect(JSON.stringify(sent)).not.toContain('Omar');
  const told = async () => {
    const told = await till.read(appDatabaseProvider).all(sql`SELECT * FROM ${outboxOps}`, outboxOps);
    return JSON.stringify(told).includes('Omar');
  };
  // The till's own outbox still has the name at this point. It goes only with the owner's sync
  // below.
  expect(await told()).toBe(true);
  await shop.signIn(till, 'owner');
  await till.read(syncEngineProvider).requestSync();
  expect(await told()).toBe(false);
});

it('forgets a seller on the last day of a month that is shorter than the one of the purchase, unless the device is seized', async () => {
  const shop = await testShop();
  const till = shop.newDevice();
  await shop.signIn(till, 'owner');
  const { transaction } = till.read(syncWriterProvider);
  await transaction(buyDevice, somePurchase({ id: newId() }));
  const seized = await transaction(buyDevice, somePurchase({ id: newId() }));
  // Both purchases have the same seller data, so the seizure is the only difference between the
  // row that stays and the one that is cleared.
  await transaction(moveDevice, { id: seized, move: 'seize', reason: 'Réquisition' });
  await till.read(syncEngineProvider).requestSync();
  const { database, now } = shop.context;
  // Months count from 0, so this is 29 February 2024 at 09:00 UTC.
  const leapDay = Date.UTC(2024, 1, 29, 9);
  await database.run(sql`UPDATE ${usedDevices} SET purchased_at = ${leapDay} WHERE seller_name IS NOT NULL`);
  const known = () => countRows(database, sql`${usedDevices} WHERE seller_name IS NOT NULL`);
  for (const [day, left] of [
    [27, 2],
    [28, 1],
  ] as const) {
    // Moves the clock by the distance to 10:00 UTC on that day of February 2027, a year without a
    // 29th. On the 27th both sellers are known; on the 28th, an hour past the time of purchase,
    // only that of the seized device is.
    shop.pass(Date.UTC(2027, 1, day, 10) - now());
    await doHourlyWork(shop.context, shop.address);
    expect(await known()).toBe(left);
  }
});

it('hears who looked at a seller without the server', async () => {
  const counter = await openCounter();
  const id = await counter.act((tx) => buyDevice(tx, somePurchase({ id: newId() })));
  // Here the number is read inside a local transaction, which also has to record the look. The
  // server's log then shows it under the member who looked.
  expect(await counter.act((tx) => readIdNumber(tx, id))).toEqual({ number: '109 876 543' });
  const looks = await counter.server.database.all(sql`SELECT * FROM ${auditEvents}`, auditEvents);
  expect(looks).toMatchObject([{ userId: 'amel', action: 'used_device.seller_id_viewed', subjectId: id }]);
});

it('warns of a device that another branch has bought, or has in repair', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const permissions = JSON.stringify(['used_devices.manage']);
  // Set before the technician signs in, and cut down to one permission, to show that it is enough
  // for the warning.
  await shop.context.database.run(update(roles, { permissions }, sql`name = 'technician'`));
  const serialImei = '356938035643809';
  await inShop(shop.context, sampleShop.id, async (writer) => {
    const bought = { reference: 'OCC-1', currency, purchasePrice: 1, purchasedAt: 7 };
    // Written straight into the shop for its second branch, so the counter can only learn of the
    // purchase from the server.
    await writer.create(usedDevices, { ...bought, serialImei, branchId: sampleShop.branches[1].id });
  });
  await shop.signIn(counter, 'technician');
  await counter.read(syncEngineProvider).requestSync();
  const findings = imeiFindingsProvider(serialImei);
  // The listener keeps the provider alive while its answer is on the way; the first read below is
  // still empty.
  counter.listen(findings, () => {});
  expect(counter.read(findings)).toEqual({});
  await expect.poll(() => counter.read(findings)).toMatchObject({ lastPurchase: { reference: 'OCC-1' } });
  await counter.dispose();
});
