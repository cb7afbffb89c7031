/*
 * Checks that leftover centimes go to the earliest of equal weights, and that zero weights receive
 * nothing.
 */
import { expect, it } from 'vitest';
import { spreadProportionally } from './spread-proportionally.ts';

it.each([
  [100, [1, 1, 1], [34, 33, 33]],
  [2, [5, 5, 5], [1, 1, 0]],
  [10, [0, 0], [0, 0]],
])('spreads %i over %j', (amount, weights, shares) => {
  expect(spreadProportionally(amount, weights)).toEqual(shares);
});
