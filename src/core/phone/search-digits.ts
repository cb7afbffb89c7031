import { toLatinDigits } from '#core/l10n/digits.ts';

/**
 * How to search phone numbers for a typed text: `begins` compares with the start of the international number, `ends` with the
 * end of the national one. Undefined if the text cannot be part of a number.
 */
export function phoneSearch(text: string): { begins: string; ends: string } | undefined {
  if (/[^\d\s+().\-٠-٩]/.test(text)) return undefined;
  const ends = toLatinDigits(text).replace(/\D/g, '');
  if (ends.length < 2) return undefined;
  if (ends.startsWith('00')) return { begins: ends.slice(2), ends };
  return { begins: ends.replace(/^0/, '213'), ends };
}
