/*
 * Pins the arithmetic of quote totals on one shared quote with two devices and a counter line. The
 * first test compares the whole result, and the table after it changes one or two inputs at a time
 * and compares only the figures that matter.
 */
import { expect, it } from 'vitest';
import { computeQuoteTotals, type QuoteContent } from './quote-totals.ts';

const line = { qty: 1, unitPrice: 0, unitCost: 0, discountAmount: 0, taxRateBp: 0 };
const none = { discountAmount: 0, discountPercentBp: null };

/**
 * The subtotal is 600,000 + 94,500 + 99,999 = 794,499. The 5% discount of 39,725 leaves 754,774,
 * which rounds to 754,800 in steps of 100.
 */
const quote: QuoteContent = {
  devices: [
    {
      ...none,
      laborPrice: 150_000,
      taxRateBp: 1900,
      lines: [{ ...line, unitPrice: 450_000, unitCost: 300_000 }],
    },
    {
      laborPrice: 80_000,
      taxRateBp: 1900,
      discountAmount: 0,
      discountPercentBp: 1000,
      lines: [{ ...line, qty: 2, unitPrice: 12_500, unitCost: 5000 }],
    },
  ],
  counterLines: [{ ...line, qty: 3, unitPrice: 33_333, unitCost: 20_000, taxRateBp: 900 }],
  discountAmount: 0,
  discountPercentBp: 500,
  pricesIncludeTax: true,
  taxEnabled: true,
  roundTo: 100,
};

it('adds up devices, lines and discounts, and finds the tax in prices that include it', () => {
  // The margin leaves out tax and cost: 754,800 - 113,186 - 370,000 = 271,614.
  expect(computeQuoteTotals(quote)).toEqual({
    devices: [
      { lineTotals: [450_000], gross: 600_000, discount: 0, subtotal: 600_000 },
      { lineTotals: [25_000], gross: 105_000, discount: 10_500, subtotal: 94_500 },
    ],
    counterLineTotals: [99_999],
    subtotal: 794_499,
    discount: 39_725,
    taxLines: [
      { rateBp: 1900, base: 554_433, tax: 105_342 },
      { rateBp: 900, base: 87_155, tax: 7844 },
    ],
    taxTotal: 113_186,
    roundingAdjustment: 26,
    total: 754_800,
    costTotal: 370_000,
    margin: 271_614,
  });
});

// With tax added on top, 754,774 + 133,907 = 888,681, which rounds up by 19.
it.each([
  [
    'adds the tax to prices without it',
    { pricesIncludeTax: false },
    { taxTotal: 133_907, total: 888_700, roundingAdjustment: 19 },
  ],
  ['charges no tax', { taxEnabled: false }, { taxLines: [], taxTotal: 0, total: 754_800 }],
  [
    'never takes off more than the price',
    { discountAmount: 999_999, discountPercentBp: null },
    { discount: 794_499, total: 0 },
  ],
  ['keeps every centime', { roundTo: 1 }, { total: 754_774, roundingAdjustment: 0 }],
])('%s', (_, change, expected) => {
  expect(computeQuoteTotals({ ...quote, ...change })).toMatchObject(expected);
});
