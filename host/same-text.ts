import { timingSafeEqual } from 'node:crypto';

/** Compares a secret with what somebody gave for it, in the same time whatever the first difference. */
export function sameText(given: string, expected: string): boolean {
  const a = Buffer.from(given);
  const b = Buffer.from(expected);
  return a.length === b.length && timingSafeEqual(a, b);
}
