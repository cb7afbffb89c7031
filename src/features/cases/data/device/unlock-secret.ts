import type { SecretType } from '#core/codes/devices.ts';

export const LONGEST_SECRET = 64;

/**
 * Whether a device can be unlocked like this. A pattern is written as the dots in the order they are joined, `1-2-5-8`:
 * four at least, none twice.
 */
export function isValidUnlockSecret(type: SecretType, value: string): boolean {
  if (value.length < 1 || value.length > LONGEST_SECRET) return false;
  if (type !== 'pattern') return true;
  return /^[1-9](-[1-9]){3,8}$/.test(value) && new Set(patternDots(value)).size === patternDots(value).length;
}

/** The dots of a pattern, numbered 1 to 9 from the top left, in the order they are joined. */
export function patternDots(pattern: string): number[] {
  return pattern.split('-').filter(Boolean).map(Number);
}
