/*
 * Holds the wording of the stock correction, for the dialog and for its check. The names in braces
 * are placeholders, which must be the same in each language and match what the callers pass.
 */
import { text } from '#core/l10n/text.ts';

export { note, reason } from '#core/l10n/words.ts';

export const title = text('Ajuster le stock · {name}', 'Adjust stock · {name}', 'تعديل المخزون · {name}');
export const inStock = text('En stock : {quantity}', 'In stock: {quantity}', 'في المخزون: {quantity}');
/**
 * Used instead of `inStock` when the name of a branch is known.
 */
export const inStockOf = text(
  'En stock ({branch}) : {quantity}',
  'In stock ({branch}): {quantity}',
  'في المخزون ({branch}): {quantity}',
);
/**
 * The keys here and in `quantities` are the modes of the correction, as the dialog looks both up
 * by mode.
 */
export const modes = {
  by: text('± quantité', '± quantity', '± كمية'),
  to: text('Nouvelle quantité', 'New quantity', 'كمية جديدة'),
};
export const quantities = {
  by: text('Quantité à ajouter ou retirer', 'Quantity to add or remove', 'الكمية المراد إضافتها أو سحبها'),
  to: text('Quantité comptée', 'Counted quantity', 'الكمية المعدودة'),
};
export const signHint = text('Par exemple -1 ou +2.', 'For example -1 or +2.', 'مثلًا -1 أو +2.');
export const adjust = text('Ajuster', 'Adjust', 'تعديل');
export const noChange = text(
  'Cette quantité ne change pas le stock.',
  'This quantity does not change the stock.',
  'هذه الكمية لا تغيّر المخزون.',
);
/**
 * `checkAdjustment` supplies `least` and `most` as the numbers of the problem.
 */
export const outOfRange = text(
  'La valeur doit être comprise entre {least} et {most}.',
  'The value must be between {least} and {most}.',
  'يجب أن تكون القيمة بين {least} و{most}.',
);
export const notAdjusted = text(
  "Impossible d'ajuster le stock.",
  'Could not adjust the stock.',
  'تعذّر تعديل المخزون.',
);
