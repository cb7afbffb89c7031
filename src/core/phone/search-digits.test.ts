import { expect, it } from 'vitest';
import { phoneSearch } from './search-digits.ts';

it.each([
  ['0555 12', { begins: '21355512', ends: '055512' }],
  ['٠٥ ٥٥', { begins: '213555', ends: '0555' }],
  ['+213 (555)', { begins: '213555', ends: '213555' }],
  ['00213555', { begins: '213555', ends: '00213555' }],
  ['4567', { begins: '4567', ends: '4567' }],
  ['5', undefined],
  ['Jean-Paul', undefined],
])('looks for %s as %o', (text, expected) => {
  expect(phoneSearch(text)).toEqual(expected);
});
