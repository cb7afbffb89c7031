import { toArabicDigits } from './digits.ts';
import { isolate } from './isolate.ts';
import type { Language } from './text.ts';

/** How a date, an amount or a number is formatted. */
export interface FigureOptions {
  /** Uses Arabic digits if the language is Arabic. */
  readonly arabicDigits?: boolean;
  /** Leaves out the direction marks, for files and for fields that only hold the figure. */
  readonly bare?: boolean;
}

/** Keeps prices and phone numbers on one line. */
const UNBROKEN_SPACE = '\u00a0';
/** Counts as an Arabic letter. Without it, a sign after Arabic digits would end up on their other side. */
const ARABIC_MARK = '\u061c';

export function writeFigure(text: string, language: Language, options: FigureOptions = {}): string {
  const isArabic = options.arabicDigits && language === 'ar';
  const figure = isArabic ? toArabicDigits(text) : text;
  if (options.bare) return figure;
  const signed = isArabic ? figure.replace(/^[-+]/, `${ARABIC_MARK}$&`) : figure;
  return isolate(signed.replaceAll(' ', UNBROKEN_SPACE));
}
