import { toLatinDigits } from '#core/l10n/digits.ts';
import { cleanedText } from './cleaned-text.ts';
import { normaliseSearchName } from './search-name.ts';

/**
 * What one person writes into a name or a number and another leaves out: `M'hamed`, `Aït-Ahmed`, `35 209900 176148 1`. The
 * hyphen is last, as patterns take it for a range elsewhere.
 */
export const dividers = " '’./\u00a0-";

/** Vowel signs and lengthened lines, which few people type. */
export const arabicMarks = '\u0640\u064b\u064c\u064d\u064e\u064f\u0650\u0651\u0652\u0670';

const unspoken = new RegExp(`[${arabicMarks}]`, 'g');
const dividing = /[-'’./\s]/g;

/**
 * The words that somebody searches for, in small letters and without dividers. A number in groups is one word.
 *
 *     typedWords("M'hamed 0555 12 34") // ['mhamed', '05551234']
 */
export function typedWords(search: string): string[] {
  return toLatinDigits(cleanedText(search))
    .toLowerCase()
    .replace(unspoken, '')
    .replace(/(?<=\d)[-'’./\s]+(?=\d)/g, '')
    .split(/\s+/)
    .map((word) => word.replace(dividing, ''))
    .filter(Boolean);
}

/** Whether a text that is at hand contains each typed word. For stored rows there is `contains`. */
export function hasTyped(text: string, search: string): boolean {
  const whole = normaliseSearchName(toLatinDigits(text)).replace(dividing, '');
  return typedWords(search).every((word) => whole.includes(normaliseSearchName(word)));
}
