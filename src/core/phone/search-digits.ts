import { toLatinDigits } from '#core/l10n/digits.ts';

/**
 * What to look for among phone numbers when somebody types this: how the international digits may begin, and how the
 * national ones may end. Nothing when it cannot be a number.
 */
export function phoneSearch(text: string): { begins: string; ends: string } | undefined {
  if (/[^\d\s+().\-٠-٩]/.test(text)) return undefined;
  const ends = toLatinDigits(text).replace(/\D/g, '');
  if (ends.length < 2) return undefined;
  if (ends.startsWith('00')) return { begins: ends.slice(2), ends };
  return { begins: ends.replace(/^0/, '213'), ends };
}
