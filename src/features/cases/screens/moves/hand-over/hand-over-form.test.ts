/*
 * Holds `feesOf` to its rule: an emptied amount falls back to the stored fee and drops out, while
 * a change to 0 is kept.
 */
import { expect, it } from 'vitest';
import { feesOf } from './hand-over-form.ts';

it('names only the diagnosis fees that somebody has typed: a colleague may have taken another meanwhile', () => {
  const fees = [
    { id: 'untouched', stored: 0, amount: 0 },
    { id: 'emptied', stored: 800, amount: undefined },
    { id: 'waived', stored: 800, amount: 0 },
    { id: 'charged', stored: 0, amount: 500 },
  ];
  expect([...feesOf({ fees })]).toEqual([
    ['waived', 0],
    ['charged', 500],
  ]);
});
