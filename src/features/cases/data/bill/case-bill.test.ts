import { expect, it } from 'vitest';
import { billableAmount, billOf } from './case-bill.ts';

const device = { decision: 'accepted', agreedPrice: 8000, diagnosisFee: 500 } as const;

it.each([
  [{}, null, 8000],
  [{}, 'actual', 9000],
  [{}, 'higher', 9000],
  [{}, 'lower', 8000],
  [{ agreedPrice: null }, null, 9000],
  [{ decision: 'pending' }, null, 0],
  [{ decision: 'refused' }, 'actual', 500],
  [{ decision: 'not_repairable' }, null, 500],
] as const)('bills a device %j in mode %s with %i', (change, mode, amount) => {
  expect(billableAmount({ ...device, ...change }, 9000, mode)).toBe(amount);
});

const repair = { extraFees: 1000, storageFee: 0, discountAmount: 0, discountPercentBp: null };
const repaired = { amount: 11_900, taxRateBp: 1900, isRepaired: true };
const plain = { taxEnabled: false, pricesIncludeTax: true, roundTotalTo: 1 };

it.each([
  ['adds the fees', {}, [repaired], {}, { billedTotal: 12_900, taxTotal: 0 }],
  [
    'asks no fees of a refused device',
    {},
    [{ ...repaired, amount: 500, isRepaired: false }],
    {},
    { billedTotal: 500 },
  ],
  ['takes off a discount', { discountPercentBp: 1000 }, [repaired], {}, { billedTotal: 11_610 }],
  [
    'rounds to whole dinars',
    { extraFees: 1030 },
    [repaired],
    { roundTotalTo: 100 },
    { billedTotal: 12_900, roundingAdjustment: -30 },
  ],
  [
    'finds the tax in its prices',
    {},
    [repaired],
    { taxEnabled: true },
    { taxes: [1900], billedTotal: 12_900 },
  ],
  [
    'adds the tax to what is left after the discount',
    { extraFees: 0, discountAmount: 1900 },
    [repaired],
    { taxEnabled: true, pricesIncludeTax: false },
    { taxes: [1900], billedTotal: 11_900 },
  ],
  [
    'leaves the tax as it was invoiced when the device comes back',
    { extraFees: 0, discountAmount: 1900 },
    [
      { ...repaired, invoicedTax: 1900 },
      { ...repaired, amount: 2000 },
    ],
    { taxEnabled: true, pricesIncludeTax: false },
    { taxes: [1900, 380], billedTotal: 14_280 },
  ],
])('%s', (_, change, devices, options, expected) => {
  expect(billOf({ ...repair, ...change }, devices, { ...plain, ...options })).toMatchObject(expected);
});
