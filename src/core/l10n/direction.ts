export type Direction = 'rtl' | 'ltr';

/** The letters of Arabic and its neighbours, as a range for regular expressions. */
export const arabicLetters = '\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufeff';

// The right-to-left mark counts as an Arabic letter.
const strongLetter = new RegExp(`[${arabicLetters}\u200f]|[A-Za-z\u00c0-\u00d6\u00d8-\u00f6\u00f8-\u024f]`);

/** The direction of the first letter. Digits and punctuation have none. */
export function firstStrongDirection(text: string): Direction | undefined {
  const letter = strongLetter.exec(text);
  if (!letter) return undefined;
  return letter[0] < '\u0590' ? 'ltr' : 'rtl';
}
