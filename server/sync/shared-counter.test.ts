/*
 * Signs members with different rights in and out of the same device and checks what its database
 * keeps, what each member is shown and what is fetched again. Signing in changes the viewer at
 * once, while the stored rows change only with a sync, so the tests differ mainly in whether a
 * sync follows the sign-in. Where a test shuts the server down or cuts the line, what it reads
 * afterwards can come only from the device. Values that settle some time after a sync are polled
 * rather than read once.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { devices } from '#core/db/tables/devices.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { update } from '#core/db/write.ts';
import type { Container } from '#core/providers/index.ts';
import { viewerProvider, visibleTo } from '#core/shop/viewer.ts';
import { fetchedRightsProvider, isArrivingProvider, lacksExpensesProvider } from '#core/sync/arriving.ts';
import { rightsWatchProvider } from '#core/sync/rights-watch.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { writeState } from '#core/sync/sync-state.ts';
import { recordExpense } from '#features/cash-register/data/expenses/record-expense.ts';
import {
  cashSessionProvider,
  openCashSessionsProvider,
} from '#features/cash-register/data/sessions/cash-sessions.ts';
import { isRegisterClosedProvider } from '#features/cash-register/data/sessions/is-register-closed.ts';
import { closeRegister, openRegister } from '#features/cash-register/data/sessions/run-register.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { readStockSummary } from '#features/parts/data/stock/stock-summary.ts';
import { inShop } from '../in-shop.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { testShop } from '../testing/test-shop.ts';

it('keeps on the counter what any of its members may see, and shows each only theirs', async () => {
  const shop = await testShop();
  const [counter, bench] = [shop.newDevice(), shop.newDevice()];
  // Signs the member in and syncs under their rights. The rights watch is read only for its
  // effect, since its value is dropped, and it has to be there before the sync.
  const takeOver = async (device: Container, name: 'owner' | 'technician') => {
    await shop.signIn(device, name);
    device.read(rightsWatchProvider);
    await device.read(syncEngineProvider).requestSync();
  };
  // Without a condition this returns every stored case, because the default of 1 holds for each
  // row. Comparing it with what is seen below tells rows that are kept from rows that are shown.
  const kept = (device: Container, where = sql`1`) =>
    device
      .read(appDatabaseProvider)
      .all(sql`SELECT * FROM ${cases} c WHERE ${where} ORDER BY reference`, cases);
  const expensesOn = (device: Container) =>
    countRows(device.read(appDatabaseProvider), sql`${expenses} WHERE deleted_at IS NULL`);
  // Reads the viewer anew on each call, so the same helper follows whoever is signed in at that
  // moment.
  const seen = async (device: Container) =>
    (await kept(device, visibleTo(device.read(viewerProvider)!))).map(({ reference }) => reference);

  await takeOver(counter, 'owner');
  const writer = counter.read(syncWriterProvider);
  const customerId = await writer.create(customers, { name: 'Amel' });
  const times = { receivedAt: 1, statusChangedAt: 1, currency: 'DZD' };
  // One case for each branch, numbered from 1: index 0 becomes MNT-1 and index 1 MNT-2. A member
  // limited to one branch can then be told apart by the references they see.
  for (const [index, { id: branchId }] of sampleShop.branches.entries()) {
    const names = { reference: `MNT-${index + 1}`, trackingToken: String(index) };
    await writer.create(cases, { ...times, ...names, customerId, branchId });
  }
  const spent = { category: 'other', method: 'cash', amount: 15_000, currency: 'DZD', spentAt: 1 } as const;
  await writer.create(expenses, spent);
  // The counter goes first, so that its sync can send the owner's rows before the bench asks for
  // its copy. On the bench the technician is the first member ever, on the counter the second.
  for (const device of [counter, bench]) await takeOver(device, 'technician');
  await expect.poll(() => seen(counter)).toEqual(['MNT-1']);
  // Both cases are still stored, although the technician sees only one.
  expect(await kept(counter)).toHaveLength(2);
  // The next member to count the drawer needs to know its expenses.
  expect(await expensesOn(counter)).toBe(1);
  // A member's own device only keeps what they may see, because nobody else uses it offline.
  expect(await kept(bench)).toHaveLength(1);
  expect(await expensesOn(bench)).toBe(0);

  // No sync follows this sign-in, so the second case can be shown only because the counter never
  // dropped it.
  await shop.signIn(counter, 'owner');
  shop.shutDown();
  expect(await seen(counter)).toEqual(['MNT-1', 'MNT-2']);
  for (const device of [counter, bench]) await device.dispose();
});

it('lets whoever comes next open the register, also without the server', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  // These two sync, but the cashier below does not. The answer about the register must come from
  // rows fetched while others were signed in.
  for (const name of ['owner', 'technician'] as const) {
    await shop.signIn(counter, name);
    await counter.read(syncEngineProvider).requestSync();
  }
  await shop.signIn(counter, 'cashier');
  shop.shutDown();
  // The listener keeps the provider in use while it is polled.
  counter.listen(isRegisterClosedProvider, () => {});
  await expect.poll(() => counter.read(isRegisterClosedProvider)).toBe(true);
  // All that they may see is here.
  counter.listen(isArrivingProvider, () => {});
  await expect.poll(() => counter.read(isArrivingProvider)).toBe(false);
  await counter.dispose();
});

// The provider has three answers: true, false, and undefined for not known yet. Taking undefined
// for closed would offer to open a register that may be open already.
it('does not take the register for closed while a new device gets its first copy', async () => {
  const shop = await testShop();
  const desk = shop.newDevice();
  await shop.signIn(desk, 'cashier');
  await desk.read(syncEngineProvider).requestSync();
  // As it is before the last rows arrive.
  await writeState(desk.read(appDatabaseProvider), 'snapshot_status', undefined);
  desk.listen(isRegisterClosedProvider, () => {});
  // Both are loaded before the check, so that undefined cannot merely mean that they were still
  // loading.
  await desk.load(openCashSessionsProvider);
  await desk.load(fetchedRightsProvider);
  expect(desk.read(isRegisterClosedProvider)).toBeUndefined();
  // This sync completes the copy, and only then may the register count as closed.
  await desk.read(syncEngineProvider).requestSync();
  await expect.poll(() => desk.read(isRegisterClosedProvider)).toBe(true);
  await desk.dispose();
});

it('keeps what was taken out of an open drawer for whoever counts it next, on every device where somebody does', async () => {
  const shop = await testShop();
  const [counter, desk] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(counter, 'owner');
  const takeOver = async (name: 'cashier' | 'technician') => {
    await shop.signIn(desk, name);
    await desk.read(syncEngineProvider).requestSync();
  };
  await takeOver('cashier');
  const writer = desk.read(syncWriterProvider);
  const sessionId = await writer.transaction(openRegister, { openingFloat: 10_000, currency: 'DZD' });
  const spent = { category: 'transport', method: 'cash', amount: 3000, currency: 'DZD', note: '' } as const;
  await writer.transaction(recordExpense, { ...spent, id: newId() });
  // The technician's sync is the moment at which the expense could be dropped from the desk.
  await takeOver('technician');
  await shop.signIn(desk, 'cashier');
  // Shut down before anything is synced for the cashier, so the expense must have survived on the
  // desk.
  shop.shutDown();
  // The float of 10 000 less the expense of 3000. A total of 10 000 would mean that the expense is
  // gone.
  expect((await desk.load(cashSessionProvider(sessionId)))?.totals.expectedCash).toBe(7000);
  for (const device of [counter, desk]) await device.dispose();
});

it('reports no shortage of a closed drawer while its expenses are not here again', async () => {
  const shop = await testShop();
  const [counter, desk] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(counter, 'owner');
  const sync = () => desk.read(syncEngineProvider).requestSync();
  // The flag is cleared between sign-in and sync, so that the sync is answered as for a device
  // that is not shared. The condition of 1 clears it for all devices.
  const takeOver = async (name: 'cashier' | 'technician') => {
    await shop.signIn(desk, name);
    // As the server knows devices on which nobody has taken over since it counts them as shared.
    await shop.context.database.run(update(devices, { isSharedCounter: false }, sql`1`));
    await sync();
  };
  await takeOver('cashier');
  const writer = desk.read(syncWriterProvider);
  const sessionId = await writer.transaction(openRegister, { openingFloat: 10_000, currency: 'DZD' });
  const spent = { category: 'transport', method: 'cash', amount: 3000, currency: 'DZD', note: '' } as const;
  await writer.transaction(recordExpense, { ...spent, id: newId() });
  await takeOver('technician');
  // Returns the warning together with the sum it is about. The rights are loaded first, because
  // the warning is read at once and not awaited.
  const report = async () => {
    const lacksExpenses = await desk.load(fetchedRightsProvider).then(() => desk.read(lacksExpensesProvider));
    return [lacksExpenses, (await desk.load(cashSessionProvider(sessionId)))?.totals.expectedCash];
  };
  desk.listen(lacksExpensesProvider, () => {});
  // No sync here. While the drawer is open its expenses stay on the device even though it is not
  // marked as shared.
  await shop.signIn(desk, 'cashier');
  expect(await report()).toEqual([false, 7000]);

  // The count of 7000 matches what is expected, so this drawer closes without a difference.
  await writer.transaction(closeRegister, { sessionId, countedCash: 7000 });
  await sync();
  await takeOver('technician');
  await shop.signIn(desk, 'cashier');
  // With the drawer closed, the technician's sync has taken the expense away. The sum is back at
  // 10 000, against which the counted 7000 would look 3000 short, so the warning must be true.
  expect(await report()).toEqual([true, 10_000]);
  // The first sync under the cashier's rights brings the expense back, which clears the warning
  // and restores 7000.
  await sync();
  await expect.poll(report).toEqual([false, 7000]);
  for (const device of [counter, desk]) await device.dispose();
});

it('fetches only what the next member sees differently: prices that were hidden, and no row again', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  // Written straight into the server's database, so the counter can get the part only by syncing.
  const partId = await inShop(shop.context, sampleShop.id, (writer) =>
    writer.create(parts, { name: 'Écran', sellPrice: 3500, buyPrice: 2200 }),
  );
  // Returns the stored buying price and one entry for each request that asked for parts, cases or
  // sales again. An entry is true if the request asked for the buying price among its columns.
  const takeOver = async (name: 'owner' | 'cashier' | 'technician') => {
    await shop.signIn(counter, name);
    // Counted after the sign-in, so that only requests from the sync onwards are looked at.
    const before = shop.requests.length;
    await counter.read(syncEngineProvider).requestSync();
    const part = sql`SELECT * FROM ${parts} WHERE id = ${partId}`;
    const stored = await counter.read(appDatabaseProvider).first(part, parts);
    const again = shop.requests
      .slice(before)
      .filter((request) => /[?&]tables=.*(parts|cases|sales)/.test(request));
    return [stored?.buyPrice, again.map((request) => /columns=.*buy_price/.test(request))];
  };
  expect(await takeOver('owner')).toEqual([2200, []]);
  // The price is cleared without fetching the part again. It is null and not undefined, which also
  // shows that the row itself is still there.
  expect(await takeOver('technician')).toEqual([null, []]);
  expect(await takeOver('cashier')).toEqual([null, []]);
  // Exactly one request, and it names the column that was hidden.
  expect(await takeOver('owner')).toEqual([2200, [true]]);
  await counter.dispose();
});

it('does not guess what the stock is worth while costs are still hidden from whoever was there before', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const partId = await inShop(shop.context, sampleShop.id, async (writer) => {
    const id = await writer.create(parts, { name: 'Écran', buyPrice: 400 });
    await writer.create(stockMovements, {
      partId: id,
      type: 'initial',
      qty: 5,
      unitCost: 400,
      occurredAt: 1,
    });
    return id;
  });
  const sync = () => counter.read(syncEngineProvider).requestSync();
  // The technician's sync hides the costs that the owner's sync had stored.
  for (const name of ['owner', 'technician'] as const) {
    await shop.signIn(counter, name);
    await sync();
  }
  // Signed in first and cut off afterwards, so the owner is back but the hidden costs are not.
  await shop.signIn(counter, 'owner');
  shop.cutLine();
  await counter
    .read(syncWriterProvider)
    .transaction(receiveStock, { lines: [{ partId, qty: 5, unitCost: 900 }] });
  const worth = async () => {
    const viewer = counter.read(viewerProvider)!;
    return (await readStockSummary(counter.read(appDatabaseProvider), viewer, 'weightedAverage'))?.costValue;
  };
  // The new delivery alone is worth 4500, but the cost of the first five pieces is unknown here,
  // so there must be no value at all.
  expect(await worth()).toBeNull();

  shop.cutLine(false);
  await sync();
  // Five pieces at 400 and five at 900 make 2000 + 4500 = 6500.
  await expect.poll(worth).toBe(6500);
  await counter.dispose();
});
