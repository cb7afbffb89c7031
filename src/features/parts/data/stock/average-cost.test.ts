import { expect, it } from 'vitest';
import { averageCostAfter } from './average-cost.ts';

it.each([
  [4, 1000, 6, 1300, 1180],
  [3, 1000, 4, 1001, 1001],
  [-3, 800, 5, 1000, 1000],
  [2, null, 2, 700, 700],
  // The value of all pieces together is too large for an exact number.
  [1_000_000, 99_999_999_999_999, 1_000_000, 99_999_999_999_996, 99_999_999_999_998],
])('weighs %i pieces at %i with %i at %i', (qty, averageCost, received, unitCost, expected) => {
  expect(averageCostAfter({ qty, averageCost }, { qty: received, unitCost })).toBe(expected);
});
