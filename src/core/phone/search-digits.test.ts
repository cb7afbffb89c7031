/*
 * Checks which digits a typed text is searched by, or that it is not searched at all.
 */
import { expect, it } from 'vitest';
import { phoneSearch } from './search-digits.ts';

// `0555 12` has six digits, so `part` loses its 0. `٠٥ ٥٥` has only four and keeps it. A single
// digit is too short to search for.
it.each([
  ['0555 12', { begins: '21355512', ends: '055512', part: '55512' }],
  ['0555/12', { begins: '21355512', ends: '055512', part: '55512' }],
  ['٠٥ ٥٥', { begins: '213555', ends: '0555', part: '0555' }],
  ['+213 (555)', { begins: '213555', ends: '213555', part: '213555' }],
  ['00213555', { begins: '213555', ends: '00213555', part: '213555' }],
  ['4567', { begins: '4567', ends: '4567', part: '4567' }],
  ['06 12 34 56 78', { begins: '213612345678', ends: '0612345678', part: '612345678' }],
  ['5', undefined],
  ['Jean-Paul', undefined],
])('looks for %s as %o', (text, expected) => {
  expect(phoneSearch(text)).toEqual(expected);
});
