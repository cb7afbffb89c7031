/*
 * Checks that `mulDiv` rounds halves away from zero whatever the signs, and stays exact where the
 * product exceeds 2^53.
 */
import { expect, it } from 'vitest';
import { mulDiv } from './mul-div.ts';

it.each([
  [999, 1_000, 10_000, 100],
  [995, 1_000, 10_000, 100],
  [994, 1_000, 10_000, 99],
  [-995, 1_000, 10_000, -100],
  [5, -1, -2, 3],
  [0, 1_900, 10_000, 0],
  [900_719_925_474_099, 10_000, 10_000, 900_719_925_474_099],
])('mulDiv: %d × %d ÷ %d = %d', (a, b, divisor, result) => {
  expect(mulDiv(a, b, divisor)).toBe(result);
});
