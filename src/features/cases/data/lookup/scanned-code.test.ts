/*
 * Runs `readScannedCode` on typed and scanned codes; each row names only the fields that it
 * compares.
 */
import { expect, it } from 'vitest';
import { readScannedCode } from './scanned-code.ts';

/**
 * Its 22 characters lie within the 16 to 64 that a link's token may have.
 */
const token = '0123456789abcdefABCDEF';

// `2024` is too long for a middle group, which holds two or three characters.
it.each([
  [' mnt-000123 ', { reference: 'MNT-000123' }],
  ['\u2066MNT-000123\u2069', { reference: 'MNT-000123' }],
  ['MNT-٠٠٠١٢٣', { reference: 'MNT-000123' }],
  ['MNT-AB1-000123-R2-03', { reference: 'MNT-AB1-000123-R2' }],
  ['MNT-07-07-000001-1', { reference: 'MNT-07-07-000001' }],
  ['MNT-2024-000123', { text: 'MNT-2024-000123' }],
  ['MNT-00012', { text: 'MNT-00012' }],
  [`https://suivi.example/t/${token}/`, { token }],
  [`https://suivi.example/t/${token}?x=1`, { text: `https://suivi.example/t/${token}?x=1` }],
  ['https://suivi.example/t/abc', { text: 'https://suivi.example/t/abc' }],
])('reads %s', (scanned, expected) => {
  expect(readScannedCode(scanned)).toMatchObject(expected);
});
