/*
 * Checks that a surplus uses up write-offs before it becomes credit: of 3000, the first 2000
 * cancel the write-off and 1000 remain.
 */
import { expect, it } from 'vitest';
import { creditFrom } from './surplus.ts';

const shares = [
  { type: 'write_off', amount: 2000 },
  { type: 'final', amount: 4000 },
] as const;

it.each([
  ['nothing where all was owed', -500, 0],
  ['nothing of a debt that was written off', 1000, 0],
  ['what was paid beyond that', 3000, 1000],
])('promises a customer %s as credit', (_, surplus, credit) => {
  expect(creditFrom(shares, surplus)).toBe(credit);
});
