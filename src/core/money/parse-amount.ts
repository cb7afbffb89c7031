import { toLatinDigits } from '#core/l10n/digits.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import type { Language } from '#core/l10n/text.ts';
import type { Currency } from './currency.ts';
import { amountText, currencySymbol } from './format-money.ts';
import type { TypedNumber } from './typed-number.ts';

export interface AmountRules {
  readonly language: Language;
  readonly currency: Currency;
  /** Whether centimes can be typed. By default, if the currency shows them. */
  readonly centimes?: boolean;
  /** Accepts digits without thousands separators, with a comma or a point before the centimes in every language. */
  readonly plain?: boolean;
}

const MOST_DIGITS = 13;

/**
 * Reads what somebody typed or pasted into an amount field. Negative amounts are invalid.
 *
 *     parseAmount('1 500 DA', { language: 'fr', currency: 'DZD' }) // 150000
 */
export function parseAmount(text: string, rules: AmountRules): TypedNumber {
  const number = plainNumber(text, rules);
  if (number === '') return undefined;
  const [, whole = '', fraction = ''] = /^(\d*)\.?(\d{0,2})$/.exec(number) ?? [];
  const isAmount = whole + fraction !== '' && whole.length <= MOST_DIGITS;
  if (!isAmount || (fraction && !takesCentimes(rules))) return 'invalid';
  return Number(whole) * 100 + Number(fraction.padEnd(2, '0'));
}

/** An amount in the form that a field shows and can read again. Decimals that the field does not accept are rounded. */
export function editableAmount(centimes: number, rules: AmountRules): string {
  if (!rules.plain) return amountText(centimes, rules.language, rules.currency);
  if (rules.currency !== 'DZD') return (centimes / 100).toFixed(2);
  return String(takesCentimes(rules) ? centimes / 100 : Math.trunc(centimes / 100));
}

export function takesCentimes({ centimes, currency }: AmountRules): boolean {
  return centimes ?? currency !== 'DZD';
}

/** The text with Latin digits and a decimal point, if it is a number in the form of this language. */
function plainNumber(text: string, { language, currency, plain }: AmountRules): string {
  const number = withoutCurrency(toLatinDigits(withoutMarks(text)).trim(), currency)
    .replace(/[\s٬]/g, '')
    .replace(/[٫،]/g, '.');
  if (plain || language !== 'en') return number.replaceAll(',', '.');
  const grouped = /^\d{1,3}(,\d{3})+(\.\d*)?$/.test(number);
  return grouped ? number.replaceAll(',', '') : number;
}

/** Removes a currency at either end. Between two numbers it stays, as they would otherwise become one. */
function withoutCurrency(text: string, currency: Currency): string {
  const symbols = [currencySymbol(currency, 'ar'), currencySymbol(currency, 'fr')];
  const first = symbols.find((symbol) => text.startsWith(symbol)) ?? '';
  const last = symbols.find((symbol) => text.endsWith(symbol)) ?? '';
  return text.slice(first.length, text.length - last.length);
}
