/*
 * Checks a typed quantity and returns the first problem found, or undefined if there is none.
 */
import type { Text } from '#core/l10n/text.ts';
import { text } from '#core/l10n/text.ts';
import { MOST_PIECES } from '#core/money/number-limits.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { missing, wrongQuantity } from '#core/ui/form/checks.ts';
import type { ProblemText } from '#core/ui/form/form-problems.ts';

const notOneAtLeast = text(
  "La quantité doit être un nombre entier d'au moins 1.",
  'The quantity must be a whole number of at least 1.',
  'يجب أن تكون الكمية عددًا صحيحًا لا يقل عن 1.',
);

/** What is wrong with a typed quantity, which may count packs of `packQty` pieces. */
export function wrongPieces(qty: TypedNumber, packQty = 1): Text | ProblemText | undefined {
  // An undefined quantity passes here on purpose, so that `missing` can report it below.
  if (qty === 'invalid' || (qty !== undefined && qty < 1)) return notOneAtLeast;
  // The limit counts pieces, so it is divided by the pack size and rounded down. With a limit of
  // 1000 and packs of 12, 83 packs pass (996 pieces) and 84 do not (1008).
  return missing(qty) ?? wrongQuantity(qty, { most: Math.floor(MOST_PIECES / packQty) });
}
