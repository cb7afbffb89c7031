/*
 * Runs parseAmount over typed and pasted texts under several sets of rules, then feeds it what
 * editableAmount and formatMoney write. Results are whole centimes, so `1 234` dinars is 123,400.
 * An empty field gives undefined and unreadable text gives 'invalid', and the two must stay apart.
 */
import { describe, expect, it } from 'vitest';
import { formatMoney } from './format-money.ts';
import { type AmountRules, editableAmount, parseAmount } from './parse-amount.ts';

describe('parseAmount', () => {
  const dinars: AmountRules = { language: 'fr', currency: 'DZD' };
  const euros: AmountRules = { language: 'fr', currency: 'EUR' };
  const english: AmountRules = { language: 'en', currency: 'EUR' };
  // With `centimes` set, dinars take a fraction: `0 5,5` is 550, while `1500,5` without it is
  // invalid.
  const plain: AmountRules = { ...dinars, plain: true, centimes: true };

  it.each<[string, AmountRules, ReturnType<typeof parseAmount>]>([
    ['1 234', dinars, 123_400],
    ['1\u00a0234', dinars, 123_400],
    ['١٢٣٤', dinars, 123_400],
    ['1٬234', dinars, 123_400],
    ['12,', dinars, 1_200],
    ['12,5', dinars, 'invalid'],
    ['-5', dinars, 'invalid'],
    ['abc', dinars, 'invalid'],
    ['۵', dinars, 'invalid'],
    ['', dinars, undefined],
    ['  ', dinars, undefined],
    ['.', dinars, 'invalid'],
    ['9999999999999', dinars, 999_999_999_999_900],
    ['10000000000000', dinars, 'invalid'],
    ['12٫50', euros, 1_250],
    ['12،50', euros, 1_250],
    ['12،5', dinars, 'invalid'],
    ['12,5', euros, 1_250],
    [',5', euros, 50],
    ['1,234', euros, 'invalid'],
    ['1.2.3', euros, 'invalid'],
    ['1,234.5', english, 123_450],
    ['1234.56', english, 123_456],
    ['1,23', english, 'invalid'],
    ['1,2345', english, 'invalid'],
    ['0 5,5', plain, 550],
    ['2500', plain, 250_000],
    ['1,5', { ...english, plain: true }, 150],
    ['0.015', plain, 'invalid'],
    ['2 500 د.ج', plain, 250_000],
    ['2 500 .', plain, 250_000],
    ['٢٥٫٥', plain, 2_550],
    ['\u20662\u202f500\u00a0DA\u2069', plain, 250_000],
    ['2500 DA 3000 DA', plain, 'invalid'],
    ['2500/3000', plain, 'invalid'],
    ['12a', plain, 'invalid'],
    ['DA', plain, undefined],
    ['1500,5', { ...dinars, plain: true }, 'invalid'],
  ])('reads %j by %j as %s', (text, rules, amount) => {
    // Thirteen digits are the limit, and times 100 they still fit a number exactly.
    expect(parseAmount(text, rules)).toBe(amount);
  });

  it('reads back what a field shows', () => {
    // Trailing zeros are dropped, so 250 is shown as `2.5`, and parseAmount pads that fraction
    // back to 50 centimes.
    const shown = [250_000, 250, 205, 5].map((centimes) => editableAmount(centimes, plain));
    expect(shown).toEqual(['2500', '2.5', '2.05', '0.05']);
    expect(shown.map((text) => parseAmount(text, plain))).toEqual([250_000, 250, 205, 5]);
    // The grouped form rounds 1500.50 dinars up, whereas the plain form below cuts the centimes
    // off.
    expect(editableAmount(150_050, dinars)).toBe('1\u202f501');
    expect(editableAmount(150_050, { ...dinars, plain: true })).toBe('1500');
    expect(editableAmount(150_050, { ...euros, plain: true })).toBe('1500.50');
  });

  it('reads back what formatMoney writes', () => {
    for (const language of ['fr', 'en', 'ar'] as const) {
      for (const currency of ['DZD', 'EUR', 'USD'] as const) {
        // The amount must be a multiple of 100, because dinars are read without centimes.
        expect(parseAmount(formatMoney(123_456_700, language, currency), { language, currency })).toBe(
          123_456_700,
        );
      }
    }
  });
});
