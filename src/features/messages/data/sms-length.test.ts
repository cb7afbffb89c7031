/*
 * Checks the SMS count around its limits: 160 basic letters fit into one SMS, but 307 exceed 2 ×
 * 153 = 306 and need three.
 */
import { expect, it } from 'vitest';
import { smsCount } from './sms-length.ts';

it.each([
  ['nothing', '', 0],
  ['160 letters', 'a'.repeat(160), 1],
  ['161 letters', 'a'.repeat(161), 2],
  ['307 letters', 'Ç'.repeat(307), 3],
  ['a euro sign, which takes two places', `${'a'.repeat(159)}€`, 2],
  ['70 Arabic letters', 'ج'.repeat(70), 1],
  ['an emoji, which takes two places', `${'a'.repeat(69)}😀`, 2],
  ['the small cedilla that the network does not know', 'ç'.repeat(135), 3],
])('counts %s', (_, text, count) => {
  expect(smsCount(text)).toBe(count);
});
