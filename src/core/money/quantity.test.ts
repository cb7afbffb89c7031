/*
 * Checks how quantities are written for a language, and how typed whole numbers are read back.
 */
import { describe, expect, it } from 'vitest';
import type { Language } from '#core/l10n/text.ts';
import { formatQuantity, parseQuantity } from './quantity.ts';

// In the expected texts _ stands for the narrow space between thousands.
const spaced = (text: string) => text.replaceAll('_', '\u202f');

describe('formatQuantity', () => {
  it.each<[number, Language, number | undefined, string]>([
    [2, 'fr', undefined, '2'],
    [1234.5678, 'fr', undefined, '1_234,568'],
    [1234.5678, 'en', undefined, '1,234.568'],
    [-0.0004, 'fr', undefined, '0'],
    [-1.5, 'fr', undefined, '-1,5'],
    [3, 'fr', 2, '3,00'],
  ])('writes %d in %s with %s decimals as %s', (value, language, decimals, text) => {
    // A value that rounds to zero loses its minus, so -0.0004 is `0`; a given number of decimals
    // is filled up, as in `3,00`.
    expect(formatQuantity(value, language, { bare: true, decimals })).toBe(spaced(text));
  });
});

it.each([
  ['12', 12],
  ['1 000', 1_000],
  ['٣', 3],
  ['', undefined],
  ['1.5', 'invalid'],
  ['-2', 'invalid'],
])('parseQuantity reads %j as %s', (text, quantity) => {
  // Spaces go before the pattern is tested, but a point stays and makes `1.5` invalid.
  expect(parseQuantity(text)).toBe(quantity);
});

it('parseQuantity takes a sign only where one is meant', () => {
  // Without `signed`, `-2` is invalid, as the cases above show.
  expect([' -2 ', '+3'].map((text) => parseQuantity(text, { signed: true }))).toEqual([-2, 3]);
});
