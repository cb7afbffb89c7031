import { toArabicDigits } from './digits.ts';
import { isolate } from './isolate.ts';
import type { Language } from './text.ts';

/** How a date, an amount or a number is written. */
export interface FigureOptions {
  /** Arabic digits, where the language is Arabic. */
  readonly arabicDigits?: boolean;
  /** Without the marks that keep a figure in order inside Arabic, for files and for what only holds the figure. */
  readonly bare?: boolean;
}

/** A price or a phone number never goes on in the next line. */
const UNBROKEN_SPACE = '\u00a0';
/** Before a sign it counts as an Arabic letter. Arabic digits would leave their sign on the far side of what follows them. */
const ARABIC_MARK = '\u061c';

export function writeFigure(text: string, language: Language, options: FigureOptions = {}): string {
  const isArabic = options.arabicDigits && language === 'ar';
  const figure = isArabic ? toArabicDigits(text) : text;
  if (options.bare) return figure;
  const signed = isArabic ? figure.replace(/^[-+]/, `${ARABIC_MARK}$&`) : figure;
  return isolate(signed.replaceAll(' ', UNBROKEN_SPACE));
}
