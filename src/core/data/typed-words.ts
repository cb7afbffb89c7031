import { toLatinDigits } from '#core/l10n/digits.ts';
import { cleanedText } from './cleaned-text.ts';
import { normaliseSearchName } from './search-name.ts';

/**
 * What one person writes into a name or a number and another leaves out or writes in another way: `M'hamed`, `Aït-Ahmed`,
 * `35 209900 176148 1`, `3,7 V`, `Karim (voisin)`. The hyphen is last, as patterns take it for a range elsewhere.
 */
export const dividers = " '’‘`´ʼ.,/_(\u00a0\u202f‑–-";

/** Vowel signs and lengthened lines, which few people type. */
export const arabicMarks = '\u0640\u064b\u064c\u064d\u064e\u064f\u0650\u0651\u0652\u0670';

/** The forms of each letter, beginning with the plain one. «ڤ» stands for a G, as in «بلڤاسم», or a V. */
export const spellings = [
  'aàâäáãå',
  'cç',
  'eéèêë',
  'iîïíì',
  'nñ',
  'oôöóòõ',
  'uùûüú',
  'yÿý',
  'اأإآ',
  'هة',
  'يىئی',
  'وؤ',
  'قڨڤ',
  'فڤ',
  'كک',
];

/** Enough of a page that somebody pasted by mistake: a search for all of it fails or takes very long. */
const MOST_CHARACTERS = 100;

const unspoken = new RegExp(`[${arabicMarks}]`, 'g');
const dividing = new RegExp(`[${dividers}]`, 'g');
const inNumber = new RegExp(`(?<=\\d)[${dividers}]+(?=\\d)`, 'g');

/**
 * The words that somebody searches for, in small letters and without dividers. A number in groups is one word, but beside a name
 * each figure says something of its own.
 *
 *     typedWords('35 209900 176148 1') // ['352099001761481']
 *     typedWords('iPhone 13 128') // ['iphone', '13', '128']
 */
export function typedWords(search: string): string[] {
  const text = toLatinDigits(cleanedText(search))
    .toLowerCase()
    .replace(unspoken, '')
    .slice(0, MOST_CHARACTERS);
  return (/\p{L}/u.test(text) ? text : text.replace(inNumber, ''))
    .split(/\s+/)
    .map((word) => word.replace(dividing, ''))
    .filter(Boolean);
}

/** Who types «البطارية» also means «بطارية», who types «شيماء» «شيما», and who types «عبد الرحمن» «عبد الرحمان». */
export function bareWord(word: string): string {
  return word.replace(/^ال(?=.{4})|(?<=.{3})ء$|(?<=رحم)ا?ن$/gu, '');
}

/** Whether a text that is at hand contains each typed word. For stored rows there is `contains`. */
export function hasTyped(text: string, search: string): boolean {
  const whole = plain(toLatinDigits(text)).replace(dividing, '');
  return typedWords(search).every((word) => whole.includes(plain(bareWord(word))));
}

function plain(text: string): string {
  const plainForm = (letter: string) => spellings.find((forms) => forms.includes(letter))?.[0] ?? letter;
  return Array.from(normaliseSearchName(text), plainForm).join('');
}
