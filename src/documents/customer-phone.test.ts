/*
 * Checks how many digits stay visible at each length; expected spaces become no-break spaces, as
 * in the printed number.
 */
import { expect, it } from 'vitest';
import { customerPhone } from './customer-phone.ts';

it.each([
  ['+213555123456', '0555 •• •• 56'],
  ['1234567', '1234 • 67'],
  ['123456', '1234 56'],
  ['12345', '•••45'],
  ['1', '1'],
])('hides what is in the middle of %s', (phone, shown) => {
  expect(customerPhone(phone, { maskCustomerPhone: true })).toBe(shown.replaceAll(' ', '\u00a0'));
});
