/*
 * Checks how `sharesOf` divides an amount, with negative amounts and with negative, zero or no
 * weights.
 */
import { expect, it } from 'vitest';
import { sharesOf } from './closed-cycles.ts';

it.each([
  [100, [1, 1, 1], [34, 33, 33]],
  [-100, [1, 1, 1], [-34, -33, -33]],
  [500, [0, 0], [500, 0]],
  [500, [-5, 5], [0, 500]],
  [500, [], []],
])('divides %i by the weights %j', (billed, weights, shares) => {
  expect(sharesOf(billed, weights)).toEqual(shares);
});
