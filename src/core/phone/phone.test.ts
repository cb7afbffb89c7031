/*
 * Checks how typed numbers are stored and shown, and that unrecognised text is left alone.
 */
import { expect, it } from 'vitest';
import { formatPhone, storedPhone } from './phone.ts';

it.each([
  ['0555 12 34 56', '+213555123456', '0555 12 34 56'],
  ['+213 555 12 34 56', '+213555123456', '0555 12 34 56'],
  ['00 213 555-12-34-56', '+213555123456', '0555 12 34 56'],
  ['٠٥٥٥١٢٣٤٥٦', '+213555123456', '0555 12 34 56'],
  ['۰۵۵۵۱۲۳۴۵۶', '+213555123456', '0555 12 34 56'],
  ['\u20660555 12 34 56\u2069', '+213555123456', '0555 12 34 56'],
  ['021 23 45 67', '+21321234567', '021 23 45 67'],
  ['+33 612345678', '+33612345678', '+33 6 12 34 56 78'],
  ['+442079460958', '+442079460958', '+44 20 7946 0958'],
])('recognises %s', (text, international, shown) => {
  expect(storedPhone(text)).toBe(international);
  expect(formatPhone(text, { bare: true })).toBe(shown);
});

// Each breaks a rule of its country's pattern or has no known prefix. In `+213 0555 12 34 56` the
// 0 stays after the country code, so the national part `0555123456` does not match.
it.each([
  '555123456',
  '0123456789',
  '+213 0555 12 34 56',
  '213555123456',
  '+33 012345678',
  '+1 212 555 0100',
  '0555+123456',
  '',
])('leaves %j as it was typed', (text) => {
  expect(storedPhone(text)).toBeUndefined();
  // Without `bare`, even an empty text is wrapped in the isolating characters.
  expect(formatPhone(text)).toBe(`\u2066${text}\u2069`);
});
