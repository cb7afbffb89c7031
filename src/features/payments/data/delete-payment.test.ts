/*
 * Checks that deleting a payment restores the figures of its repair and customer, and that it is
 * refused once the money was counted, moved or is too old. The first tests record a payment
 * through a test writer, delete it in a second transaction and compare the database. The last one
 * needs no database: it changes one deletable payment a little at a time and asks
 * `canDeletePayment`.
 */
import { expect, it } from 'vitest';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { someRow } from '#core/db/test-database.ts';
import { readReshapeTables } from '#core/sync/pull/reshape-tables.ts';
import { writeState } from '#core/sync/sync-state.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import { defaultZone } from '#core/time/zone.ts';
import { canDeletePayment, deletePayment, PaymentCounted } from './delete-payment.ts';
import { recordCasePayment } from './record-case-payment.ts';

it.each(['cash', 'customer_credit'] as const)('undoes all that a payment by %s did', async (method) => {
  const { db, writer } = testWriter();
  // The credit of 9000 stands only in the customer's row, with no payment behind it. The figures
  // can come back only because differences are applied to the stored totals; writing the local
  // sums would lose it.
  await db.run(someRow(customers, { id: 'amel', name: 'Amel', balanceCache: 3000, creditCache: 9000 }));
  await db.run(someRow(cases, { id: 'c', customerId: 'amel', balance: 8000 }));
  const figures = async () => {
    const repair = await db.first(sql`SELECT * FROM ${cases}`, cases);
    const customer = await db.first(sql`SELECT * FROM ${customers}`, customers);
    const { balanceCache, totalPaidCache, creditCache } = customer!;
    return [repair!.balance, repair!.paidTotal, balanceCache, totalPaidCache, creditCache];
  };
  const before = await figures();
  const payment = { id: 'p', caseId: 'c', amount: 5000, method, type: 'partial' } as const;
  await writer.transaction((tx) => recordCasePayment(tx, payment));
  // Without this check, the test would also pass if recording the payment had changed nothing.
  expect(await figures()).not.toEqual(before);
  const remove = () => writer.transaction((tx) => deletePayment(tx, { id: 'p', reason: 'Erreur' }));
  await remove();
  expect(await figures()).toEqual(before);
  // The deleted row no longer counts as present, so a second deletion fails before it could add
  // the amount to the repair's balance again.
  await expect(remove()).rejects.toThrow(RowMissing);
});

it('fetches figures again that the server sent before it could hear of the payment', async () => {
  const { db, writer } = testWriter();
  await db.run(someRow(customers, { id: 'amel' }));
  await db.run(someRow(cases, { id: 'c', customerId: 'amel', balance: 8000 }));
  // A pull at 0 is earlier than the payment, so nothing is fetched again; the largest number is
  // later than any payment. This order matters, because tables noted for fetching by one round
  // would still be there in the next.
  for (const [id, pulledAt] of [
    ['before', 0],
    ['since', Number.MAX_SAFE_INTEGER],
  ] as const) {
    const payment = { id, caseId: 'c', amount: 5000, method: 'cash', type: 'partial' } as const;
    await writer.transaction((tx) => recordCasePayment(tx, payment));
    await writeState(db, 'last_pull_at', pulledAt);
    await writer.transaction((tx) => deletePayment(tx, { id, reason: 'Erreur' }));
    expect(await readReshapeTables(db)).toEqual(id === 'since' ? ['cases', 'customers'] : []);
  }
});

it('refuses to delete a payment whose register was closed while somebody was asked for the reason', async () => {
  const { db, writer } = testWriter();
  await db.run(someRow(cases, { id: 'c', balance: 8000 }));
  await db.run(someRow(cashSessions, { id: 'today', status: 'open' }));
  const payment = { id: 'p', caseId: 'c', amount: 5000, method: 'cash', type: 'partial' } as const;
  await writer.transaction((tx) => recordCasePayment(tx, payment));
  // Closes the register behind the payment's back, between recording and deleting, so the check
  // inside the transaction has to notice it.
  await db.run(sql`UPDATE ${cashSessions} SET status = 'closed'`);
  const deletion = writer.transaction((tx) => deletePayment(tx, { id: 'p', reason: 'Erreur' }));
  await expect(deletion).rejects.toThrow(PaymentCounted);
  // The refusal comes before anything is written, so the repair keeps its 5000.
  expect(await db.first(sql`SELECT * FROM ${cases}`, cases)).toMatchObject({ paidTotal: 5000 });
});

// Half past midnight at the shop, and still the day before in London.
const now = Date.UTC(2026, 1, 28, 23, 30);
type Payment = Parameters<typeof canDeletePayment>[0];
/**
 * Holds exactly the payment's amount with nothing owed again or refunded, which is what
 * `isUntouched` asks for.
 */
const held = { amount: 5000, shares: [], owedAgain: [], isRefunded: false };
const ofToday: Payment = {
  receivedAt: now - 60_000,
  createdAt: now - 60_000,
  isReversed: false,
  reversal: undefined,
  type: 'final',
  isSessionClosed: false,
  gateway: null,
  method: 'cash',
  amount: 5000,
  held,
  saleId: null,
  customerId: null,
};

// Each case changes the deletable payment just enough to break or keep one rule. An hour before
// `now` is 23:30 of the previous day at the shop, though the same day in UTC, so it is refused. A
// sale's payment passes with a customer and fails without one.
it.each<[boolean, Partial<Payment>]>([
  [true, {}],
  [false, { receivedAt: now - DAY }],
  [false, { receivedAt: now - HOUR }],
  [false, { isSessionClosed: true }],
  [false, { isReversed: true }],
  [false, { type: 'reversal' }],
  [false, { method: 'stripe' }],
  [true, { saleId: 's', customerId: 'amel' }],
  [false, { saleId: 's' }],
  [false, { held: { ...held, amount: 4000 } }],
  [false, { held: { ...held, isRefunded: true } }],
  [false, { held: { ...held, owedAgain: [{ caseId: 'c', amount: 1000 }] } }],
])('lets a payment be deleted: %s, for one with %j', (expected, change) => {
  expect(canDeletePayment({ ...ofToday, ...change }, now, defaultZone)).toBe(expected);
});
