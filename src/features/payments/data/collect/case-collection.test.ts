/*
 * Checks the arithmetic and the rules of collecting a payment for a repair, in centimes and
 * without a database. The cases start from one typed payment of 10,000 and one open repair that
 * owes exactly that, and each row changes only the fields it is about. They cover how a payment is
 * completed, which problems are reported, the quick amounts and the sums left afterwards.
 */
import { expect, it } from 'vitest';
import type { CaseBalance } from '../case-balance.ts';
import { paymentSettingsOf } from '../payment-settings.ts';
import { sumsAfter } from './agreed-bill.ts';
import { type CaseCollection, checkCollection, completeCollection } from './case-collection.ts';
import { quickAmounts } from './quick-amounts.ts';

const typed: CaseCollection = {
  amount: 10_000,
  method: 'cash',
  type: undefined,
  reference: '',
  note: '',
  agreedOverpayment: 0,
};
const noLoss = { givenUp: 0, stillPayable: 0 };
/**
 * The cast allows leaving out fields that these calculations do not read. `paidTotal` is one of
 * them, so the cases for `sumsAfter` have to add it.
 */
const inProgress = { balance: 10_000, ...noLoss, beforeAgreement: false, isClosed: false } as CaseBalance;
const loss = { givenUp: 4000, stillPayable: 4000 };
const closed = { ...inProgress, isClosed: true };
const settings = paymentSettingsOf({ 'tax.stamp_duty_enabled': true }, 'DZD');

it.each<[string, Partial<CaseCollection>, Partial<CaseBalance>, object]>([
  ['a part', { amount: 6000 }, {}, { type: 'partial', overpayment: 0 }],
  ['all', {}, {}, { type: 'final', overpayment: 0, stampDuty: 100 }],
  ['more than is owed', { amount: 15_000 }, {}, { type: 'final', overpayment: 5000 }],
  [
    'before the customer agrees',
    {},
    { beforeAgreement: true, balance: 0 },
    { type: 'deposit', overpayment: 0 },
  ],
  ['after the end', {}, { isClosed: true, balance: 0 }, { type: 'partial', overpayment: 0 }],
  ['all but what was written off', {}, { isClosed: true, ...loss }, { type: 'final', overpayment: 0 }],
  ['by card', { method: 'card_tpe' }, {}, { method: 'card_tpe', stampDuty: 0 }],
])('knows what %s is', (_, change, repair, expected) => {
  const terms = { repair: { ...inProgress, ...repair }, credit: 0, settings };
  expect(completeCollection({ ...typed, ...change }, terms)).toMatchObject(expected);
});

it('offers credit for what the repair can use of it', () => {
  const offered = (repair: CaseBalance, credit: number) =>
    completeCollection(typed, { repair, credit, settings }).methods.includes('customer_credit');
  expect(offered(inProgress, 0)).toBe(false);
  expect(offered({ ...closed, balance: 0 }, 30_000)).toBe(false);
  expect(offered(closed, 30_000)).toBe(true);
  const byCredit = { ...typed, amount: 11_000, method: 'customer_credit' } as const;
  // 11,000 is more than the 10,000 owed. With a credit of 30,000 the debt is the limit, but with
  // 10,500 the credit itself falls short, and that message goes first.
  const refusalWith = (credit: number) =>
    checkCollection(byCredit, { repair: closed, credit, settings }).amount;
  expect(refusalWith(30_000)).toMatchObject({ fr: expect.stringContaining('reste dû') });
  expect(refusalWith(10_500)).toMatchObject({ fr: expect.stringContaining('avoir disponible') });
  // An open repair may take credit beyond its balance, so the amount passes. The extra 1000 is
  // reported under `agreedOverpayment` instead.
  expect(checkCollection(byCredit, { repair: inProgress, credit: 30_000, settings }).amount).toBeUndefined();
});

it.each<[keyof CaseCollection, Partial<CaseCollection>]>([
  ['reference', { method: 'cheque', reference: ' ' }],
  ['agreedOverpayment', { amount: 10_100 }],
  ['agreedOverpayment', { amount: 10_100, agreedOverpayment: 50 }],
  ['method', { method: 'customer_credit' }],
  ['amount', { amount: undefined }],
  ['amount', { amount: 0 }],
])('asks for the %s in %j', (field, change) => {
  const problems = checkCollection({ ...typed, ...change }, { repair: inProgress, credit: 0, settings });
  // The result has a key for every field, with undefined where nothing is wrong, so the keys must
  // be filtered before comparing. This also proves that no second field complains.
  expect(Object.keys(problems).filter((name) => problems[name as keyof CaseCollection])).toEqual([field]);
});

it.each([
  [45_000, [45_000, 22_500, 100_000, 200_000, 500_000]],
  [200_000, [200_000, 100_000, 500_000]],
  [100, [100, 100_000, 200_000, 500_000]],
  [0, [100_000, 200_000, 500_000]],
])('proposes for a balance of %i centimes %j', (balance, amounts) => {
  // Order matters here, since the first of two equal amounts is kept: half of 100 is 50, which
  // rounds up to 100 and is dropped as a duplicate of the balance.
  expect(quickAmounts(balance).map(({ amount }) => amount)).toEqual(amounts);
});

it.each([
  [{}, 6000, { paid: 6000, givenUp: 0, balance: 4000 }],
  [{ ...loss, paidTotal: 4000 }, 10_000, { paid: 10_000, givenUp: 4000, balance: 0 }],
  [{ ...loss, paidTotal: 4000 }, 15_000, { paid: 15_000, givenUp: 0, balance: -1000 }],
  [{ givenUp: 4000, paidTotal: 4000 }, 15_000, { paid: 15_000, givenUp: 4000, balance: -5000 }],
])('knows of %j what is left after %i', (change, amount, sums) => {
  // In the third row, 15,000 covers the balance of 10,000, then 4000 of the excess settles the
  // written-off part, which leaves -1000. The fourth has nothing `stillPayable`, so the whole 5000
  // stays in excess.
  expect(sumsAfter({ ...inProgress, paidTotal: 0, ...change }, amount)).toEqual(sums);
});
