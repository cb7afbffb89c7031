/*
 * Filters timed readings through one `RepeatedCodes`; A counts again at 2200 because B, at 2100,
 * has replaced it as the last code.
 */
import { expect, it } from 'vitest';
import { RepeatedCodes } from './repeated-codes.ts';

it('takes the same code once in two seconds, and another one at once', () => {
  const codes = new RepeatedCodes();
  const seen = [
    ['A', 0],
    ['A', 100],
    ['A', 1999],
    ['A', 2000],
    ['B', 2100],
    ['A', 2200],
    ['A', 2300],
  ] as const;
  expect(seen.filter(([code, at]) => codes.isNew(code, at)).map(([, at]) => at)).toEqual([
    0, 2000, 2100, 2200,
  ]);
});
