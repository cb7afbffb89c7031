/*
 * Pins down how the text of spreadsheet cells becomes amounts, counts, dates, phone numbers and
 * wilayas. An expected `undefined` means that the text is not accepted, which the import then
 * reports instead of guessing.
 */
import { expect, it } from 'vitest';
import { decimalMarkOf, readAmount, readCount, readDate, readPhone, readPhones } from './read-values.ts';
import { readWilaya } from './wilayas.ts';

// One separator before three digits means thousands, unless the number starts with 0: `1.500`
// gives 150000 centimes, but `0.500` gives 50. `1234.5678` is rounded up from 123456.78.
it.each([
  ['1 500,50 DA', 150_050],
  ['12 000 D.A.', 1_200_000],
  ['1,500.50', 150_050],
  ['1.500,50', 150_050],
  ['1.500', 150_000],
  ['12,345,678', 1_234_567_800],
  ['0.500', 50],
  ['1234.5678', 123_457],
  ['١٥٠٠ دج', 150_000],
  ['-5', undefined],
  ['1.5.3', undefined],
  ['gratuit', undefined],
  ['1e5', undefined],
])('reads the amount %s', (text, centimes) => {
  expect(readAmount(text)).toBe(centimes);
});

it('reads what could be thousands as the other amounts of the file are written', () => {
  // `12,345` is among the amounts itself but shows no mark, as three digits follow its comma. Only
  // the added texts can decide.
  const read = (texts: readonly string[]) =>
    readAmount('12,345', decimalMarkOf(['12,345', 'gratuit', ...texts]));
  expect(read([])).toBe(1_234_500);
  expect(read(['1 500,50 DA', '1.500'])).toBe(1_235);
  expect(read(['0,500'])).toBe(1_235);
  expect(read(['1,500.50'])).toBe(1_234_500);
  // Two groups of three can only be thousands, even if the file's decimal mark is the comma.
  expect(readAmount('12,345,678', ',')).toBe(1_234_567_800);
});

// `12.500.000` is well formed but exceeds `MOST_PIECES`. `5,0` loses its empty decimals, while
// `2,5` is not a whole number.
it.each([
  ['1,000', undefined, 1000],
  ['1.000', ',', 1000],
  ['12.500.000', undefined, undefined],
  ['1 000,00', ',', 1000],
  // With amounts such as 12,50 in the same file, this could be one piece or a thousand.
  ['1,000', ',', undefined],
  ['5,0', ',', 5],
  ['2,5', ',', undefined],
  ['1.00.000', undefined, undefined],
] as const)('counts %s pieces in a file with the decimal mark %s', (text, decimalMark, count) => {
  expect(readCount(text, decimalMark)).toBe(count);
});

it.each([
  ['31/12/2025', '2025-12-31', undefined],
  ['1-2-26 9:05', '2026-02-01', '09:05'],
  ['2025-12-31T18:30:00', '2025-12-31', '18:30'],
  ['31/12/2025 00:00:00', '2025-12-31', undefined],
  ['٣١/١٢/٢٠٢٥', '2025-12-31', undefined],
  // The number of a day in Excel.
  ['46083', '2026-03-02', undefined],
  ['46083.5', '2026-03-02', '12:00'],
])('reads the date %s', (text, day, time) => {
  expect(readDate(text)).toEqual({ day, time });
});

// `Date` rolls 31 February over into March, which the comparison of month and day notices.
it.each(['12/31/2025', '31/02/2026', '31/12', 'hier', '1'])('takes %s for no date', (text) => {
  expect(readDate(text)).toBeUndefined();
});

it.each([
  ['555123456', '+213555123456'],
  ['213555123456', '+213555123456'],
  ['21234567', '+21321234567'],
  ['+213 (0) 555 12 34 56', '+213555123456'],
  ['5.55E+08', undefined],
  ['0555 12', undefined],
])('reads the number %s that went through a spreadsheet', (text, phone) => {
  expect(readPhone(text)).toBe(phone);
});

// The whole cell is tried as one number first, which keeps `0555/12/34/56` together. After a split
// every piece must be a number, so `57` spoils the last cell.
it('reads several numbers of one cell, and one that is parted alike', () => {
  expect(readPhones('0555 12 34 56 / 661123456')).toEqual(['+213555123456', '+213661123456']);
  expect(readPhones('0555 12 34 56 ou 0661123456')).toEqual(['+213555123456', '+213661123456']);
  expect(readPhones('0555123456-0661123456')).toEqual(['+213555123456', '+213661123456']);
  expect(readPhones('0555/12/34/56')).toEqual(['+213555123456']);
  expect(readPhones('0555123456 / 57')).toBeUndefined();
});

// Digits at the start decide without a look at the name. `59` is more than there are wilayas in
// the list.
it.each([
  ['16 - Alger', '16'],
  ['الجزائر', '16'],
  ['bejaia', '6'],
  ['Bordj Bou Arreridj', '34'],
  ['07', '7'],
  ['59', undefined],
  ['Paris', undefined],
])('finds the wilaya %s', (text, number) => {
  expect(readWilaya(text)).toBe(number);
});
