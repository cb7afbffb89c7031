/*
 * Checks that ids made with one fixed time are valid, distinct and sorted in order of creation.
 */
import { expect, it } from 'vitest';
import { isValidId, newId } from './new-id.ts';

it('keeps the order of rows that are made in one millisecond', () => {
  // The counter starts at 2047 at most, so 1999 further steps end at 4046, below its cap of 4095.
  const ids = Array.from({ length: 2000 }, () => newId(1_767_225_600_000));
  expect(ids.toSorted()).toEqual(ids);
  expect(new Set(ids).size).toBe(ids.length);
  expect(ids.every(isValidId)).toBe(true);
});
