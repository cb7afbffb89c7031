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

export function writeFigure(text: string, language: Language, options: FigureOptions = {}): string {
  const figure = options.arabicDigits && language === 'ar' ? toArabicDigits(text) : text;
  return options.bare ? figure : isolate(figure.replaceAll(' ', UNBROKEN_SPACE));
}
