/*
 * Tests how amounts, quantities and percentages are written and read, and the rounding beneath
 * them. Amounts are whole centimes and percentages whole basis points. The parsers give three
 * kinds of result: a number, undefined for an empty text, and `'invalid'` for one that they cannot
 * read. Two tests feed written texts back into `parseAmount`, so a change to one side has to suit
 * the other.
 */
import { describe, expect, it } from 'vitest';
import type { Language } from '#core/l10n/text.ts';
import { type Currency, currencyOf } from './currency.ts';
import { formatMoney } from './format-money.ts';
import { mulDiv } from './mul-div.ts';
import { type AmountRules, editableAmount, parseAmount } from './parse-amount.ts';
import { formatPercent, parsePercent, percentOf } from './percent.ts';
import { formatQuantity, parseQuantity } from './quantity.ts';

// In the expected texts _ stands for the narrow space between thousands.
const spaced = (text: string) => text.replaceAll('_', '\u202f');

describe('formatMoney', () => {
  // The rows on either side of a limit belong together: 149 and 150 for rounding, 99_900 and
  // 100_000 for the first space between thousands.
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
    expect(formatMoney(250_000, 'ar')).toBe(spaced('\u20662_500 د.ج\u2069'));
    const options = { arabicDigits: true, bare: true };
    expect(formatMoney(250_000, 'ar', 'DZD', options)).toBe(spaced('٢_٥٠٠ د.ج'));
    expect(formatMoney(250_000, 'fr', 'DZD', options)).toBe(spaced('2_500 DA'));
  });
});

describe('parseAmount', () => {
  const dinars: AmountRules = { language: 'fr', currency: 'DZD' };
  const euros: AmountRules = { language: 'fr', currency: 'EUR' };
  const english: AmountRules = { language: 'en', currency: 'EUR' };
  // The spread keeps French and dinars. `centimes` lets dinars have decimals, which the rules
  // above refuse: `12,5` is invalid there.
  const plain: AmountRules = { ...dinars, plain: true, centimes: true };

  // The language decides what a comma is. In French `1,234` has three decimals and is invalid; in
  // English `1,234.5` has a thousands mark, and `1,23` is invalid as its group is too short. With
  // `plain`, comma and point both start the decimals, even in English, but Arabic digits and a
  // point at either end are refused. Thirteen digits are the most that dinars take here, far more
  // than `HIGHEST_AMOUNT`.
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
    ['2500.', plain, 'invalid'],
    ['.5', plain, 'invalid'],
    ['٢٥', plain, 'invalid'],
    ['1500,5', { ...dinars, plain: true }, 'invalid'],
  ])('reads %j by %j as %s', (text, rules, amount) => {
    expect(parseAmount(text, rules)).toBe(amount);
  });

  it('reads back what a field shows', () => {
    // Closing zeros are dropped, but not those between: 250 becomes `2.5`, and 205 becomes `2.05`.
    const shown = [250_000, 250, 205, 5].map((centimes) => editableAmount(centimes, plain));
    expect(shown).toEqual(['2500', '2.5', '2.05', '0.05']);
    expect(shown.map((text) => parseAmount(text, plain))).toEqual([250_000, 250, 205, 5]);
    expect(editableAmount(150_050, dinars)).toBe(spaced('1_501'));
    // Plain dinars without `centimes` are cut to 1500, whereas the field in the line above rounds
    // the same amount up to 1 501.
    expect(editableAmount(150_050, { ...dinars, plain: true })).toBe('1500');
  });

  it('reads back what formatMoney writes', () => {
    for (const language of ['fr', 'en', 'ar'] as const) {
      for (const currency of ['DZD', 'EUR', 'USD'] as const) {
        // The amount has no centimes, as dinars would lose them to rounding. It is not written
        // bare, so the parser also has to cope with currency symbols and the marks around Arabic.
        expect(parseAmount(formatMoney(123_456_700, language, currency), { language, currency })).toBe(
          123_456_700,
        );
      }
    }
  });
});

// 995 × 1 000 ÷ 10 000 is 99.5 and becomes 100, while 99.4 becomes 99. Two negative factors cancel
// out: -5 ÷ -2 is 2.5, so 3. The last product is beyond what a number holds exactly, and would
// show a calculation without bigint.
it.each([
  [999, 1_000, 10_000, 100],
  [995, 1_000, 10_000, 100],
  [994, 1_000, 10_000, 99],
  [-995, 1_000, 10_000, -100],
  [5, -1, -2, 3],
  [0, 1_900, 10_000, 0],
  [900_719_925_474_099, 10_000, 10_000, 900_719_925_474_099],
])('mulDiv: %d × %d ÷ %d = %d', (a, b, divisor, result) => {
  expect(mulDiv(a, b, divisor)).toBe(result);
});

describe('formatQuantity', () => {
  // Without `decimals` there are at most three, and no needless zeros; with 2 there are exactly
  // two. -0.0004 rounds to zero and loses its sign.
  it.each<[number, Language, number | undefined, string]>([
    [2, 'fr', undefined, '2'],
    [1234.5678, 'fr', undefined, '1_234,568'],
    [1234.5678, 'en', undefined, '1,234.568'],
    [-0.0004, 'fr', undefined, '0'],
    [-1.5, 'fr', undefined, '-1,5'],
    [3, 'fr', 2, '3,00'],
  ])('writes %d in %s with %s decimals as %s', (value, language, decimals, text) => {
    // Leaves `decimals` out altogether where the row has none, instead of passing undefined.
    expect(formatQuantity(value, language, { bare: true, ...(decimals && { decimals }) })).toBe(spaced(text));
  });
});

// Quantities are read as whole numbers, so `1.5` is refused although `formatQuantity` can write
// decimals.
it.each([
  ['12', 12],
  ['1 000', 1_000],
  ['٣', 3],
  ['', undefined],
  ['1.5', 'invalid'],
  ['-2', 'invalid'],
])('parseQuantity reads %j as %s', (text, quantity) => {
  expect(parseQuantity(text)).toBe(quantity);
});

it('parseQuantity takes a sign only where one is meant', () => {
  expect([' -2 ', '+3'].map((text) => parseQuantity(text, { signed: true }))).toEqual([-2, 3]);
});

describe('percentages', () => {
  // 12.125 % are 1 212.5 basis points, and the half is rounded up to 1 213. `1e2` is refused,
  // though `Number` would read it as 100.
  it.each([
    ['12,5', 1_250],
    ['12.125', 1_213],
    ['19 %', 1_900],
    ['٥٫٥', 550],
    ['', undefined],
    ['-1', 'invalid'],
    ['1e2', 'invalid'],
  ])('reads %j as %s basis points', (text, basisPoints) => {
    expect(parsePercent(text)).toBe(basisPoints);
  });

  it('takes its share of an amount and is written in the language', () => {
    // 10 % of 999 centimes are 99.9, rounded to 100.
    expect(percentOf(999, 1_000)).toBe(100);
    expect(formatPercent(1_250, 'fr', { bare: true })).toBe('12,5 %');
    expect(formatPercent(1_250, 'en', { bare: true })).toBe('12.5%');
  });
});

// `GBP` is a real currency, but not one of `currencies`, so it is treated like null.
it('reads a currency in any letters, and takes dinars for one it does not know', () => {
  expect(['eur', 'USD', 'GBP', null].map(currencyOf)).toEqual(['EUR', 'USD', 'DZD', 'DZD']);
});
