/*
 * Checks a typed stock correction and returns a problem, or undefined, for the quantity and the
 * note. A missing quantity is reported first, then one outside the limits, then one that would
 * change nothing.
 */
import type { StockAdjustmentReason } from '#core/codes/parts.ts';
import type { Text } from '#core/l10n/text.ts';
import { MOST_PIECES } from '#core/money/number-limits.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { missing, wrongQuantity } from '#core/ui/form/checks.ts';
import type { Problems, ProblemText } from '#core/ui/form/form-problems.ts';
import { noChange, outOfRange } from './texts.ts';

export interface TypedAdjustment {
  /** `by` asks for the difference, `to` for the quantity that is really there. */
  readonly mode: 'by' | 'to';
  readonly quantity: TypedNumber;
  readonly reason: StockAdjustmentReason;
  readonly note: string;
}

/** `inStock` is the stock before the correction. */
export function checkAdjustment(
  { mode, quantity, reason, note }: TypedAdjustment,
  inStock: number,
): Problems<TypedAdjustment> {
  return {
    quantity: missing(quantity) ?? wrongChange(mode, quantity, inStock),
    note: reason === 'other' ? missing(note) : undefined,
  };
}

function wrongChange(
  mode: 'by' | 'to',
  quantity: TypedNumber,
  inStock: number,
): Text | ProblemText | undefined {
  // A total may exceed the stock by at most `MOST_PIECES`, the same step that `by` allows: with 5
  // in stock and a limit of 1,000,000 it may reach 1,000,005.
  const limits =
    mode === 'to' ? { least: 0, most: inStock + MOST_PIECES } : { least: -MOST_PIECES, most: MOST_PIECES };
  const wrong = wrongQuantity(quantity, limits);
  if (wrong)
    return mode === 'by' && typeof quantity === 'number' ? { text: outOfRange, numbers: limits } : wrong;
  // With 5 in stock, `to` 5 and `by` 0 both change nothing.
  return quantity === (mode === 'to' ? inStock : 0) ? noChange : undefined;
}
