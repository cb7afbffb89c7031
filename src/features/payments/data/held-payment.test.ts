/*
 * Checks how much of a payment the shop still holds after refunds, reversals and spent credit.
 * Each case is a short history of payments, written to a fresh database with the amounts that
 * repairs used. `readHeldPayment` is then asked about the first payment, and its held amount and
 * the total owed again are compared with the expected pair.
 */
import { expect, it } from 'vitest';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { readRow } from '#core/db/read-rows.ts';
import type { PartialRow } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { readHeldPayment } from './held-payment.ts';

/** A payment with the amounts that repairs have used. Each test lists its payments in the order of time. */
type Moved = PartialRow<typeof payments> & {
  readonly amount: number;
  /**
   * Amounts by repair id, each stored as an allocation. What they leave of a payment on account is
   * credit.
   */
  readonly shares?: Readonly<Record<string, number>>;
};

/**
 * No repair uses it, so all 3000 become credit.
 */
const onAccount: Moved = { amount: 3000 };
const deposit: Moved = { amount: 4000, shares: { screen: 4000 } };
const byCredit = { method: 'customer_credit' } as const;
/**
 * Money going out is negative, in the payment as well as in its share. Without a repair, the
 * refund has no share and so comes out of the customer's credit.
 */
const refund = (amount: number, caseId?: string, method: PaymentMethod = 'cash'): Moved => ({
  amount: -amount,
  type: 'refund',
  method,
  ...(caseId && { shares: { [caseId]: -amount } }),
});

// The numbers are what is held and how much of that is owed again. Take the 3000 of credit that
// paid 2000 for a repair, of which 1500 was refunded: 1000 is unspent, and the repair has 500 left
// to lose, so 1500 is held and 500 owed again. Where 2000 was handed out by cheque, 1000 is
// unspent and the 2000 are owed again, so all 3000 are held.
it.each<[string, number, number, readonly Moved[]]>([
  ['a payment that nobody touched', 4000, 0, [deposit]],
  ['one of which some was given back', 2500, 0, [deposit, refund(1500, 'screen')]],
  ['one of which some was given back in another way', 4000, 0, [deposit, refund(1500, 'screen', 'cheque')]],
  ['one that was given back', 0, 0, [deposit, refund(4000, 'screen')]],
  ['one that was reversed', 0, 0, [{ ...deposit, isReversed: true }]],
  [
    'one of two for a repair, of which one was given back',
    4000,
    0,
    [deposit, deposit, refund(4000, 'screen')],
  ],
  [
    'a debt that was given up beside it',
    0,
    0,
    [deposit, refund(4000, 'screen'), { ...deposit, type: 'write_off' }],
  ],
  ['credit', 3000, 0, [onAccount]],
  ['credit that was given back', 1000, 0, [onAccount, refund(2000)]],
  ['credit that was handed out in another way', 3000, 2000, [onAccount, refund(2000, undefined, 'cheque')]],
  [
    'credit that was handed out in another way, which is owed already',
    1000,
    0,
    [
      onAccount,
      { amount: -2000, type: 'reversal', shares: { screen: -2000 }, ...byCredit },
      refund(2000),
      refund(2000, undefined, 'cheque'),
    ],
  ],
  [
    'credit that paid for a repair',
    3000,
    2000,
    [onAccount, { amount: 2000, shares: { glass: 2000 }, ...byCredit }],
  ],
  [
    'credit that paid for a repair, which was refunded',
    1500,
    500,
    [onAccount, { amount: 2000, shares: { glass: 2000 }, ...byCredit }, refund(1500, 'glass')],
  ],
  [
    'credit that was spent beside other credit',
    3000,
    2000,
    [onAccount, { amount: 1000 }, { amount: 3000, shares: { glass: 3000 }, ...byCredit }],
  ],
  [
    'a payment that paid for the same repair twice',
    3500,
    1500,
    [
      { amount: 5000, shares: { screen: 2000 } },
      { amount: 3000, shares: { screen: 3000 }, ...byCredit },
      refund(1500, 'screen'),
    ],
  ],
  [
    'credit that paid at the counter, and was given back for a voided sale',
    3000,
    1000,
    [
      onAccount,
      { amount: 1000, saleId: 's', ...byCredit },
      { amount: 1500, saleId: 'voided', ...byCredit },
      { amount: -1500, saleId: 'voided', type: 'reversal', ...byCredit },
    ],
  ],
  [
    'spent credit that is owed already, as its own money was taken back',
    0,
    0,
    [
      { amount: 1000, shares: { screen: 1000 }, ...byCredit },
      { amount: -1000, type: 'reversal', shares: { screen: -1000 }, ...byCredit },
      deposit,
    ],
  ],
  ['what a sale was paid', 700, 0, [{ amount: 700, saleId: 's' }]],
  [
    'what a voided sale was paid',
    0,
    0,
    [
      { amount: 700, saleId: 's' },
      { amount: -700, saleId: 's', type: 'reversal' },
    ],
  ],
  ['a refund', -4000, 0, [refund(4000, 'screen'), deposit]],
])('holds of %s: %i, of which %i paid for something else', async (_, held, owedAgain, moved) => {
  const db = testDatabase();
  // `readHandedOut` needs a repair of the customer to charge credit to that was handed out in
  // another way. Without this row it would find none, and those cases would owe nothing again.
  await db.run(someRow(cases, { id: 'screen', customerId: 'amel' }));
  for (const [index, { shares = {}, ...payment }] of moved.entries()) {
    const id = String(index);
    // The position in the list serves as id and as time, so later entries are later payments. The
    // values of a case are spread after these and replace them.
    const usual = { customerId: 'amel', type: 'partial', method: 'cash', receivedAt: index } as const;
    await db.run(someRow(payments, { id, ...usual, ...payment }));
    for (const [caseId, amount] of Object.entries(shares)) {
      await db.run(someRow(paymentAllocations, { id: id + caseId, paymentId: id, caseId, amount }));
    }
  }
  // The first entry is the payment in question, and the others are what happened around it. So the
  // refund case lists the refund before the deposit.
  const payment = await readRow(db, payments, 'shop', '0');
  const found = await readHeldPayment(db, 'shop', payment!);
  // Only the total owed again is compared, not how it is split between repairs and sales.
  expect([found.amount, sumOf(found.owedAgain, ({ amount }) => amount)]).toEqual([held, owedAgain]);
});
