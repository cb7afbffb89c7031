/*
 * Checks that packing shrinks repeated values and that unpacking restores the rows exactly, even
 * after the trip through JSON.
 */
import { expect, it } from 'vitest';
import { packCall, unpackCall } from './packed-call.ts';

it.each([
  [
    'rows that share a value',
    [
      ['a', 1, null],
      ['b', 1, null],
    ],
  ],
  [
    'the same row twice',
    [
      ['a', true],
      ['a', true],
    ],
  ],
  ['a single row', [['a', 1]]],
  ['no values at all', [[], []]],
])('brings %s to the host as they are', (_what, runs) => {
  const call = { sql: 'INSERT', runs };
  // For equal or empty rows, the columns hold no lists, so only the count restores both.
  expect(unpackCall(JSON.parse(JSON.stringify(packCall(call))))).toEqual(call);
});

it('sends once what all rows have', () => {
  const runs = Array.from({ length: 100 }, (_, index) => ['the id of the shop', index]);
  expect(JSON.stringify(packCall({ sql: 'INSERT', runs })).match(/shop/g)).toHaveLength(1);
});
