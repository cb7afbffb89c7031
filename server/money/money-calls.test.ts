/*
 * Runs payments, refunds, write-offs and reversals from a device against a test server, and
 * compares the books afterwards. Most tests begin with openBooks, build a ServerMoney with moneyOf
 * on the device's database and a chosen api, make their calls, and read the result with figuresOf.
 * Work done through counter.act goes through the device's own writer, while counter.stock writes
 * with a shop writer and the device may have to sync to see it. The expected figures build on one
 * another within a test, so its steps cannot be reordered.
 */
import { expect, it, vi } from 'vitest';
import type { ApiClient } from '#core/api/api-client.ts';
import { ServerNeeded } from '#core/api/server-needed.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { branches } from '#core/db/tables/branches.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { DAY } from '#core/time/durations.ts';
import { customPeriod } from '#core/time/period.ts';
import { defaultZone } from '#core/time/zone.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { readCashSessionTotals } from '#features/cash-register/data/sessions/cash-session-totals.ts';
import { openRegister } from '#features/cash-register/data/sessions/run-register.ts';
import { readCustomerMoney } from '#features/payments/data/case-balance.ts';
import { BookedAfterAll } from '#features/payments/data/corrections/lost-answer.ts';
import type { ServerMoney } from '#features/payments/data/corrections/server-money.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { deletedPaymentsBy, listDeletedPayments } from '#features/payments/data/deleted-payments.ts';
import { MoneyNotHeld } from '#features/payments/data/held-payment.ts';
import { listCasePayments } from '#features/payments/data/list-payments.ts';
import { listSettledSales } from '#features/payments/data/list-settled-sales.ts';
import { type MoneyBack, moneyBackOf, readHeldForRepair } from '#features/payments/data/money-back.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { readSaleTenders } from '#features/payments/data/sale-tenders.ts';
import { readRevenueReport } from '#features/reports/data/revenue/read-revenue.ts';
import { someReportViewer } from '#features/reports/testing/some-report-viewer.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { voidSale } from '#features/sales/data/void-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { buyDevice } from '#features/used-devices/data/buying/buy-device.ts';
import { moveDevice } from '#features/used-devices/data/stock/move-device.ts';
import { somePurchase } from '#features/used-devices/testing/some-purchase.ts';
import { mergeCustomers } from '../customers/merge.ts';
import { settle } from '../rules/settle.ts';
import { losingOneAnswer } from '../testing/losing-one-answer.ts';
import { type Counter, openCounter } from '../testing/open-counter.ts';
import { simulatedMoney } from '../testing/simulated-money.ts';

/**
 * Spans the whole year, so the sales report in the tests does not depend on the day the counter's
 * clock shows.
 */
const thisYear = customPeriod('2026-01-01', '2026-12-31');

type Api = Pick<ApiClient, 'call'>;

/**
 * figuresOf sorts repairs by id, and the expected sums name the debt of the first repair before
 * that of the second, so these two ids must sort in this order.
 */
const first = newId(1);
const second = newId(2);
const paid = newId(3);
const booked = newId(4);
const branchId = newId(5);

/** Two delivered repairs of 6000 each, of which 2000 of the first are paid, and a credit of 500. */
async function openBooks() {
  const counter = await openCounter();
  const customerId = await counter.stock(async (shop) => {
    const customerId = await shop.create(customers, { name: 'Amine Toumi' });
    // The index becomes the time of receipt, which makes the first repair the older one. Payments
    // that go to the oldest debts first depend on that.
    for (const [index, id] of [first, second].entries()) {
      const times = { receivedAt: index, statusChangedAt: index };
      const intake = {
        id,
        reference: id,
        trackingToken: id,
        customerId,
        currency: 'DZD',
        branchId,
        ...times,
      };
      await shop.create(cases, { ...intake, status: 'delivered' });
      const device = { caseId: id, caseCycleId: id, itemIndex: 1, labelCode: id, reportedProblem: 'Écran' };
      // The accepted price is what makes a repair cost 6000; no total is written to the case here.
      await shop.create(caseItems, { ...device, decision: 'accepted', agreedPrice: 6000 });
    }
    // A deposit without a caseId belongs to the customer and not to a repair, so its 500 counts as
    // credit.
    const credit = { customerId, currency: 'DZD', method: 'cash', type: 'deposit', receivedAt: 1 } as const;
    await shop.create(payments, { ...credit, number: 'PAY-0', amount: 500 });
    // Rows created directly carry no totals yet. The rules of the server work them out here,
    // before the device records a payment on top.
    await settle(shop, counter.server.shopRules.rules);
    return customerId;
  });
  // Leaves 4000 of 6000 owed on the first repair. With 6000 on the second and 500 of credit, the
  // customer starts at a balance of 4000 + 6000 - 500 = 9500.
  const payment = { id: paid, caseId: first, amount: 2000, method: 'cash', type: 'partial' } as const;
  await counter.act((tx) => recordCasePayment(tx, payment));
  // The api is left to the test, so that it can pass one that loses an answer.
  return { counter, customerId, money: (api: Api) => moneyOf(counter, api) };
}

/**
 * What is passed in more is spread last and wins over the defaults, so a test can replace even the
 * database, or add its own sync, notStored or branchId.
 */
function moneyOf(
  { device: { database } }: Pick<Counter, 'device'>,
  api: Api,
  more: object = {},
): ServerMoney {
  return simulatedMoney({ api, database, ...more });
}

/**
 * Reads the device's database and not the server's, so the figures show what an answer or a sync
 * has brought there. In the results, balance is the sum of all debts less the credit. The customer
 * is read without a condition, so this suits books with a single customer.
 */
async function figuresOf({ device: { database } }: Pick<Counter, 'device'>) {
  const balances = await database.all(sql`SELECT * FROM ${cases} ORDER BY id`, cases);
  const [customer] = await database.all(sql`SELECT * FROM ${customers}`, customers);
  return {
    owed: balances.map(({ balance }) => balance),
    credit: customer?.creditCache,
    balance: customer?.balanceCache,
  };
}

/**
 * Named like the fields they fill, so the calls can use them as shorthand. The const assertion
 * keeps 'cash' a literal type instead of a plain string.
 */
const [method, reason, reference, note] = ['cash', 'Erreur de caisse', '', ''] as const;

// A row holds the title, the call to make, the amounts of the payments it should add in order of
// their numbers, and the figures that should be left.
it.each<
  [
    string,
    (money: ServerMoney, customerId: string, id: string) => Promise<unknown>,
    number[],
    { owed: number[]; credit: number; balance: number },
  ]
>([
  [
    'a payment for the oldest repairs first',
    (money, customerId, id) =>
      money.takeFromCustomer({ customerId, amount: 7000, method, reference, note }, id),
    [7000],
    { owed: [0, 3000], credit: 500, balance: 2500 },
  ],
  [
    'a payment for one repair, of which the rest is credit',
    (money, customerId, id) => {
      // The share covers the 6000 of the second repair. The other 1000 goes to the credit, 500 +
      // 1000 = 1500, although the first repair still owes 4000.
      const share = { caseId: second, amount: 6000 };
      return money.takeFromCustomer({ customerId, amount: 7000, method, share, reference, note }, id);
    },
    [7000],
    { owed: [4000, 0], credit: 1500, balance: 2500 },
  ],
  [
    'a payment for one repair, more than it still costs',
    (money, customerId, id) => {
      // The first repair still costs 4000, so 1000 of the 5000 meant for it becomes credit and the
      // credit rises to 1500.
      const share = { caseId: first, amount: 5000 };
      return money.takeFromCustomer({ customerId, amount: 5000, method, share, reference, note }, id);
    },
    [5000],
    { owed: [0, 6000], credit: 1500, balance: 4500 },
  ],
  [
    'a refund on a repair',
    (money, customerId, id) =>
      money.refund({ customerId, caseId: first, amount: 1500, method, reason, reference }, id),
    [-1500],
    { owed: [5500, 6000], credit: 500, balance: 11_000 },
  ],
  [
    'a refund of the credit',
    (money, customerId, id) =>
      money.refund({ customerId, caseId: null, amount: 500, method, reason, reference }, id),
    [-500],
    { owed: [4000, 6000], credit: 0, balance: 10_000 },
  ],
  [
    'a debt that is written off',
    (money, _, id) => money.writeOff(first, 4000, reason, id),
    [4000],
    { owed: [0, 6000], credit: 500, balance: 5500 },
  ],
  [
    'all debts of a customer',
    (money, customerId, id) => money.writeOffAll(customerId, reason, id),
    [4000, 6000],
    { owed: [0, 0], credit: 500, balance: -500 },
  ],
  [
    'a reversal',
    (money, _, id) => money.reverse(paid, reason, id),
    [-2000],
    { owed: [6000, 6000], credit: 500, balance: 11_500 },
  ],
  [
    'a reversal of what is left after a refund',
    async (money, customerId, id) => {
      // Here the lost answer is that of the refund, so the first try ends before the reversal. The
      // second try repeats the refund under the same id and then goes on.
      await money.refund({ customerId, caseId: first, amount: 1500, method, reason, reference }, id);
      // Needs an id of its own beside the refund's. Of the 2000 paid, 1500 went back already, so
      // the reversal books the remaining -500.
      await money.reverse(paid, reason, newId(6));
    },
    [-1500, -500],
    { owed: [6000, 6000], credit: 500, balance: 11_500 },
  ],
])('books %s once, though its first answer is lost and more is sent', async (_, move, amounts, expected) => {
  const { counter, customerId, money } = await openBooks();
  // The server does its work on the first call, but the device never hears of it.
  const own = money(losingOneAnswer(counter.device.api('good')));
  await expect(move(own, customerId, booked)).rejects.toThrow(ServerNeeded);
  // Passing the same id again is what makes this a repeat. With a new id it would be a second
  // request for the same money.
  await move(own, customerId, booked);
  // Skips the two payments that openBooks made, the deposit of 500 and the 2000 for the first
  // repair.
  const [, , ...made] = await counter.all(payments);
  // Payments of the same moment have no fixed order.
  made.sort((a, b) => (a.number < b.number ? -1 : 1));
  expect(made.map(({ amount }) => amount)).toEqual(amounts);
  expect(await figuresOf(counter)).toEqual(expected);
  // Works the credit out from the payments on the device, which must agree with the figure stored
  // on the customer.
  const { credit } = await readCustomerMoney(counter.device.database, { tenantId: 'shop' }, customerId);
  expect(credit).toBe(expected.credit);

  // A second device that made none of these calls must reach the same books by syncing alone,
  // without a payment too many.
  const other = counter.beside('karim');
  await other.device.sync('good');
  expect(await figuresOf(other)).toEqual(expected);
  expect(await other.all(payments)).toHaveLength(2 + amounts.length);
});

it('pays with what a customer brings also what they took at the counter on credit', async () => {
  const { counter, customerId, money } = await openBooks();
  const id = newId();
  // The sale has no tender, so its 900 are owed on top of the repairs: 4000 + 6000 + 900 = 10,900.
  await counter.act((tx) => recordSale(tx, someSale({ id, customerId, lines: [{ unitPrice: 900 }] })));
  const own = money(counter.device.api('good'));
  const pay = (amount: number, paymentId: string) =>
    own.takeFromCustomer({ customerId, amount, method, reference, note }, paymentId);
  const soldFor = async () =>
    (
      await readRevenueReport(counter.device.database, someReportViewer({ now: counter.now() }), {
        period: thisYear,
      })
    ).sales;
  // Covers both repairs with 10,000 and leaves 100 for the sale; the next payment brings the
  // missing 800. The credit of 500 stays untouched by both.
  await pay(10_100, newId());
  await pay(800, booked);
  expect(await soldFor()).toEqual({ count: 1, billed: 900, collected: 900 });
  // The tenders of the sale name the method in which the customer really paid, here cash.
  expect(await readSaleTenders(counter.device.database, 'shop', id)).toMatchObject([
    { amount: 100, method },
    { amount: 800, method },
  ]);
  // The rows tied to the sale itself are booked as customer_credit, since the cash came in on the
  // customer's account. The one that completes the 900 is the final one.
  const tenders = (await counter.all(payments)).filter(({ saleId }) => saleId === id);
  expect(tenders).toMatchObject([
    { amount: 100, method: 'customer_credit', type: 'partial' },
    { amount: 800, method: 'customer_credit', type: 'final' },
  ]);
  expect(await figuresOf(counter)).toEqual({ owed: [0, 0], credit: 500, balance: -500 });
  // The receipt names the sale that the payment settled.
  const payment = (await counter.all(payments)).find((one) => one.id === booked)!;
  expect(
    await listSettledSales(counter.device.database, { tenantId: payment.tenantId }, payment),
  ).toMatchObject([{ amount: 800 }]);

  // The payment was for somebody else. The credit of 500 now pays a part of the sale.
  await own.reverse(booked, reason, newId());
  await counter.device.sync('good');
  // Without the 800 the sale has 100 paid. The credit of 500 fills in, which leaves 900 - 100 -
  // 500 = 300 owed and nothing in credit.
  expect(await figuresOf(counter)).toEqual({ owed: [0, 0], credit: 0, balance: 300 });
  expect(await soldFor()).toMatchObject({ collected: 600 });
  await counter.act((tx) => voidSale(tx, { id, reason, zone: defaultZone }));
  // Voiding the sale cancels the debt of 300 and returns the 600 that were paid for it as credit.
  expect(await figuresOf(counter)).toEqual({ owed: [0, 0], credit: 600, balance: -600 });
  expect(await soldFor()).toEqual({ count: 0, billed: 0, collected: 0 });
});

it.each(['form', 'start of the app'])(
  'tells of a payment whose answer was lost before the next %s takes the same money in another way',
  async (next) => {
    const { counter, customerId } = await openBooks();
    // One api serves both rounds, so its single lost answer is used up by the card payment and
    // later calls are answered.
    const api = losingOneAnswer(counter.device.api('good'));
    const sync = vi.fn(() => counter.device.sync('good'));
    // Hides the id of the first repair within this test.
    const first = moneyOf(counter, api, { sync });
    const payment = { customerId, amount: 7000, reference, note };
    await expect(first.takeFromCustomer({ ...payment, method: 'card_tpe' }, newId())).rejects.toThrow(
      ServerNeeded,
    );
    // The form keeps the same object, while a start of the app builds a new one on the same
    // database. The second case shows that the open try is not remembered by the object alone.
    const money = next === 'form' ? first : moneyOf(counter, api, { sync });
    const again = () => money.takeFromCustomer({ ...payment, method: 'cash' }, booked);
    // The try in cash is stopped because the 7000 by card turn out to be booked. The figures below
    // contain them once.
    await expect(again()).rejects.toThrow(BookedAfterAll);
    expect(await figuresOf(counter)).toEqual({ owed: [0, 3000], credit: 500, balance: 2500 });
    // After the member was told, the same call goes through, as it may well be a second payment
    // that is meant.
    expect(await again()).toMatchObject([{ id: booked }]);
    // Waits for the last sync that was started, so that none is still running when the test ends.
    await sync.mock.results.at(-1)?.value;
  },
);

it('gives up no more than is owed, gives back no more than was paid, and takes nothing back twice', async () => {
  const { counter, customerId, money } = await openBooks();
  const own = money(counter.device.api('good'));
  // One more than the 4000 still owed is refused; the exact debt on the next line is accepted.
  await expect(own.writeOff(first, 4001, reason, newId())).rejects.toThrow('write_off_not_allowed');
  await own.writeOff(first, 4000, reason, newId());
  const refund = { customerId, caseId: first, method, reason, reference };
  // The limit stays at the 2000 that were really paid; the 4000 written off do not raise it.
  await expect(own.refund({ ...refund, amount: 2001 }, newId())).rejects.toThrow('refund_exceeds_paid');
  await expect(own.refund({ ...refund, caseId: null, amount: 501 }, newId())).rejects.toThrow(
    'insufficient_credit',
  );
  // The second reversal uses a new id, so it is refused as a new request for the same payment and
  // not answered as a repeat.
  await own.reverse(paid, reason, newId());
  await expect(own.reverse(paid, reason, newId())).rejects.toThrow('already_reversed');
  expect((await counter.read(payments, paid)).isReversed).toBe(true);
});

it('books what is asked for a customer whom a colleague has just merged into another', async () => {
  const { counter, customerId, money } = await openBooks();
  const own = money(counter.device.api('good'));
  // The merge is written without a sync of the device, which therefore goes on using the id of the
  // customer who is gone.
  await counter.stock(async (shop) => {
    const kept = await shop.read(customers, await shop.create(customers, { name: 'Amine T.' }));
    const gone = await shop.read(customers, customerId);
    await mergeCustomers(shop, kept!, gone!, { choices: {}, userId: 'amel' });
  });
  // The 4000 settle the older repair, so one debt of 6000 remains and the write-off makes one
  // payment. A further write-off finds no debt and answers with an empty list instead of failing.
  await own.takeFromCustomer({ customerId, amount: 4000, method, reference, note }, newId());
  expect(await own.writeOffAll(customerId, reason, booked)).toMatchObject([{ id: booked }]);
  expect(await own.writeOffAll(customerId, reason, newId())).toEqual([]);
});

it('gives up and takes back the money that somebody agreed to, and no other', async () => {
  const { customerId, counter, money } = await openBooks();
  const own = money(counter.device.api('good'));
  // The amount is what the member was shown. The debts come to 10,000, so an agreement to 4000 is
  // refused as a whole and nothing is written off in part.
  const giveUp = (amount: number) => own.writeOffAll(customerId, reason, newId(), { amount });
  await expect(giveUp(4000)).rejects.toThrow('version_conflict');
  const takeBack = (amount: number) => own.reverse(paid, reason, newId(), { amount });
  // The payment to reverse is one of 2000, so 1500 is not what would go back.
  await expect(takeBack(1500)).rejects.toThrow('version_conflict');
  await giveUp(10_000);
  await takeBack(2000);
});

it('gives no money back twice that two members give back at once, each on a device of their own', async () => {
  const { customerId, money, counter } = await openBooks();
  const own = money(counter.device.api('good'));
  const refund = { customerId, caseId: first, amount: 1000, method, reason, reference };
  // The state on the screen before the first refund. That refund leaves 1000 refundable, so
  // another 1000 would still fit the limit; it is the outdated seen that stops it.
  const seen = { refundable: 2000, balance: 4000 };
  await own.refund({ ...refund, seen }, newId());
  await expect(own.refund({ ...refund, seen }, newId())).rejects.toThrow('version_conflict');
  // The same with credit: after 200 of 500 went back, 300 would suffice for 200 more, but the
  // credit seen no longer holds.
  const ofCredit = { ...refund, caseId: null, amount: 200, seen: { credit: 500 } };
  await own.refund(ofCredit, newId());
  await expect(own.refund(ofCredit, newId())).rejects.toThrow('version_conflict');
  // Sends the same balance of 6000 both times. The first write-off lowers it to 5000, so the
  // second no longer matches, although 5000 would allow another 1000.
  const giveUp = () => own.writeOff(second, 1000, reason, newId(), { balance: 6000 });
  await giveUp();
  await expect(giveUp()).rejects.toThrow('version_conflict');
});

it('takes nothing back that was given back already, by a reversal or a deletion', async () => {
  const { counter, customerId, money } = await openBooks();
  const own = money(counter.device.api('good'));
  const bench = counter.beside('karim');
  // Gives the bench the payment before it is refunded. It does not sync again until later, so it
  // acts on old books.
  await bench.device.sync('good');
  await own.refund({ customerId, caseId: first, amount: 2000, method, reason, reference }, newId());
  await expect(own.reverse(paid, reason, newId())).rejects.toThrow('refund_exceeds_refundable');
  const remove = (tx: SyncTransaction) => deletePayment(tx, { id: paid, reason });
  // The counter knows of the refund and refuses the deletion itself, before anything is sent.
  await expect(counter.act(remove)).rejects.toThrow(MoneyNotHeld);
  // The bench still sees the payment as held and accepts the deletion locally. The server turns it
  // down, which shows as a refusal.
  await bench.act(remove);
  expect(await bench.refusal()).toBe('delete_not_allowed');
  for (const place of [counter, bench]) {
    await place.device.sync('good');
    // After the refused deletion both devices agree again: the refund of 2000 stands, and the
    // first repair owes its full 6000.
    expect(await figuresOf(place)).toEqual({ owed: [6000, 6000], credit: 500, balance: 11_500 });
  }
});

it('leaves a trace of a payment on account that was deleted, on every device', async () => {
  const { counter, customerId, money } = await openBooks();
  const bench = counter.beside('karim');
  // The bench has to hold the payment before it is deleted, hence the sync here and the one after
  // the payment.
  await bench.device.sync('good');
  const payment = { customerId, amount: 7000, method, reference, note };
  await money(counter.device.api('good')).takeFromCustomer(payment, booked);
  await bench.device.sync('good');
  await counter.act((tx) => deletePayment(tx, { id: booked, reason }));
  await bench.device.sync('good');
  const traceOn = ({ device }: Pick<Counter, 'device'>) =>
    listDeletedPayments(device.database, deletedPaymentsBy(customerId));
  expect(await traceOn(counter)).toMatchObject([{ amount: 7000, deletedReason: reason }]);
  // The other device learns that 7000 were deleted, but neither the reason nor the name of whoever
  // did it.
  expect(await traceOn(bench)).toMatchObject([{ amount: 7000, deletedReason: null, deletedByName: null }]);
});

it('takes no payment back without its sale where nobody would owe that', async () => {
  const counter = await openCounter();
  // The sale has no customer. Taking its payment back alone would leave 900 open with nobody to
  // owe them.
  const sale = someSale({ id: newId(), lines: [{ unitPrice: 900 }], tenders: [{ method, amount: 900 }] });
  await counter.act((tx) => recordSale(tx, sale));
  const { id } = (await counter.all(payments))[0]!;
  const reversal = moneyOf(counter, counter.device.api('good')).reverse(id, reason, newId());
  await expect(reversal).rejects.toThrow('customer_required');
  // Unlike the reversal, the deletion is accepted on the device first and refused by the server
  // afterwards.
  await counter.act((tx) => deletePayment(tx, { id, reason }));
  expect(await counter.refusal()).toBe('customer_required');
  // Voiding the whole sale works, because no debt remains: the 900 stay on the books and -900 are
  // added.
  await counter.act((tx) => voidSale(tx, { id: sale.id, reason, zone: defaultZone }));
  expect((await counter.all(payments)).map(({ amount }) => amount)).toEqual([900, -900]);
});

it('lets a customer owe again what they paid with credit that is taken back', async () => {
  const { counter, customerId, money } = await openBooks();
  const own = money(counter.device.api('good'));
  const spending = {
    id: newId(),
    caseId: second,
    amount: 500,
    method: 'customer_credit',
    type: 'partial',
  } as const;
  // Moves the whole credit into the second repair, which then owes 5500, and leaves a credit of 0.
  await counter.act((tx) => recordCasePayment(tx, spending));
  expect(await figuresOf(counter)).toEqual({ owed: [4000, 5500], credit: 0, balance: 9500 });
  // Found by its number, since openBooks does not return the id of the deposit.
  const left = (await counter.all(payments)).find(({ number }) => number === 'PAY-0')!;
  // Here owed is the debt that would come back with the credit, as the member was told before
  // agreeing.
  const takeBack = (owed: number) => own.reverse(left.id, reason, newId(), { amount: 500, owed });
  // The credit had not been spent yet when the question was asked.
  await expect(takeBack(0)).rejects.toThrow('version_conflict');
  // The 500 had gone into the second repair, so that owes 6000 again while the credit stays at 0
  // instead of falling to -500.
  await takeBack(500);
  const after = { owed: [4000, 6000], credit: 0, balance: 10_000 };
  expect(await figuresOf(counter)).toEqual(after);
  expect((await readCustomerMoney(counter.device.database, { tenantId: 'shop' }, customerId)).credit).toBe(0);
  await counter.device.sync('good');
  // The figures stored with the answer and those after a sync must be the same.
  expect(await figuresOf(counter)).toEqual(after);
});

it('gives the stamp duty back with a payment that is reversed', async () => {
  const { counter, customerId, money } = await openBooks();
  const stamped = { customerId, currency: 'DZD', method, type: 'deposit', receivedAt: 1 } as const;
  // Puts in a deposit that already carries a duty of 100, so no tax settings are needed to test
  // the reversal.
  const id = await counter.stock((shop) =>
    shop.create(payments, { ...stamped, number: 'PAY-9', amount: 10_000, stampDutyAmount: 100 }),
  );
  await money(counter.device.api('good')).reverse(id, reason, booked);
  expect(await counter.read(payments, booked)).toMatchObject({ amount: -10_000, stampDutyAmount: -100 });
});

it('takes the stamp duty on cash for an account that the customer was asked for, and no other', async () => {
  const { counter, customerId, money } = await openBooks();
  // One percent of the 500,000 taken below is a duty of 5000.
  const values = JSON.stringify({ 'tax.stamp_duty_enabled': true, 'tax.stamp_duty_percent': 1 });
  await counter.stock((shop) => shop.create(tenantSettings, { section: 'tax', values }));
  const own = money(counter.device.api('good'));
  const take = (duty: number, by: 'cash' | 'card_tpe', id = newId()) => {
    // Tells the server which duty the customer was asked for. A cash payment with 0 is refused,
    // since 5000 is due.
    const seen = { stamp_duty_amount: duty };
    return own.takeFromCustomer({ customerId, amount: 500_000, method: by, seen, reference, note }, id);
  };
  await expect(take(0, 'cash')).rejects.toThrow('version_conflict');
  await take(5000, 'cash', booked);
  // By card no duty is due on the same amount, so 0 is the right figure here.
  await take(0, 'card_tpe');
  expect(await counter.read(payments, booked)).toMatchObject({ amount: 500_000, stampDutyAmount: 5000 });
});

// A row lists what was paid for the repair, by method and in order, and what the dialog should
// offer to give back. A negative amount is a refund by that method: 2000 by card less 2000 leaves
// the cash of 3000.
it.each<[string, [PaymentMethod, number][], Partial<MoneyBack>]>([
  [
    'a part that was paid by credit',
    [
      ['cash', 1000],
      ['customer_credit', 500],
    ],
    { cash: 1000, customer_credit: 500 },
  ],
  [
    'a card and cash',
    [
      ['card_tpe', 1500],
      ['cash', 1000],
    ],
    { card_tpe: 1500, cash: 1000 },
  ],
  [
    'what is left after a refund by card',
    [
      ['cash', 3000],
      ['card_tpe', 2000],
      ['card_tpe', -2000],
    ],
    { cash: 3000 },
  ],
])('gives back for a cancelled repair what the dialog said: %s', async (_, paidBy, expected) => {
  const { counter, customerId, money } = await openBooks();
  const times = { receivedAt: 1, statusChangedAt: 1 };
  const intake = { customerId, reference: 'MNT-3', trackingToken: 't', currency: 'DZD', ...times };
  const caseId = await counter.stock((shop) => shop.create(cases, intake));
  // The device has to know the new repair before it can record a payment for it.
  await counter.device.sync('good');
  const own = money(counter.device.api('good'));
  for (const [by, amount] of paidBy) {
    const payment = { caseId, method: by, amount, type: 'deposit' } as const;
    // Refunds take a positive amount, so the sign from the table is turned round.
    if (amount > 0) await counter.act((tx) => recordCasePayment(tx, { ...payment, id: newId() }));
    else await own.refund({ customerId, ...payment, amount: -amount, reason, reference }, newId());
  }
  const { database } = counter.device;
  // What the dialog shows is worked out from the money held for the repair, and is later passed
  // back as seen.
  const shown = moneyBackOf(await readHeldForRepair(database, { tenantId: 'shop' }, caseId));
  expect(shown).toMatchObject(expected);
  const before = await counter.all(payments);
  const cancel = (seen: MoneyBack) =>
    counter.act((tx) => cancelCase(tx, { caseId, reason: 'duplicate', paymentHandling: 'refund', seen }));
  // None of the rows holds 1 in cash, so this stands for a dialog that is out of date. The error
  // names the method that differs, and the cancellation after it starts from unchanged books.
  await expect(cancel({ ...shown, cash: 1 })).rejects.toThrow('ChangedMeanwhile(cash)');
  await cancel(shown);
  // Whatever comes after the payments counted before was made by the cancellation.
  const returned = (await counter.all(payments)).slice(before.length);
  // Credit is split off because it is not handed out. It returns to the customer's account, so no
  // payment by customer_credit may be among those returned.
  const { customer_credit: credit, ...handedOut } = shown;
  // Money given back is booked with a negative amount, so the sign is turned to compare it with
  // what was shown.
  const byMethod = moneyBackOf(returned.map((one) => ({ method: one.method, amount: -one.amount })));
  expect(byMethod).toEqual({ ...handedOut, customer_credit: 0 });
  // The customer had a credit of 500 before.
  const spent = sumOf(paidBy, ([by, amount]) => (by === 'customer_credit' ? amount : 0));
  // In the first row 500 of credit were spent and 500 come back: 500 - 500 + 500 = 500. The other
  // rows spend none.
  expect((await figuresOf(counter)).credit).toBe(500 - spent + credit);
});

it('gives back for a cancelled repair all that is still paid for it after corrections', async () => {
  const { counter, customerId, money } = await openBooks();
  const own = money(counter.device.api('good'));
  const times = { receivedAt: 1, statusChangedAt: 1 };
  const intake = { customerId, reference: 'MNT-3', trackingToken: 't', currency: 'DZD', ...times };
  const caseId = await counter.stock((shop) => shop.create(cases, intake));
  const pay = async (amount: number, by: PaymentMethod) => {
    const payment = { id: newId(), caseId, amount, method: by, type: 'deposit' } as const;
    await counter.act((tx) => recordCasePayment(tx, payment));
    return payment.id;
  };
  // Of these 2000, the refund gives back 500 and the reversal the remaining 1500, so nothing of
  // them is held any more.
  const mistaken = await pay(2000, 'cash');
  await own.refund({ customerId, caseId, amount: 500, method, reason, reference }, newId());
  await own.reverse(mistaken, reason, newId());
  // This is the payment that counts in the end, and the reason why 2000 in cash are expected.
  await pay(2000, 'cash');
  // The money behind the credit is taken back, so the credit has paid nothing.
  await pay(500, 'customer_credit');
  const behindCredit = (await counter.all(payments)).find(({ number }) => number === 'PAY-0')!;
  await own.reverse(behindCredit.id, reason, newId());
  // Adding up what came in by cash without the corrections would give 4000.
  const held = await readHeldForRepair(counter.device.database, { tenantId: 'shop' }, caseId);
  expect(moneyBackOf(held)).toMatchObject({ cash: 2000, customer_credit: 0 });
});

it('shows on each repair its share of a payment for several', async () => {
  const { counter, customerId, money } = await openBooks();
  const payment = { customerId, amount: 7000, method, reference, note };
  await money(counter.device.api('good')).takeFromCustomer(payment, booked);
  await counter.device.sync('good');
  const amountsOf = async (caseId: string) =>
    (await listCasePayments(counter.device.database, { tenantId: 'shop' }, caseId)).map(
      ({ amount }) => amount,
    );
  // The 7000 are split into the 4000 that the first repair still cost and 3000 for the second. The
  // other 2000 are the earlier payment.
  expect(await amountsOf(first)).toEqual([4000, 2000]);
  expect(await amountsOf(second)).toEqual([3000]);
});

it('pays each repair no more than it still costs, whatever somebody meant for it', async () => {
  const { counter, customerId } = await openBooks();
  // Asks for 5000 on a repair that costs 4000, and for 8000 in all out of a payment of 7000.
  const allocations = [
    { case_id: first, amount: 5000 },
    { case_id: second, amount: 3000 },
  ];
  const body = { id: booked, amount: 7000, method, allocation: 'manual', allocations };
  const path = `/api/v1/customers/${customerId}/payments`;
  // Calls the route directly, so the allocations reach the server just as written here. Nothing
  // stores the answer on the device, hence the sync that follows.
  await counter.device.api('good').call({ method: 'POST', path, body });
  await counter.device.sync('good');
  // The first repair takes 4000 and the second 3000, which uses up the 7000 and leaves the credit
  // at 500.
  expect(await figuresOf(counter)).toEqual({ owed: [0, 3000], credit: 500, balance: 2500 });
});

it('puts cash into the drawer of the branch where whoever takes it works, wherever the repair is', async () => {
  const { counter, customerId } = await openBooks();
  const { device } = counter;
  const [here, elsewhere] = await counter.stock((shop) =>
    Promise.all(['Alger', 'Oran'].map((name) => shop.create(branches, { name }))),
  );
  // Opens a register in the given branch and leaves the device working there, so the order of
  // these calls decides where the device stands afterwards.
  const openIn = (branchId: string | undefined) => {
    device.branchId = branchId;
    return counter.act((tx) => openRegister(tx, { openingFloat: 0, currency: 'DZD' }));
  };
  const sessionId = await openIn(here);
  // Somebody helped out in the other branch, and left its register open.
  await openIn(elsewhere);
  device.branchId = here;

  // Passed as a function, so the branch is looked up when it is needed and follows later changes
  // to the device.
  const money = moneyOf(counter, device.api('good'), { branchId: () => device.branchId });
  await money.takeFromCustomer({ customerId, amount: 7000, method, reference, note }, booked);
  const payment = { id: newId(6), caseId: second, amount: 1000, method: 'cash', type: 'partial' } as const;
  await counter.act((tx) => recordCasePayment(tx, payment));
  await money.refund({ customerId, caseId: first, amount: 500, method, reason, reference }, newId(7));
  const times = { receivedAt: 1, statusChangedAt: 1 };
  // Like the other repairs it belongs to a branch that is neither of the two with an open
  // register, so the drawer cannot come from the repair.
  const third = { customerId, reference: 'MNT-3', trackingToken: 't', currency: 'DZD', branchId, ...times };
  const caseId = await counter.stock((shop) => shop.create(cases, third));
  const deposit = { id: newId(8), caseId, amount: 300, method: 'cash', type: 'deposit' } as const;
  await counter.act((tx) => recordCasePayment(tx, deposit));
  await counter.act((tx) => cancelCase(tx, { caseId, reason: 'duplicate', paymentHandling: 'refund' }));
  const drawers = (await counter.all(payments)).map(({ cashSessionId }) => cashSessionId);
  // The two payments of openBooks came before any register was open and have no session. The five
  // made since, the refund and the money back for the cancelled repair included, all belong to the
  // drawer of this branch.
  expect(drawers).toEqual([null, null, ...Array(5).fill(sessionId)]);
});

it('books money where its taker stands until their device hears that they were moved, and nowhere else', async () => {
  const { counter, customerId } = await openBooks();
  const [former, next, foreign] = await counter.stock((shop) =>
    Promise.all(['Alger', 'Oran', 'Blida'].map((name) => shop.create(branches, { name }))),
  );
  const { device } = counter.beside('karim');
  const moveTo = (branchId: string) => {
    // Changes the member's branches without a sync, so the device has not heard of the move yet.
    device.member = { ...device.member, branchIds: [branchId] };
  };
  const takeIn = async (branchId: string) => {
    const id = newId();
    const money = moneyOf({ device }, device.api('good'), { branchId: () => branchId });
    await money.takeFromCustomer({ customerId, amount: 100, method, reference, note }, id);
    // Looks in the server's database, because the branch that the server settled on is what
    // counts.
    const made = sql`SELECT * FROM ${payments} WHERE id = ${id}`;
    return (await counter.server.database.first(made, payments))?.branchId;
  };
  moveTo(former!);
  await device.sync('good');
  moveTo(next!);
  // Before the device syncs, the former branch is still accepted. A branch where the member never
  // worked is replaced by the one where they work now.
  expect([await takeIn(former!), await takeIn(foreign!)]).toEqual([former, next]);
  await device.sync('good');
  // After the sync and two more days the former branch is no longer accepted, and the payment goes
  // to the new one.
  counter.pass(2 * DAY);
  expect(await takeIn(former!)).toBe(next);
});

it('takes cash out of the drawer where it is handed back, wherever it came in', async () => {
  const { counter } = await openBooks();
  const { device } = counter;
  const places = await counter.stock((shop) =>
    Promise.all(['Alger', 'Oran'].map((name) => shop.create(branches, { name }))),
  );
  const money = moneyOf(counter, device.api('good'), { branchId: () => device.branchId });
  const openIn = (branchId: string) => {
    device.branchId = branchId;
    return counter.act((tx) => openRegister(tx, { openingFloat: 0, currency: 'DZD' }));
  };
  // The second call leaves the device in the second branch, so the payment, the sale and the
  // purchase that follow use the drawer there.
  const [here, there] = [await openIn(places[0]!), await openIn(places[1]!)];
  const [phone, mistake] = [newId(6), newId(7)];
  const payment = { caseId: second, amount: 700, type: 'partial' } as const;
  await counter.act((tx) => recordCasePayment(tx, { ...payment, id: mistake, method: 'cash' }));
  const sale = someSale({ id: newId(8), tenders: [{ method: 'cash', amount: 500 }] });
  await counter.act((tx) => recordSale(tx, sale));
  await counter.act((tx) => buyDevice(tx, somePurchase({ id: phone, purchasePrice: 900 })));

  // From here on the device stands in the first branch, where all three are undone.
  device.branchId = places[0]!;
  await money.reverse(mistake, reason, newId(9));
  await counter.act((tx) => voidSale(tx, { id: sale.id, reason, zone: defaultZone }));
  const refund = { amount: 900, method: 'cash' } as const;
  await counter.act((tx) => moveDevice(tx, { id: phone, move: 'returnToSeller', reason: '', refund }));
  // A card payment shows up among the totals by method but must not change the cash expected in
  // the drawer.
  await counter.act((tx) => recordCasePayment(tx, { ...payment, id: newId(10), method: 'card_tpe' }));
  // There 700 and 500 came in and 900 went out for the device, which gives 300. Here the same sums
  // move the other way, which gives -300.
  const expected = { [here]: -700 - 500 + 900, [there]: 700 + 500 - 900 };
  for (const session of await counter.all(cashSessions)) {
    const { expectedCash, totalsByMethod } = await readCashSessionTotals(device.database, session);
    expect(expectedCash).toBe(expected[session.id]);
    expect(totalsByMethod.card_tpe).toBe(session.id === here ? 700 : undefined);
  }
});

it('counts as done what the server did, though the device cannot store the answer', async () => {
  const { counter } = await openBooks();
  const sync = vi.fn();
  const notStored = vi.fn();
  // Keeps the rest of the database and lets just the transaction fail, so the server books the
  // reversal but its answer cannot be stored.
  const database = { ...counter.device.database, transaction: () => Promise.reject(new Error('disk full')) };
  const money = moneyOf(counter, counter.device.api('good'), { database, sync, notStored });
  // The call must still succeed. An error would make a member believe that nothing was booked and
  // try again.
  expect(await money.reverse(paid, reason, booked)).toMatchObject([{ id: booked }]);
  expect(notStored).toHaveBeenCalledOnce();
  // One sync is asked for, the other way for the booked rows to reach the device.
  expect(sync).toHaveBeenCalledOnce();
});
