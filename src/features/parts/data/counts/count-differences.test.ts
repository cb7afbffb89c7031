/*
 * Checks which lines count as differences and when their total value is withheld.
 */
import { expect, it } from 'vitest';
import { countDifferences } from './count-differences.ts';
import type { CountLine } from './open-count.ts';

const line = (expectedQty: number, countedQty: number, unitCost: number | null) =>
  ({ expectedQty, countedQty, unitCost }) as CountLine;

it('says what the pieces too many and too few are worth, to those who may know', () => {
  const lines = [line(1, 4, 1000), line(3, 2, 500), line(2, 2, 900)];
  // 3 × 1000 − 1 × 500 = 2500; the line with 2 of 2 drops out.
  expect(countDifferences(lines)).toEqual({ lines: lines.slice(0, 2), value: 2500 });
  expect(countDifferences([...lines, line(1, 4, null)]).value).toBeUndefined();
});
