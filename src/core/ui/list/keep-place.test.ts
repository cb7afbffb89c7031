/*
 * Checks the new position of a row after a list of five has changed.
 */
import { expect, it } from 'vitest';
import { keepPlace } from './keep-place.ts';

const before = ['a', 'b', 'c', 'd', 'e'];

// Of a to e, only a and c remain in the sixth case: 2 * 2 < 5, hence undefined.
it.each([
  ['the same rows', 2, before, 2],
  ['a row came in above', 2, ['new', ...before], 3],
  ['the row itself moved up', 2, ['c', 'a', 'b', 'd', 'e'], 0],
  ['the row left: the next one', 2, ['a', 'b', 'd', 'e'], 2],
  ['the last rows left: the one before', 3, ['new', 'a', 'b', 'c'], 3],
  ['most rows left: another list', 2, ['c', 'x', 'y', 'z', 'a'], undefined],
  ['nothing is left', 2, [], undefined],
])('%s', (_case, index, after, expected) => {
  expect(keepPlace(before, index, after)).toBe(expected);
});
