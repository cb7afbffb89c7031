/*
 * Plays out what happens when two devices act on the same repair before they hear of each other.
 * Each row of the table starts from a fresh shop, lets the devices pay, refund, reverse or write
 * off in a certain order, and names the payments and the credit that must remain. After a final
 * exchange both devices have to agree on them. The last two tests do the same for the register,
 * whose totals depend on when a payment was made and when it became known.
 */
import { expect, it } from 'vitest';
import type { CaseStatus } from '#core/codes/cases.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { DAY } from '#core/time/durations.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { reopenCase } from '#features/cases/data/workflow/reopen.ts';
import { closeRegister, openRegister } from '#features/cash-register/data/sessions/run-register.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { settle } from '../rules/settle.ts';
import { unbalancedMoney } from '../testing/checks/unbalanced-money.ts';
import { openCounter } from '../testing/open-counter.ts';
import { readMoneyBack } from '../testing/read-money-back.ts';
import { simulatedMoney } from '../testing/simulated-money.ts';

const caseId = newId(1);
const currency = 'DZD';

/** Two devices that know the same repair, for 4000 or without a price yet. */
async function openShop(status: CaseStatus) {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const customerId = await counter.stock(async (shop) => {
    const customerId = await shop.create(customers, { name: 'Amine Toumi' });
    const intake = { reference: 'MNT-1', trackingToken: 't', receivedAt: 1, statusChangedAt: 1, currency };
    const closedAt = status === 'delivered' ? 1 : null;
    // The id of the repair also serves as the id of its first cycle, so both rows can be written
    // without looking anything up.
    await shop.create(cases, { ...intake, id: caseId, customerId, status, currentCycleId: caseId, closedAt });
    await shop.create(caseCycles, { id: caseId, caseId, number: 1, openedAt: 1 });
    const device = { caseId, caseCycleId: caseId, itemIndex: 1, labelCode: 'l', reportedProblem: 'Écran' };
    const agreed = { decision: 'accepted', agreedPrice: 4000 } as const;
    // A pending repair gets no agreed price. Nothing is owed for it yet, so whatever is paid is
    // more than its price.
    await shop.create(caseItems, { ...device, ...(status !== 'pending' && agreed) });
    await settle(shop, counter.server.shopRules.rules);
    return customerId;
  });
  await bench.device.sync('good');
  const { device } = counter;
  return {
    counter,
    bench,
    customerId,
    money: simulatedMoney({
      api: device.api('good'),
      database: device.database,
      sync: () => device.sync('good'),
    }),
    // Writes on the given device alone. The server and the other device learn of the payment only
    // through a sync, and the scenarios depend on where they place those syncs.
    async pay({ device }: Pick<typeof bench, 'device'>, amount: number, method: PaymentMethod = 'cash') {
      const payment = {
        id: newId(),
        caseId,
        amount,
        method,
        type: amount < 4000 ? 'partial' : 'final',
      } as const;
      await device.writer.transaction((tx) => recordCasePayment(tx, payment));
      return payment.id;
    },
    async comeBack() {
      // Lets time pass, so that the repair comes back later than everything booked before.
      counter.pass(1000);
      const itemIds = (await counter.all(caseItems)).map(({ id }) => id);
      const because = { reason: 'other', laborFree: false, isOutOfWarrantyConfirmed: true } as const;
      await counter.act((tx) => reopenCase(tx, { caseId, itemIds, ...because, today: '2026-01-01' }));
    },
    async refundAll({ device }: Pick<typeof bench, 'device'>) {
      // Reads what this device knows, which may be out of date. The cancellation carries these
      // figures along, so a refund covers what its own device had seen.
      const seen = await readMoneyBack(device.database, caseId);
      const refund = { caseId, reason: 'duplicate', paymentHandling: 'refund', seen } as const;
      await device.writer.transaction(cancelCase, refund);
    },
  };
}

type Shop = Awaited<ReturnType<typeof openShop>>;

// Each row holds the title, the status of the repair at the start, the actions, the expected
// payments as method and amount in sorted order, and the credit left at the end.
it.each<[string, CaseStatus, (shop: Shop) => Promise<unknown>, string[], number]>([
  [
    'both collect what a delivered repair still costs',
    'delivered',
    async ({ counter, bench, pay }) => {
      // Neither device knows of the other's payment. Of the 8000, the delivered repair takes 4000
      // and the rest becomes credit.
      await pay(bench, 4000);
      await pay(counter, 4000);
    },
    ['cash 4000', 'cash 4000'],
    4000,
  ],
  [
    'both collect what a repair costs that is still here',
    'ready_for_pickup',
    async ({ counter, bench, pay }) => {
      // The same 8000, but the repair is still in the shop. The surplus stays with it as a
      // negative balance, so there is no credit yet.
      await pay(bench, 4000, 'card_tpe');
      await pay(counter, 4000);
    },
    ['card_tpe 4000', 'cash 4000'],
    0,
  ],
  [
    'both collect what a repair costs, and hand it over',
    'ready_for_pickup',
    async ({ counter, bench, pay }) => {
      await pay(bench, 4000, 'card_tpe');
      await bench.device.sync('good');
      await pay(counter, 4000);
      await counter.device.sync('good');
      expect(await counter.read(cases, caseId)).toMatchObject({ paidTotal: 8000, balance: -4000 });
      // Handing over turns the surplus of 4000 into credit.
      await counter.act((tx) => handOverCase(tx, { caseId, leavesDebt: false, today: '2026-01-01' }));
    },
    ['card_tpe 4000', 'cash 4000'],
    4000,
  ],
  [
    'both collect what a delivered repair still costs, and one of them takes that back',
    'delivered',
    async ({ counter, bench, money, pay }) => {
      const first = await pay(bench, 4000);
      // The payment has to be on the server before it can be reversed there.
      await bench.device.sync('good');
      await pay(counter, 4000);
      await counter.device.sync('good');
      // The other payment of 4000 covers the repair from now on, so neither a debt nor credit is
      // left.
      await money.reverse(first, 'Payé deux fois', newId());
      expect(await counter.server.database.first(sql`SELECT * FROM ${cases}`, cases)).toMatchObject({
        balance: 0,
      });
    },
    ['cash -4000', 'cash 4000', 'cash 4000'],
    0,
  ],
  [
    'somebody deletes, one after the other, two payments that were never made',
    'delivered',
    async ({ counter, pay }) => {
      const mistakes = [await pay(counter, 4000), await pay(counter, 4000)];
      await counter.device.sync('good');
      // Deleted payments leave no opposite entry behind, unlike reversed ones, so the expected
      // list is empty.
      for (const id of mistakes) await counter.act((tx) => deletePayment(tx, { id, reason: 'Erreur' }));
      expect(await counter.read(cases, caseId)).toMatchObject({ paidTotal: 0, balance: 4000 });
    },
    [],
    0,
  ],
  [
    'somebody pays the whole of a repair that has no price yet',
    'pending',
    async ({ counter, pay }) => {
      await pay(counter, 4000);
      await counter.device.sync('good');
      expect(await counter.read(cases, caseId)).toMatchObject({ paidTotal: 4000, balance: -4000 });
    },
    ['cash 4000'],
    0,
  ],
  [
    'one gives back the deposit that they know of while the other takes more',
    'pending',
    async ({ counter, bench, pay, refundAll }) => {
      await pay(counter, 2000);
      await counter.device.sync('good');
      // The counter does not know of these 1000 when it cancels. It gives back 2000, and the
      // remaining 1000 of the 3000 become credit.
      await pay(bench, 1000);
      await bench.device.sync('good');
      await refundAll(counter);
    },
    ['cash -2000', 'cash 1000', 'cash 2000'],
    1000,
  ],
  [
    'cash is given back as cash, though a later card payment was reversed',
    'pending',
    async ({ counter, money, pay, refundAll }) => {
      await pay(counter, 1000);
      await counter.device.sync('good');
      // The reversed card payment must not influence how the deposit is returned: 1000 came in as
      // cash and 1000 goes out as cash.
      await money.reverse(await pay(counter, 2000, 'card_tpe'), 'Erreur de montant', newId());
      await counter.device.sync('good');
      await refundAll(counter);
    },
    ['card_tpe -2000', 'card_tpe 2000', 'cash -1000', 'cash 1000'],
    0,
  ],
  [
    'one gives cash back that the other has just corrected to a card payment',
    'pending',
    async ({ counter, bench, money, pay, refundAll }) => {
      const mistake = await pay(counter, 1000);
      for (const { device } of [counter, bench]) await device.sync('good');
      await money.reverse(mistake, 'Par carte', newId());
      await pay(counter, 1000, 'card_tpe');
      await counter.device.sync('good');
      // The bench still sees the cash payment and hands out cash. The sum is 1000 - 1000 + 1000 -
      // 1000 = 0, although the money came by card in the end.
      await refundAll(bench);
    },
    ['card_tpe 1000', 'cash -1000', 'cash -1000', 'cash 1000'],
    0,
  ],
  [
    'one gives back what was too much for an old debt, which the other was paid a part of',
    'delivered',
    async ({ counter, bench, comeBack, pay, refundAll }) => {
      await comeBack();
      await pay(bench, 1000);
      await bench.device.sync('good');
      // The counter believes that 4000 are still owed, so it sees 500 too much and gives that
      // back. In truth 5500 came in: less the 500 and the old debt of 4000, 1000 remain as credit.
      await pay(counter, 4500);
      await refundAll(counter);
    },
    ['cash -500', 'cash 1000', 'cash 4500'],
    1000,
  ],
  [
    'both spend the same credit',
    'delivered',
    async ({ counter, bench, customerId, pay }) => {
      const left = { customerId, currency, type: 'deposit', method: 'cash', receivedAt: 1 } as const;
      await counter.stock((shop) => shop.create(payments, { ...left, number: 'PAY-0', amount: 1000 }));
      await bench.device.sync('good');
      // Both devices see a credit of 1000 and spend all of it. Only one of the two payments
      // survives the exchange, so the credit ends at 0 and not at -1000.
      await pay(bench, 1000, 'customer_credit');
      await pay(counter, 1000, 'customer_credit');
    },
    ['cash 1000', 'customer_credit 1000'],
    0,
  ],
  [
    'one gives up the debt that the other is just being paid',
    'ready_for_pickup',
    async ({ bench, money, pay }) => {
      await pay(bench, 4000);
      // The server does not know of the cash yet and accepts the write-off. Once the bench syncs,
      // the cash counts for the debt instead: both entries stay, but the 4000 in cash do not turn
      // into credit.
      await money.writeOff(caseId, 4000, 'Introuvable', newId());
      await bench.device.sync('good');
      expect(await bench.read(cases, caseId)).toMatchObject({ paidTotal: 4000, balance: 0 });
    },
    ['cash 4000', 'null 4000'],
    0,
  ],
  [
    'one gives back the credit that the other spends on a debt that was given up',
    'delivered',
    async ({ counter, bench, money, customerId, pay }) => {
      await money.writeOff(caseId, 4000, 'Introuvable', newId());
      const left = { amount: 1000, method: 'cash', reference: '', note: '' } as const;
      // Nothing is owed after the write-off, so the whole 1000 becomes credit.
      await money.takeFromCustomer({ ...left, customerId }, newId());
      await counter.device.sync('good');
      await bench.device.sync('good');
      await pay(bench, 1000, 'customer_credit');
      // The refund reaches the server before the bench's payment does. The credit is gone by then,
      // and that payment is missing from the expected list.
      await money.refund({ ...left, customerId, caseId: null, reason: 'Parti' }, newId());
    },
    ['cash -1000', 'cash 1000', 'null 4000'],
    0,
  ],
  [
    'somebody comes to pay a debt that was given up, and leaves more',
    'delivered',
    async ({ counter, money, pay }) => {
      await money.writeOff(caseId, 4000, 'Introuvable', newId());
      await counter.device.sync('good');
      // A real payment takes the place of the write-off. 4000 of it go to the repair and 500
      // become credit.
      await pay(counter, 4500);
      expect(await counter.read(cases, caseId)).toMatchObject({ paidTotal: 4000, balance: 0 });
    },
    ['cash 4500', 'null 4000'],
    500,
  ],
  [
    'somebody pays a debt that was given up before the repair comes back, and one hears of it afterwards',
    'delivered',
    async ({ counter, bench, money, comeBack, pay, refundAll }) => {
      await money.writeOff(caseId, 4000, 'Introuvable', newId());
      await bench.device.sync('good');
      await pay(bench, 4000);
      await comeBack();
      // The bench goes first, so that the counter fetches its payment in the same round. The 4000
      // settle the old debt, and the counter then finds nothing to give back.
      for (const { device } of [bench, counter]) await device.sync('good');
      await refundAll(counter);
    },
    ['cash 4000', 'null 4000'],
    0,
  ],
  [
    'one is paid before the other hands over with a debt, gives that up, and the repair comes back',
    'ready_for_pickup',
    async ({ counter, bench, money, comeBack, pay, refundAll }) => {
      await pay(bench, 4000);
      await counter.act((tx) => handOverCase(tx, { caseId, leavesDebt: true, today: '2026-01-01' }));
      await money.writeOff(caseId, 4000, 'Introuvable', newId());
      // The handover and the write-off both happened without knowledge of the 4000 paid at the
      // bench. That payment still belongs to the old debt, so the cancellation below must not
      // return it.
      await comeBack();
      for (const { device } of [bench, counter]) await device.sync('good');
      await refundAll(counter);
    },
    ['cash 4000', 'null 4000'],
    0,
  ],
])('accounts for every dinar when %s', async (_, status, day, moved, credit) => {
  const shop = await openShop(status);
  await day(shop);
  const { counter, bench, customerId } = shop;
  // The bench syncs twice: first to send its own changes, then to fetch what the counter sent
  // after it.
  for (const { device } of [bench, counter, bench]) await device.sync('good');
  for (const place of [counter, bench]) {
    const booked = (await place.all(payments)).map(({ method, amount }) => `${method} ${amount}`);
    // Sorted as text, so the expected lists follow that order, with a minus sign before digits. A
    // write-off has no method and appears as null.
    expect(booked.sort()).toEqual(moved);
    expect((await place.read(customers, customerId)).creditCache).toBe(credit);
    expect(await unbalancedMoney(place.device.database)).toEqual([]);
  }
});

it('counts a card payment to the day and the session that it was made in, whatever the clock of its device shows', async () => {
  const { counter, bench, pay } = await openShop('delivered');
  const sessionId = await counter.act((tx) => openRegister(tx, { openingFloat: 0, currency }));
  // The clock of the bench runs a day ahead, so an uncorrected time would lie after the counter's
  // present.
  bench.device.ahead = DAY;
  const paymentId = await pay(bench, 4000, 'card_tpe');
  // The payment must arrive before the register is closed, or the totals of the session would be
  // taken without it.
  await bench.device.sync('good');
  await counter.act((tx) => closeRegister(tx, { sessionId, countedCash: 0 }));
  expect((await counter.read(payments, paymentId)).receivedAt).toBeLessThan(counter.now());
  expect((await counter.read(cashSessions, sessionId)).totalsByMethod).toBe('{"card_tpe":4000}');
});

it('explains cash that was missing from a count once the other device tells whom it was given back to', async () => {
  const { counter, bench, pay, refundAll } = await openShop('pending');
  const sessionId = await counter.act((tx) => openRegister(tx, { openingFloat: 0, currency }));
  await pay(counter, 2000);
  for (const { device } of [counter, bench]) await device.sync('good');
  await refundAll(bench);
  const closing = { sessionId, countedCash: 0, note: 'Il manque 2000' };
  await counter.act((tx) => closeRegister(tx, closing));
  // The counter expects the 2000 it took in but counts 0, as the bench has not yet reported its
  // refund.
  expect((await counter.read(cashSessions, sessionId)).difference).toBe(-2000);
  for (const { device } of [bench, counter]) await device.sync('good');
  // The late refund lowers the expected cash to 0, so the difference of the closed session is
  // worked out anew.
  expect((await counter.read(cashSessions, sessionId)).difference).toBe(0);
});
