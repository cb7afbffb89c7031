/*
 * Checks how billOf combines one device's price with fees, discount, tax and rounding.
 */
import { expect, it } from 'vitest';
import { billOf } from './visit-bill.ts';

const besides = { fees: 1000, discountAmount: 0, discountPercentBp: null };
/**
 * A step of 1 leaves the total unrounded.
 */
const plain = { taxEnabled: false, pricesIncludeTax: true, roundTotalTo: 1 };
const added = { taxEnabled: true, pricesIncludeTax: false };

it.each([
  ['adds the fees', {}, {}, { total: 12_900 }],
  ['takes off a discount', { discountPercentBp: 1000 }, {}, { total: 11_610, discount: 1290 }],
  ['rounds to whole dinars', { fees: 1030 }, { roundTotalTo: 100 }, { total: 12_900, rounding: -30 }],
  ['finds the tax in its prices', {}, { taxEnabled: true }, { taxes: [1900], total: 12_900 }],
  [
    'adds the tax to what is left after the discount',
    { fees: 0, discountAmount: 1900 },
    added,
    { taxes: [1900], total: 11_900 },
  ],
])('%s', (_, change, terms, expected) => {
  // At 19 %, 11,900 contains 1900 of tax. In the last case the discount leaves 10,000, and 1900 of
  // tax brings it back to 11,900.
  const devices = [{ amount: 11_900, taxRateBp: 1900 }];
  expect(billOf(devices, { ...besides, ...change }, { ...plain, ...terms })).toMatchObject(expected);
});
