import { cleanedText } from './cleaned-text.ts';

const folded: Readonly<Record<string, string>> = {
  أ: 'ا',
  إ: 'ا',
  آ: 'ا',
  ة: 'ه',
  ى: 'ي',
  œ: 'oe',
  æ: 'ae',
  ...lettersFor({ a: 'àáâãäå', c: 'ç', e: 'èéêë', i: 'ìíîï', n: 'ñ', o: 'òóôõö', u: 'ùúûü', y: 'ýÿ' }),
};

/** A name in the form in which it is searched: without case, accents, Arabic vowel signs, and the letters that people mix up. */
export function normaliseSearchName(name: string): string {
  const letters = Array.from(cleanedText(name).toLowerCase(), (letter) => folded[letter] ?? letter).join('');
  return letters
    .replace(/[\u064b-\u065f\u0670\u0640]/g, '')
    .replace(/\s+/g, ' ')
    .trim();
}

function lettersFor(accented: Readonly<Record<string, string>>): Record<string, string> {
  return Object.fromEntries(
    Object.entries(accented).flatMap(([plain, forms]) => Array.from(forms, (form) => [form, plain])),
  );
}
