/*
 * Tries patterns around the limits of four and nine dots, with a repeated dot and a dot 0, and
 * other codes by length alone.
 */
import { expect, it } from 'vitest';
import { isValidUnlockSecret } from './unlock-secret.ts';

it.each([
  ['pattern', '1-2-3', false],
  ['pattern', '1-2-3-6', true],
  ['pattern', '1-2-3-6-5-4-7-8-9', true],
  ['pattern', '1-2-5-2', false],
  ['pattern', '0-1-2-3', false],
  ['pattern', '1-2-3-4-5-6-7-8-9-1', false],
  ['pin', '0'.repeat(64), true],
  ['password', 'x'.repeat(65), false],
] as const)('a %s of %s', (type, value, isValid) => {
  expect(isValidUnlockSecret(type, value)).toBe(isValid);
});
