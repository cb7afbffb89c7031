import { timingSafeEqual } from 'node:crypto';

/** Compares a secret in constant time, so that timing does not reveal where the first difference is. */
export function sameText(given: string, expected: string): boolean {
  const a = Buffer.from(given);
  const b = Buffer.from(expected);
  return a.length === b.length && timingSafeEqual(a, b);
}
