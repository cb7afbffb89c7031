import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { Language } from '#core/l10n/text.ts';
import { writeFigure } from '#core/l10n/write-figure.ts';
import { mulDiv } from './mul-div.ts';
import { formatQuantity, type QuantityOptions } from './quantity.ts';
import type { TypedNumber } from './typed-number.ts';

// Percentages are whole numbers of basis points, hundredths of a percent: 19 % is 1900.

/** A percentage of an amount, with halves rounded away from zero. */
export function percentOf(centimes: number, basisPoints: number): number {
  return mulDiv(centimes, basisPoints, 10_000);
}

/** `1250` as `12,5 %`. */
export function formatPercent(
  basisPoints: number,
  language: Language,
  { decimals, ...options }: QuantityOptions = {},
): string {
  const number = formatQuantity(basisPoints / 100, language, { decimals, bare: true });
  return writeFigure(language === 'en' ? `${number}%` : `${number} %`, language, options);
}

/** Reads a typed percentage into basis points: `12,5` as `1250`. */
export function parsePercent(text: string): TypedNumber {
  const number = toLatinDigits(withoutMarks(text))
    .replace(/\s/g, '')
    .replace(/[%٪]$/, '')
    .replace(/[,٫،]/g, '.');
  if (number === '') return undefined;
  return /^\d+\.?\d*$|^\.\d+$/.test(number) ? Math.round(Number(number) * 100) : 'invalid';
}
