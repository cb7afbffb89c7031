/*
 * Runs the check digit test on 15-digit numbers and on serials that it must let through.
 */
import { expect, it } from 'vitest';
import { isMistypedImei } from './imei.ts';

// The first number sums to 60 and passes. With a last digit of 9 it gives 61, with 3 and 7 swapped
// 65.
it.each([
  ['490154203237518', false],
  [' 49 015420 323751 8 ', false],
  ['490154203237519', true],
  ['490154203273518', true],
  ['49015420323751', false],
  ['4901542032375190', false],
  ['C02XK1ABJGH5AAA', false],
  ['٤٩٠١٥٤٢٠٣٢٣٧٥١٩', false],
])('checks the digits of %s', (serial, isMistyped) => {
  expect(isMistypedImei(serial)).toBe(isMistyped);
});
