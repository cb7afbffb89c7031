import type { SecretType } from '#core/codes/devices.ts';
import { textLimits } from '#core/data/text-limits.ts';

/**
 * Whether a code of this type can unlock a device. A pattern is written as its dots in order, `1-2-5-8`, with at least
 * four dots and none twice.
 */
export function isValidUnlockSecret(type: SecretType, value: string): boolean {
  if (value.length < 1 || value.length > textLimits.device.secret) return false;
  if (type !== 'pattern') return true;
  return /^[1-9](-[1-9]){3,8}$/.test(value) && new Set(patternDots(value)).size === patternDots(value).length;
}

/** The dots of a pattern, numbered 1 to 9 from the top left, in the order they are joined. */
export function patternDots(pattern: string): number[] {
  return pattern.split('-').filter(Boolean).map(Number);
}
