/*
 * Records payments for repairs in a test database and reads back what they did to the repair, the
 * customer and the credit. Most tests put in a repair with `addCase`, pay with `pay` and then
 * check the stored rows or the reading functions. Others write payments directly, to set up states
 * that `recordCasePayment` would not produce by itself. The database and the writer are made anew
 * before each test, and all tests share one customer.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { someRow } from '#core/db/test-database.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { readCaseBalance, readCustomerMoney } from './case-balance.ts';
import { readCustomerCredit } from './customer-credit.ts';
import { listCasePayments } from './list-payments.ts';
import { readPaymentDetail } from './payment-detail.ts';
import { type CasePayment, NothingToPay, recordCasePayment } from './record-case-payment.ts';
import { unallocatedAmount } from './reversal.ts';

let db: Database;
let writer: SyncWriter;

const addCase = (id: string, change: object = {}) =>
  db.run(someRow(cases, { id, customerId: 'amel', ...change }));

/**
 * The id is the same unless a test changes it, and `recordCasePayment` writes nothing for an id
 * that it already knows. A second payment therefore needs its own id.
 */
const pay = (caseId: string, change: Partial<CasePayment> = {}) =>
  writer.transaction((tx) =>
    recordCasePayment(tx, { id: 'p', caseId, amount: 5000, method: 'cash', type: 'partial', ...change }),
  );

beforeEach(async () => {
  // The clock stands at 7, which becomes the `receivedAt` of each payment made through the writer.
  ({ db, writer } = testWriter({ now: 7 }));
  await db.run(someRow(customers, { id: 'amel', name: 'Amel', balanceCache: 3000, creditCache: 9000 }));
});

// A payment of 5000 meets four repairs. The delivered one takes the 3000 it still costs and leaves
// 2000 as credit, while the cancelled one takes nothing and gets no allocation. Money paid in
// lowers what the customer owes from 3000 to -2000. Paying from credit brings no new money, so
// that figure stays at 3000.
it.each([
  ['an open repair all of it', { balance: 0 }, {}, { used: 5000, balance: -5000, owed: -2000 }],
  [
    'a closed one what it still costs',
    { status: 'delivered', balance: 3000 },
    {},
    { used: 3000, balance: 0, owed: -2000 },
  ],
  ['a cancelled one nothing', { status: 'cancelled' }, {}, { used: undefined, balance: 0, owed: -2000 }],
  [
    'a repair paid from the credit too',
    { balance: 8000 },
    { method: 'customer_credit' },
    { used: 5000, balance: 3000, owed: 3000 },
  ],
] as const)('gives %s', async (_, repair, payment, expected) => {
  await addCase('c', repair);
  await pay('c', payment);
  const detail = await readPaymentDetail(db, { tenantId: 'shop' }, 'p');
  const { openCases, credit } = await readCustomerMoney(db, { tenantId: 'shop' }, 'amel');
  expect(detail).toMatchObject({ number: 'PAY-00-000001', amount: 5000, receivedAt: 7 });
  expect(detail?.allocations[0]?.amount).toBe(expected.used);
  expect(detail?.caseBalance?.balance).toBe(expected.balance);
  expect((await db.first(sql`SELECT * FROM ${customers}`, customers))?.balanceCache).toBe(expected.owed);
  // Only a repair with something left to pay is open here: one that is overpaid at -5000 is not.
  expect(openCases).toHaveLength(expected.balance > 0 ? 1 : 0);
  // This credit is worked out from the payments and not from `creditCache`, which starts at 9000.
  // Spending credit that no payment here brought in gives 0, not -5000.
  expect(credit).toBe('method' in payment ? 0 : 5000 - (expected.used ?? 0));
});

it('names a repair once that gave some of its payment back', async () => {
  await addCase('c');
  await pay('c');
  // A negative allocation gives 2000 back from the same repair. The detail adds both up, 5000 -
  // 2000 = 3000, instead of naming the repair twice.
  await db.run(someRow(paymentAllocations, { id: 'back', paymentId: 'p', caseId: 'c', amount: -2000 }));
  const detail = await readPaymentDetail(db, { tenantId: 'shop' }, 'p');
  expect(detail?.allocations).toMatchObject([{ caseId: 'c', amount: 3000 }]);
});

it('counts as spent what paid for a sale on credit', async () => {
  const paid = { customerId: 'amel', type: 'partial', receivedAt: 7 } as const;
  await db.batch([
    someRow(sales, { id: 's', number: 'VTE-000001', customerId: 'amel', total: 2000 }),
    someRow(payments, { ...paid, id: 'p', number: '1', method: 'cash', amount: 5000 }),
    someRow(payments, {
      ...paid,
      id: 'of-it',
      number: '2',
      method: 'customer_credit',
      amount: 2000,
      saleId: 's',
    }),
  ]);
  const detail = await readPaymentDetail(db, { tenantId: 'shop' }, 'p');
  expect(detail?.settledSales).toEqual([{ number: 'VTE-000001', amount: 2000 }]);
  // No repair used the payment, but the sale took 2000 of its 5000.
  expect(unallocatedAmount(detail!)).toBe(3000);
  // Members of another branch have the payment, and not the sale.
  await db.run(sql`DELETE FROM ${sales}`);
  // The amount comes from the credit payment, which is still there, so only the number of the sale
  // is lost.
  const elsewhere = await readPaymentDetail(db, { tenantId: 'shop' }, 'p');
  expect(elsewhere?.settledSales).toEqual([{ number: null, amount: 2000 }]);
  expect(unallocatedAmount(elsewhere!)).toBe(3000);
});

it('takes from the credit only what a repair that is over still costs', async () => {
  await addCase('c', { status: 'delivered', balance: 3000 });
  // The payment asks for 5000 but is recorded as 3000. Cash would be kept whole with the rest as
  // credit, but credit that is not needed simply stays unspent: 9000 - 3000 = 6000.
  await pay('c', { method: 'customer_credit' });
  expect(await readPaymentDetail(db, { tenantId: 'shop' }, 'p')).toMatchObject({
    amount: 3000,
    allocations: [{ amount: 3000 }],
  });
  expect((await db.first(sql`SELECT * FROM ${customers}`, customers))?.creditCache).toBe(6000);
  // With the id of the first payment this would return its number and not throw.
  await expect(pay('c', { id: 'again', method: 'customer_credit' })).rejects.toThrow(NothingToPay);
});

it('knows as credit what no repair has used, less what was spent of it anywhere', async () => {
  const paid = { customerId: 'amel', type: 'final' } as const;
  await db.batch([
    someRow(payments, { ...paid, id: '1', number: '1', method: 'cash', amount: 5000 }),
    someRow(payments, { ...paid, id: '2', number: '2', method: 'cash', amount: 700, saleId: 's' }),
    someRow(payments, {
      ...paid,
      id: '3',
      number: '3',
      method: 'customer_credit',
      amount: 2000,
      saleId: 's',
      receivedAt: 2,
    }),
  ]);
  // The 700 was paid for a sale and is never credit. That leaves 5000, less the 2000 spent.
  expect((await readCustomerMoney(db, { tenantId: 'shop' }, 'amel')).credit).toBe(3000);
  // The receipt of the first payment shows the credit at that time.
  expect(await readCustomerCredit(db, { tenantId: 'shop' }, 'amel', 1)).toBe(5000);
});

it('counts money once that is entered twice, and keeps that of a sample to this device', async () => {
  await addCase('c', { isDemo: true });
  // Both calls carry the same id, as when a form is saved twice.
  await Promise.all([pay('c'), pay('c')]);
  expect(await db.all(sql`SELECT * FROM ${payments}`, payments)).toHaveLength(1);
  // The payment is stored, yet nothing waits in the outbox to be sent.
  expect(await db.all(sql`SELECT * FROM ${outboxOps}`, outboxOps)).toEqual([]);
});

it('takes a deposit until the customer has answered in the current cycle', async () => {
  const device = { caseId: 'c', itemIndex: 1, labelCode: 'x', reportedProblem: 'Écran' };
  await addCase('c', { status: 'inspected', currentCycleId: 'second' });
  const isBefore = async () => (await readCaseBalance(db, { tenantId: 'shop' }, 'c'))?.beforeAgreement;
  // This answer belongs to the first cycle, while the repair is in the second, so it does not
  // count.
  await db.run(someRow(caseItems, { ...device, id: 'a', caseCycleId: 'first', decision: 'accepted' }));
  expect(await isBefore()).toBe(true);
  // A device that cannot be repaired leaves no price to accept, so it counts as answered.
  await db.run(someRow(caseItems, { ...device, id: 'b', caseCycleId: 'second', decision: 'not_repairable' }));
  expect(await isBefore()).toBe(false);
  // The price of another device is still to be accepted.
  await db.run(someRow(caseItems, { ...device, id: 'c', caseCycleId: 'second', decision: 'pending' }));
  expect(await isBefore()).toBe(true);
  // The pending device is still there: one accepted device in the current cycle is enough to end
  // the time for deposits.
  await db.run(someRow(caseItems, { ...device, id: 'd', caseCycleId: 'second', decision: 'accepted' }));
  expect(await isBefore()).toBe(false);
});

it('names the visit that a payment was made on', async () => {
  await addCase('c', { reference: 'MNT-1', currentCycle: 3 });
  // The visits open at 10, 20 and 30.
  for (const number of [1, 2, 3]) {
    await db.run(someRow(caseCycles, { id: `${number}`, caseId: 'c', number, openedAt: number * 10 }));
  }
  for (const receivedAt of [9, 10, 20, 35]) {
    const payment = { caseId: 'c', type: 'partial', amount: 1, receivedAt } as const;
    await db.run(someRow(payments, { id: `p${receivedAt}`, ...payment }));
  }
  // The last payment comes first: 35 falls in the third visit, and 20 in the second, which opens
  // at that very moment. The first visit has no suffix, and a payment made at 9, before any visit,
  // is named like it.
  const listed = await listCasePayments(db, { tenantId: 'shop' }, 'c');
  expect(listed.map(({ caseReference }) => caseReference)).toEqual([
    'MNT-1-R2',
    'MNT-1-R1',
    'MNT-1',
    'MNT-1',
  ]);
});
