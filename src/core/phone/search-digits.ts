import { dividers } from '#core/data/typed-words.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';

interface PhoneSearch {
  /** Compares with the start of the international number. */
  readonly begins: string;
  /** Compares with the end of the national one. */
  readonly ends: string;
  /** Is part of the number. One from abroad may be typed as it is dialled there: `06 12 34 56 78`. */
  readonly part: string;
}

const notInNumber = new RegExp(`[^\\d\\s٠-٩+)${dividers}]`);

/** How to search phone numbers for a typed text. Undefined if the text cannot be part of a number. */
export function phoneSearch(text: string): PhoneSearch | undefined {
  if (notInNumber.test(text)) return undefined;
  // `+213 (0)555 12 34 56`: the 0 is not dialled after the country code.
  const ends = toLatinDigits(text)
    .replace(/\D/g, '')
    .replace(/^((?:00)?(?:213|33|44))0(?=\d{8})/, '$1');
  if (ends.length < 2) return undefined;
  // Without its 0, a short beginning would be part of far too many numbers.
  const part = ends.length < 5 ? ends : ends.replace(/^00?/, '').slice(-9);
  if (ends.startsWith('00')) return { begins: ends.slice(2), ends, part };
  return { begins: ends.replace(/^0/, '213'), ends, part };
}
