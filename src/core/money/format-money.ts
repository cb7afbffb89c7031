import type { Language } from '#core/l10n/text.ts';
import { type FigureOptions, writeFigure } from '#core/l10n/write-figure.ts';
import type { Currency } from './currency.ts';
import { decimalMark, groupThousands } from './number-text.ts';

interface MoneyOptions extends FigureOptions {
  /** A plus before what is more than nothing: for differences. */
  readonly plus?: boolean;
}

/**
 * An amount of centimes for reading. Dinars are shown whole, halves going up.
 *
 *     formatMoney(123_450, 'fr') // 1 235 DA
 *     formatMoney(123_450, 'en', 'EUR') // €1,234.50
 */
export function formatMoney(
  centimes: number,
  language: Language,
  currency: Currency = 'DZD',
  options?: MoneyOptions,
): string {
  const number = amountText(Math.abs(centimes), language, currency);
  const sign = number === '0' ? '' : centimes < 0 ? '-' : options?.plus ? '+' : '';
  const symbol = currencySymbol(currency, language);
  const text = symbolComesFirst(currency, language) ? sign + symbol + number : `${sign}${number} ${symbol}`;
  return writeFigure(text, language, options);
}

/** An amount from zero up as it stands in a field: without its currency. */
export function amountText(centimes: number, language: Language, currency: Currency): string {
  if (currency === 'DZD') return groupThousands(String(Math.floor((centimes + 50) / 100)), language);
  const cents = String(centimes % 100).padStart(2, '0');
  return groupThousands(String(Math.floor(centimes / 100)), language) + decimalMark(language) + cents;
}

export function currencySymbol(currency: Currency, language: Language): string {
  if (currency === 'DZD') return language === 'ar' ? 'د.ج' : 'DA';
  return currency === 'EUR' ? '€' : '$';
}

export function symbolComesFirst(currency: Currency, language: Language): boolean {
  return language === 'en' && currency !== 'DZD';
}
