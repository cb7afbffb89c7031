import { isReason, reasonMissing } from '#core/data/reason.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { HIGHEST_AMOUNT, MOST_PIECES } from '#core/money/number-limits.ts';
import { formatPercent, percentOf } from '#core/money/percent.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import {
  fieldRequired,
  invalidAmount,
  invalidExactAmount,
  notWholeNumber,
  tooManyCharacters,
} from '../fields/field-errors.ts';
import type { ProblemText } from './form-problems.ts';

// Checks for the values of a form. Each returns the problem, if there is one: `missing(name) ?? tooLong(name, 120)`.

const tooFewCharacters = text(
  'Au moins {count} caractères.',
  'At least {count} characters.',
  'الحد الأدنى لعدد الأحرف: {count}.',
);
export const notAboveZero = text(
  'Le montant doit être supérieur à zéro.',
  'The amount must be greater than zero.',
  'يجب أن يكون المبلغ أكبر من صفر.',
);
const amountTooHigh = text(
  'Le montant ne doit pas dépasser {most}.',
  'The amount must not exceed {most}.',
  'يجب ألا يتجاوز المبلغ {most}.',
);
export const discountTooHigh = text(
  'Votre rôle permet une remise de {most} au maximum.',
  'Your role allows a discount of {most} at most.',
  'يسمح دورك بخصم أقصاه {most}.',
);
const numberTooLow = text(
  'La valeur doit être au moins {least}.',
  'The value must be at least {least}.',
  'يجب أن تكون القيمة {least} على الأقل.',
);
const numberTooHigh = text(
  'La valeur ne doit pas dépasser {most}.',
  'The value must not exceed {most}.',
  'يجب ألا تتجاوز القيمة {most}.',
);

/** For values that must be filled in, chosen or ticked. */
export function missing(value: string | number | boolean | null | undefined): Text | undefined {
  const isThere = typeof value === 'string' ? value.trim() !== '' : (value ?? false) !== false;
  return isThere ? undefined : fieldRequired;
}

export function tooLong(written: string, most: number): ProblemText | undefined {
  return written.trim().length > most ? { text: tooManyCharacters, values: { count: most } } : undefined;
}

export function tooShort(written: string, least: number): ProblemText | undefined {
  return written.trim().length < least ? { text: tooFewCharacters, values: { count: least } } : undefined;
}

/** For a reason that must be given, so that others understand later what was done. */
export function wrongReason(
  written: string,
  most: number = textLimits.reason,
): Text | ProblemText | undefined {
  return tooLong(written, most) ?? (isReason(written, most) ? undefined : reasonMissing);
}

interface AmountLimits {
  readonly mayBeZero?: boolean;
  readonly most?: number;
  readonly centimes?: boolean;
  /** The quantity at this price. The total must be a valid amount as well. */
  readonly times?: TypedNumber;
}

/** For an amount in centimes. An empty one passes; use `missing` if it is required. */
export function wrongAmount(
  amount: TypedNumber,
  { mayBeZero = false, times, centimes = false, ...limits }: AmountLimits = {},
): Text | ProblemText | undefined {
  const { most = Math.floor(HIGHEST_AMOUNT / Math.max(1, numberIn(times) ?? 1)) } = limits;
  if (amount === undefined) return undefined;
  if (amount === 'invalid' || amount < 0) return centimes ? invalidExactAmount : invalidAmount;
  if (amount === 0 && !mayBeZero) return notAboveZero;
  return amount > most ? { text: amountTooHigh, amounts: { most } } : undefined;
}

/** For a discount, which the role of its author limits to `highest` basis points of the price. */
export function tooHighDiscount(
  discount: number,
  { price, highest }: { readonly price: number; readonly highest: number },
): ProblemText | undefined {
  return discount <= percentOf(price, highest) ? undefined : aboveHighest(highest);
}

/** What is said of a discount above the limit of a role, in basis points. */
export function aboveHighest(highest: number): ProblemText {
  const most = {
    fr: formatPercent(highest, 'fr'),
    en: formatPercent(highest, 'en'),
    ar: formatPercent(highest, 'ar'),
  };
  return { text: discountTooHigh, values: { most } };
}

/** For a whole number. An empty one passes; use `missing` if it is required. */
export function wrongQuantity(
  quantity: TypedNumber,
  { least = 1, most = MOST_PIECES } = {},
): Text | ProblemText | undefined {
  if (quantity === undefined) return undefined;
  if (quantity === 'invalid') return notWholeNumber;
  if (quantity < least) return { text: numberTooLow, numbers: { least } };
  return quantity > most ? { text: numberTooHigh, numbers: { most } } : undefined;
}
