/*
 * Checks how far prices and discounts fall below the list, and whether a role may give that much.
 */
import { expect, it } from 'vitest';
import { isReductionAllowed, reductionOf } from './reduction.ts';

const article = { qty: 1, unitPrice: 350_000, listPrice: 350_000 };
const work = { qty: 1, unitPrice: 100_000, listPrice: null };

it.each<[string, Parameters<typeof reductionOf>, number]>([
  ['nothing', [[article, work], [0]], 0],
  ['a typed price', [[{ ...article, unitPrice: 100 }], []], 349_900],
  ['a typed price for each of ten pieces', [[{ ...article, qty: 10, unitPrice: 340_000 }], []], 100_000],
  [
    'a price above the list, which makes up for nothing',
    [[{ ...article, unitPrice: 400_000 }, work], [1]],
    1,
  ],
  ['a discount on a discount', [[article], [35_000, 31_500]], 66_499],
])('counts as given: %s', (_, given, off) => {
  // Each discount after the first is allowed one centime of rounding: 35,000 + 31,500 - 1 is
  // 66,499. A price above the list raises `listed` too, so it offsets no discount.
  expect(reductionOf(...given).off).toBe(off);
});

it.each([
  ['5 % at the limit', { listed: 350_000, off: 17_500 }, undefined, true],
  ['more', { listed: 350_000, off: 17_501 }, undefined, false],
  ['what a colleague gave', { listed: 350_000, off: 70_000 }, { listed: 350_000, off: 70_000 }, true],
  ['the same 20 % of less', { listed: 995, off: 199 }, { listed: 350_000, off: 70_000 }, true],
  ['all of what cost nothing before', { listed: 350_000, off: 350_000 }, { listed: 0, off: 0 }, false],
  ['the same amount off one piece of ten', { listed: 35, off: 35 }, { listed: 350, off: 35 }, false],
])('lets a role with 5 % give %s: %#', (_, given, before, isAllowed) => {
  // The limit is 500 basis points. For one piece of ten, 34 × 350 exceeds 35 × 35, so the earlier
  // reduction does not cover it.
  expect(isReductionAllowed(given, 500, before)).toBe(isAllowed);
});
