/*
 * Draws the modules as bars and reads them back, so encoder and reader must agree on every text.
 */
import { expect, it } from 'vitest';
import { readBars } from '#printing/testing/read-bars.ts';
import { barcodeModules } from './code-128.ts';

it.each([
  'MNT-000123-1',
  'MNT-000123-R1-10',
  '12345678',
  '1234567',
  'A12',
  'AB1234',
  '1234AB12345678C',
  '~ "$%',
])('writes %s so that a scanner reads it', async (text) => {
  const modules = barcodeModules(text);
  const bars = modules.flatMap((isBlack, x) => (isBlack ? [{ x: 3 * x, y: 0, width: 3, height: 60 }] : []));
  expect(await readBars(bars, 3 * modules.length, 60)).toEqual([text]);
});

it('spends half the room on digits, and none on what has no barcode', () => {
  // Thirteen symbols of 11 modules and an end of 13: start, `MNT-`, switch, three pairs, switch
  // back, `-1`, checksum.
  expect(barcodeModules('MNT-000123-1')).toHaveLength(156);
  expect(barcodeModules('إصلاح')).toEqual([]);
});
