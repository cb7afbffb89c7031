import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { Language } from '#core/l10n/text.ts';
import { type FigureOptions, writeFigure } from '#core/l10n/write-figure.ts';
import { decimalMark, groupThousands } from './number-text.ts';
import type { TypedNumber } from './typed-number.ts';

export interface QuantityOptions extends FigureOptions {
  /** Always shows this many decimals. By default up to three, as needed. */
  readonly decimals?: number | undefined;
}

/** Formats a count or measure: `1234.5` as `1 234,5`. */
export function formatQuantity(value: number, language: Language, options: QuantityOptions = {}): string {
  const size = Math.abs(value);
  const text =
    options.decimals === undefined ? String(Math.round(size * 1000) / 1000) : size.toFixed(options.decimals);
  const [whole = '', fraction] = text.split('.');
  const number = groupThousands(whole, language) + (fraction ? decimalMark(language) + fraction : '');
  return writeFigure(value < 0 && Number(text) !== 0 ? `-${number}` : number, language, options);
}

/**
 * Reads a typed whole number, with or without thousands separators. A sign is invalid unless `signed`, as for a correction of
 * stock.
 */
export function parseQuantity(text: string, options: { signed?: boolean } = {}): TypedNumber {
  const number = toLatinDigits(withoutMarks(text)).replace(/[\s٬]/g, '');
  if (number === '') return undefined;
  const pattern = options.signed ? /^[+-]?\d{1,15}$/ : /^\d{1,15}$/;
  return pattern.test(number) ? Number(number) : 'invalid';
}
