import type { Language } from '#core/l10n/text.ts';
import { type FigureOptions, writeFigure } from '#core/l10n/write-figure.ts';
import type { Currency } from './currency.ts';
import { decimalMark, groupThousands } from './number-text.ts';

interface MoneyOptions extends FigureOptions {
  /** Adds a plus to positive amounts, for differences. */
  readonly plus?: boolean;
}

/**
 * Formats an amount of centimes. Dinars are shown without centimes, and halves rounded up.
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

/** What people read of an amount, in centimes: of 12,50 DA it is 13 DA. */
export function shownAmount(centimes: number, currency: Currency): number {
  if (currency !== 'DZD') return centimes;
  return Math.sign(centimes) * Math.floor((Math.abs(centimes) + 50) / 100) * 100;
}

/** A positive amount in the form for a field, without its currency. */
export function amountText(centimes: number, language: Language, currency: Currency): string {
  if (currency === 'DZD') return groupThousands(String(shownAmount(centimes, currency) / 100), language);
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
