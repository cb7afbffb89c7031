/*
 * Plays out days in a simulated shop and checks which cash session each sum ends up in and what
 * cash the session expects. Two devices, the counter and a second one called bench, write to their
 * own databases and exchange changes by way of the server when they sync. The order of the syncs
 * is therefore the substance of most cases: it decides what a device knew when it took money,
 * opened a register or counted it. The later tests cover sums that arrive after a count, clocks
 * that differ, openings that are refused or made twice, and expenses that are corrected.
 */
import { expect, it } from 'vitest';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { newId } from '#core/data/new-id.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { defaultZone } from '#core/time/zone.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import {
  changeExpense,
  recordExpense,
  voidExpense,
} from '#features/cash-register/data/expenses/record-expense.ts';
import { readCashSessionTotals } from '#features/cash-register/data/sessions/cash-session-totals.ts';
import { readLateCash } from '#features/cash-register/data/sessions/late-cash.ts';
import { closeRegister, openRegister } from '#features/cash-register/data/sessions/run-register.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { isCounted } from '#features/payments/data/is-counted.ts';
import { moneyBackOf } from '#features/payments/data/money-back.ts';
import { readPaymentDetail } from '#features/payments/data/payment-detail.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { changeSettings } from '../../store/change-settings.ts';
import { openCounter } from '../../testing/open-counter.ts';
import { simulatedMoney } from '../../testing/simulated-money.ts';

const currency = 'DZD';

/** A shop with one cash register, or one for each device, and a repair that has to be paid. */
async function openShop(scope: 'branch' | 'device') {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const caseId = newId(1);
  const customerId = await counter.stock(async (shop) => {
    // The scope decides if the devices share one drawer or have one each, so it has to be in place
    // before a register is opened.
    await shop.create(tenantSettings, { section: 'cash', values: `{"cash.session_scope":"${scope}"}` });
    const customerId = await shop.create(customers, { name: 'Amine Toumi' });
    const times = { receivedAt: 1, statusChangedAt: 1 };
    await shop.create(cases, {
      id: caseId,
      reference: 'MNT-1',
      trackingToken: 't',
      customerId,
      currency,
      ...times,
    });
    return customerId;
  });
  // Gives the bench the repair and the setting. What the counter does afterwards stays unknown to
  // it until a test syncs it again, and several tests depend on that gap.
  await bench.device.sync('good');
  const { device } = counter;
  // Refunds and reversals go through the counter's connection and database, so they are the
  // counter's doing even if the bench took the money.
  const money = simulatedMoney({
    api: device.api('good'),
    database: device.database,
    sync: () => device.sync('good'),
  });
  // Writes to the device's own database without a sync. A test can thus hold a payment back until
  // after a count.
  const pay = (at: typeof bench, amount: number, method: PaymentMethod = 'cash') => {
    const payment = { id: newId(), caseId, amount, method, type: 'partial' } as const;
    return at.device.writer.transaction((tx) => recordCasePayment(tx, payment));
  };
  const spend = async (amount: number, method: PaymentMethod = 'cash') => {
    // The id is returned so that a test can void or correct this very expense later.
    const id = newId();
    const cost = { id, amount, category: 'other', method, currency, note: 'Café' } as const;
    await counter.act((tx) => recordExpense(tx, cost));
    return id;
  };
  return {
    counter,
    bench,
    spend,
    take: (amount: number, method?: PaymentMethod) => pay(counter, amount, method),
    takeAtBench: (amount: number, method?: PaymentMethod) => pay(bench, amount, method),
    giveBack: async (amount: number) => {
      const refund = { customerId, caseId, amount, method: 'cash', reason: 'Geste', reference: '' } as const;
      await money.refund(refund, newId());
    },
    reverse: (id: string) => money.reverse(id, 'Erreur', newId()),
    takeBack: (id: string) => counter.act((tx) => voidExpense(tx, { id, reason: 'Doublon' })),
  };
}

/**
 * What happens between the opening and the count. It gets the whole shop, so a case can use either
 * device.
 */
type Day = (shop: Awaited<ReturnType<typeof openShop>>) => Promise<unknown>;

/**
 * The expected cash in the counter's drawer, with a float of 5000: if the shop has one drawer, and if each device has
 * its own.
 */
it.each<[string, { one: number; each: number }, Day]>([
  ['nothing but the float', { one: 5000, each: 5000 }, async () => {}],
  [
    'cash, a card and a transfer',
    { one: 7000, each: 7000 },
    async ({ take }) => {
      // Only the 2000 in cash lie in the drawer: 5000 + 2000 = 7000. The 700 and 900 must not
      // change that.
      await take(2000);
      await take(700, 'card_tpe');
      await take(900, 'bank_transfer');
    },
  ],
  [
    'cash of which some is given back',
    { one: 6500, each: 6500 },
    async ({ take, giveBack }) => {
      // 5000 + 2000 - 500 = 6500.
      await take(2000);
      await giveBack(500);
    },
  ],
  [
    'a coffee, and one that was entered twice',
    { one: 4850, each: 4850 },
    async ({ spend, takeBack }) => {
      // The second 150 is voided at once, so one coffee is left: 5000 - 150 = 4850.
      await spend(150);
      await takeBack(await spend(150));
    },
  ],
  [
    'cash that somebody books here who took it in another branch',
    { one: 5000, each: 5000 },
    async ({ bench }) => {
      // The bench has to know the session before it can name it. It then moves to another branch
      // and books 900 straight into the counter's session. The expected cash stays at 5000, so
      // naming a session is not enough to get into its drawer.
      await bench.device.sync('good');
      bench.device.branchId = 'east';
      const { id: cashSessionId } = (await bench.all(cashSessions))[0]!;
      const payment = { number: 'PAY-1', amount: 900, method: 'cash', type: 'partial', currency } as const;
      await bench.act((tx) => tx.create(payments, { ...payment, receivedAt: tx.now, cashSessionId }));
    },
  ],
  [
    'cash that another device tells of after the count',
    { one: 6000, each: 5000 },
    async ({ bench, takeAtBench }) => {
      // The bench knows of the opening here, but its 1000 reach the server after the counter has
      // closed. In a shared drawer they still belong to that session; with a drawer each they are
      // none of the counter's business.
      await bench.device.sync('good');
      await takeAtBench(1000);
    },
  ],
  [
    'cash of a device that has not heard of the opening',
    { one: 6000, each: 5000 },
    ({ takeAtBench }) => takeAtBench(1000),
  ],
])('adds up the drawer: %s', async (_, { one, each }, day) => {
  for (const [scope, expectedCash] of [
    ['branch', one],
    ['device', each],
  ] as const) {
    // Each scope gets a fresh shop, so that nothing is carried over from the first round.
    const shop = await openShop(scope);
    const { counter, bench } = shop;
    const sessionId = await counter.act((tx) => openRegister(tx, { openingFloat: 5000, currency }));
    await day(shop);
    // Counts 200 less than the final figure, not less than what the counter knows at this moment.
    // With 1000 still untold in a shared drawer, 5800 are counted against a known 5000; once the
    // payment arrives, 5800 - 6000 gives the -200.
    const closing = { sessionId, countedCash: expectedCash - 200, note: 'Rendu de monnaie' };
    await counter.act((tx) => closeRegister(tx, closing));
    // The bench goes first so that the counter can fetch what it brought. Its second sync picks up
    // what has changed on the server since.
    for (const { device } of [bench, counter]) await device.sync('good');
    await bench.device.sync('good');
    for (const place of [counter, bench]) {
      expect(await place.read(cashSessions, sessionId)).toMatchObject({ expectedCash, difference: -200 });
    }
  }
});

// No cash is taken, so the totals name the card alone; the float is not part of them. A shared
// register has 700 + 900 = 1600, the counter's own has 700.
it.each([
  ['branch', '{"card_tpe":1600}'],
  ['device', '{"card_tpe":700}'],
] as const)('counts the card payments of a %s with its register', async (scope, totalsByMethod) => {
  const { counter, bench, take, takeAtBench } = await openShop(scope);
  const sessionId = await counter.act((tx) => openRegister(tx, { openingFloat: 5000, currency }));
  await take(700, 'card_tpe');
  await takeAtBench(900, 'card_tpe');
  // Brings the 900 to the server before the count. The bench had not heard of the opening, so the
  // payment can only be matched by its time and place.
  await bench.device.sync('good');
  await counter.act((tx) => closeRegister(tx, { sessionId, countedCash: 5000 }));
  expect(await counter.read(cashSessions, sessionId)).toMatchObject({ totalsByMethod });
});

it('keeps a card payment that somebody would delete after the report with it was made', async () => {
  const { counter, bench, take } = await openShop('branch');
  const sessionId = await counter.act((tx) => openRegister(tx, { openingFloat: 5000, currency }));
  await take(700, 'card_tpe');
  // The counter sends the payment first, then the bench fetches it. Otherwise the bench would have
  // nothing to delete.
  for (const { device } of [counter, bench]) await device.sync('good');
  await counter.act((tx) => closeRegister(tx, { sessionId, countedCash: 5000 }));
  const { id } = (await counter.all(payments))[0]!;
  const { database } = counter.device;
  // A card payment has no drawer, yet it has to show as closed, because the report of the session
  // includes it.
  expect(await readPaymentDetail(database, { tenantId: 'shop' }, id)).toMatchObject({
    isSessionClosed: true,
  });
  // The bench has not synced since the count, so its own data still shows an open session. The
  // refusal has to come from the server.
  await bench.act((tx) => deletePayment(tx, { id, reason: 'Erreur' }));
  expect(await bench.refusal()).toBe('cash_session_closed');
  expect(await counter.read(cashSessions, sessionId)).toMatchObject({ totalsByMethod: '{"card_tpe":700}' });
});

it('counts cash in the next session that a device took after the count, without having heard of it', async () => {
  const { counter, bench, takeAtBench } = await openShop('branch');
  const open = () => counter.act((tx) => openRegister(tx, { openingFloat: 5000, currency }));
  const morning = await open();
  await bench.device.sync('good');
  await counter.act((tx) => closeRegister(tx, { sessionId: morning, countedCash: 5000 }));
  // For the bench the morning session is still open, although it has been counted by now.
  await takeAtBench(1000);
  await bench.device.sync('good');
  const place = { tenantId: 'shop', branchId: null, deviceId: 'device-karim' };
  // The 1000 are waiting for the next opening: they are in the branch's drawer, but no count
  // includes them.
  expect(await readLateCash(bench.device.database, place)).toBe(1000);
  const [late] = await bench.all(payments);
  expect(await isCounted(bench.device.database, late!)).toBe(false);
  await counter.device.sync('good');
  const { database, writer } = counter.device;
  // Opens without a sync, so the figures below are the device's own: 5000 + 1000 late = 6000. The
  // sync before it was needed to make the late payment known.
  const evening = await writer.transaction((tx) => openRegister(tx, { openingFloat: 5000, currency }));
  const totals = async () => readCashSessionTotals(database, await counter.read(cashSessions, evening));
  expect(await totals()).toMatchObject({ expectedCash: 6000, lateCash: 1000 });
  await counter.device.sync('good');
  // The bench has not heard of the evening session either, but this time one is open. The 2000 are
  // ordinary takings, so the expected cash grows to 8000 and the late cash stays at 1000.
  await takeAtBench(2000);
  for (const { device } of [bench, counter]) await device.sync('good');
  // The morning's count must not move, even though the bench took the 1000 believing that session
  // to be open.
  expect(await counter.read(cashSessions, morning)).toMatchObject({ expectedCash: 5000, difference: 0 });
  const sessions = (await counter.all(payments)).map(({ cashSessionId }) => cashSessionId);
  expect(sessions).toEqual([evening, evening]);
  expect(await totals()).toMatchObject({ expectedCash: 8000, lateCash: 1000 });
});

it('expects what lies in the drawer after a deposit was handed back without a connection', async () => {
  const { counter, take } = await openShop('branch');
  const { writer } = counter.device;
  const sessionId = await counter.act((tx) => openRegister(tx, { openingFloat: 5000, currency }));
  await take(2000);
  await counter.device.sync('good');
  const { id: caseId } = (await counter.all(cases))[0]!;
  // The repayment that the member is shown and confirms: the whole deposit, in cash.
  const seen = moneyBackOf([{ method: 'cash', amount: 2000 }]);
  // Cancelling and closing both happen before the next sync, so the device has to work out the
  // refund and the drawer by itself.
  await writer.transaction(cancelCase, { caseId, reason: 'other', paymentHandling: 'refund', seen });
  // A difference would have to be explained.
  await writer.transaction(closeRegister, { sessionId, countedCash: 5000 });
  // 5000 + 2000 - 2000 = 5000. The same figures are checked before and after the sync, so the
  // server has to arrive at what the device showed at the count.
  const told = { cashInTotal: 2000, cashOutTotal: 2000, expectedCash: 5000, difference: 0 };
  expect(await counter.read(cashSessions, sessionId)).toMatchObject(told);
  await counter.device.sync('good');
  expect(await counter.read(cashSessions, sessionId)).toMatchObject(told);
});

it('expects no cash at the next opening that came in after the count and was given back', async () => {
  const { counter, bench, takeAtBench, reverse } = await openShop('branch');
  const open = () => counter.act((tx) => openRegister(tx, { openingFloat: 5000, currency }));
  const morning = await open();
  await bench.device.sync('good');
  await counter.act((tx) => closeRegister(tx, { sessionId: morning, countedCash: 5000 }));
  await takeAtBench(1000);
  for (const { device } of [bench, counter]) await device.sync('good');
  // The counter can reverse the payment because it has just fetched it from the server.
  await reverse((await counter.all(payments))[0]!.id);
  const evening = await open();
  for (const place of [counter, bench]) {
    await place.device.sync('good');
    const totals = await readCashSessionTotals(
      place.device.database,
      await place.read(cashSessions, evening),
    );
    // The payment and its reversal have to cancel out. 6000 would mean that the reversal was
    // missed, 4000 that it was counted alone.
    expect(totals.expectedCash).toBe(5000);
  }
});

it('leaves late cash to the device that took it, once each has a register of its own', async () => {
  const { counter, bench, takeAtBench } = await openShop('branch');
  const open = () => counter.act((tx) => openRegister(tx, { openingFloat: 5000, currency }));
  const shared = await open();
  await bench.device.sync('good');
  await counter.act((tx) => closeRegister(tx, { sessionId: shared, countedCash: 5000 }));
  await takeAtBench(1000);
  // The register is split while the bench still holds its payment back, so the 1000 arrive when
  // the new setting already applies.
  await counter.stock((shop) => changeSettings(shop, 'cash', { 'cash.session_scope': 'device' }));
  for (const { device } of [bench, counter]) await device.sync('good');
  await open();
  // The counter's new session does not take the payment over, as it would with a shared drawer. It
  // keeps the session it was taken in.
  for (const place of [counter, bench])
    expect(await place.all(payments)).toMatchObject([{ cashSessionId: shared }]);
});

// The number picks the expected session below: 0 for none, 1 for the one that was opened after
// all.
it.each([
  ['given up', 'discard', 0],
  ['tried again', 'retry', 1],
] as const)(
  'keeps the cash that was taken since an opening that is refused, then %s',
  async (_, how, count) => {
    const { counter, bench, takeAtBench } = await openShop('branch');
    const { device } = bench;
    const { member } = device;
    const opening = { openingFloat: 5000, currency };
    // Opening and payment are both made before a sync, so the payment refers to a session that the
    // server has yet to accept.
    const sessionId = await device.writer.transaction((tx) => openRegister(tx, opening));
    await takeAtBench(1000);
    // Leaves the member just the right to take payments, so the server accepts the payment and
    // refuses the opening.
    device.member = { ...member, isOwner: false, permissions: new Set(['payments.create']) };
    await device.sync('good');
    const refused = await device.refused();
    expect(refused.map(({ entity }) => entity)).toEqual(['cash_sessions']);
    // The rights have to be back before the opening is settled, or a second attempt would be
    // refused like the first.
    device.member = member;
    await device.settle(refused[0]!, how);
    for (const place of [counter, bench]) {
      await place.device.sync('good');
      const cashSessionId = [null, sessionId][count];
      expect(await place.all(payments)).toMatchObject([{ amount: 1000, cashSessionId }]);
    }
  },
);

it('counts cash with the drawer that it lay in, by whichever clock it is dated', async () => {
  const { counter, bench, takeAtBench } = await openShop('branch');
  const open = () => counter.act((tx) => openRegister(tx, { openingFloat: 5000, currency }));
  // The sync at the start tells the bench which session is open before its clock is changed. The
  // ones at the end deliver the payment before the count.
  const takeAndTell = async (amount: number, ahead: number) => {
    await bench.device.sync('good');
    bench.device.ahead = ahead;
    await takeAtBench(amount);
    for (const { device } of [bench, counter]) await device.sync('good');
  };
  const morning = await open();
  await takeAndTell(1000, 8000);
  await counter.act((tx) => closeRegister(tx, { sessionId: morning, countedCash: 6000 }));
  // Puts both payments outside their sessions by the bench's clock. If the morning is counted at
  // about T, its payment is dated T + 8000; the evening opens at T + 9000 and its payment is dated
  // T + 1000. Dates alone would give wrong drawers, while the counts of 6000 and 7000 leave no
  // difference.
  counter.pass(9000);
  const evening = await open();
  await takeAndTell(2000, -8000);
  await counter.act((tx) => closeRegister(tx, { sessionId: evening, countedCash: 7000 }));
  for (const sessionId of [morning, evening]) {
    expect(await counter.read(cashSessions, sessionId)).toMatchObject({ difference: 0 });
  }
});

it('counts all money once where two devices have opened the same register', async () => {
  const { counter, bench, take, takeAtBench } = await openShop('branch');
  const places = [counter, bench];
  const opening = { openingFloat: 5000, currency };
  const sessions = [];
  for (const { device } of places) {
    // Neither device knows of the other's opening, so two sessions for the same register are open
    // at once.
    sessions.push(await device.writer.transaction((tx) => openRegister(tx, opening)));
  }
  await take(2000);
  await takeAtBench(1000);
  await take(700, 'card_tpe');
  // The counter syncs twice: first to send its own entries, then to fetch those of the bench.
  for (const { device } of [...places, counter]) await device.sync('good');
  for (const sessionId of sessions) {
    const closing = { sessionId, countedCash: 0, note: 'Vidée' };
    await counter.act((tx) => closeRegister(tx, closing));
  }
  const closed = await counter.all(cashSessions);
  // Cash follows the session that each device had opened: 5000 + 2000 and 5000 + 1000. The card
  // payment fits the time of both sessions, so it has to turn up in one of them and be absent from
  // the other.
  expect(closed.map(({ expectedCash, totalsByMethod }) => [expectedCash, totalsByMethod])).toEqual([
    [7000, '{"cash":2000}'],
    [6000, '{"card_tpe":700,"cash":1000}'],
  ]);
});

it.each(['branch', 'device'] as const)(
  'takes an expense that was cash after all from the drawer of its %s, wherever somebody puts it right',
  async (scope) => {
    const { counter, bench, spend } = await openShop(scope);
    // With a branch for each device, the two drawers differ in both scopes. The bench opens one
    // too, so that a wrong choice would have somewhere to go.
    counter.device.branchId = newId(2);
    bench.device.branchId = newId(3);
    const open = (tx: SyncTransaction) => openRegister(tx, { openingFloat: 5000, currency });
    const drawer = await counter.act(open);
    await bench.act(open);
    const id = await spend(300, 'card_tpe');
    await bench.device.sync('good');
    // The bench makes the correction, but the cash came from the counter's drawer. The session is
    // checked before the sync for the bench's own choice, and after it for the server's.
    await bench.device.writer.transaction((tx) => changeExpense(tx, id, { method: 'cash' }, defaultZone));
    expect((await bench.read(expenses, id)).cashSessionId).toBe(drawer);
    await bench.device.sync('good');
    expect((await bench.read(expenses, id)).cashSessionId).toBe(drawer);
  },
);

it('leaves a count as it is when a device that has not heard of it says that something was paid in cash', async () => {
  const { counter, bench, spend } = await openShop('branch');
  const open = () => counter.act((tx) => openRegister(tx, { openingFloat: 5000, currency }));
  const morning = await open();
  const id = await spend(300, 'card_tpe');
  await bench.device.sync('good');
  await counter.act((tx) => closeRegister(tx, { sessionId: morning, countedCash: 5000 }));
  const evening = await open();
  // The bench knows neither the count nor the evening session, so the only open session it can see
  // is the morning's.
  await bench.device.writer.transaction((tx) => changeExpense(tx, id, { method: 'cash' }, defaultZone));
  for (const { device } of [bench, counter]) await device.sync('good');
  // Booked into the morning, the 300 would lower its expected cash to 4700 and leave a difference
  // of 300. The server moves them to the session that is open when the correction is made.
  expect(await counter.read(cashSessions, morning)).toMatchObject({ expectedCash: 5000, difference: 0 });
  expect(await counter.read(expenses, id)).toMatchObject({ cashSessionId: evening });
});
