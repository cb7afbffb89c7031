/*
 * Checks the texts that `formatMoney` writes, first bare in a table, then with the marks that hold
 * an amount together inside Arabic text.
 */
import { describe, expect, it } from 'vitest';
import type { Language } from '#core/l10n/text.ts';
import type { Currency } from './currency.ts';
import { formatMoney } from './format-money.ts';

// In the expected texts _ stands for the narrow space between thousands.
const spaced = (text: string) => text.replaceAll('_', '\u202f');

describe('formatMoney', () => {
  // Rounding goes by the size of an amount, so -150 becomes -2 just as 150 becomes 2. What rounds
  // to zero loses its sign: -49 is `0 DA`.
  it.each<[number, Language, Currency, string]>([
    [150, 'fr', 'DZD', '2 DA'],
    [149, 'fr', 'DZD', '1 DA'],
    [-150, 'fr', 'DZD', '-2 DA'],
    [-49, 'fr', 'DZD', '0 DA'],
    [123_456_789, 'fr', 'DZD', '1_234_568 DA'],
    [123_456_789, 'ar', 'DZD', '1_234_568 د.ج'],
    [123_456_789, 'en', 'DZD', '1,234,568 DA'],
    [100_000, 'fr', 'DZD', '1_000 DA'],
    [99_900, 'fr', 'DZD', '999 DA'],
    [-5, 'en', 'EUR', '-€0.05'],
    [123_450, 'fr', 'EUR', '1_234,50 €'],
    [123_450, 'ar', 'USD', '1_234,50 $'],
  ])('writes %d centimes in %s and %s as %s', (centimes, language, currency, text) => {
    expect(formatMoney(centimes, language, currency, { bare: true })).toBe(spaced(text));
  });

  it('keeps its order inside Arabic, and takes Arabic digits there only', () => {
    // Without `bare`, Arabic amounts stand between U+2066 and U+2069, which isolate them as
    // left-to-right text.
    expect(formatMoney(250_000, 'ar')).toBe(spaced('\u20662_500\u00a0د.ج\u2069'));
    const options = { arabicDigits: true, bare: true };
    expect(formatMoney(250_000, 'ar', 'DZD', options)).toBe(spaced('٢_٥٠٠ د.ج'));
    // The option is given here too, but French keeps its own digits.
    expect(formatMoney(250_000, 'fr', 'DZD', options)).toBe(spaced('2_500 DA'));
    // A sign counts as a letter there, so that both are on the same side of the currency.
    expect(formatMoney(-5000, 'ar', 'DZD', { arabicDigits: true })).toBe('\u2066\u061c-٥٠\u00a0د.ج\u2069');
  });
});
