/*
 * Holds wording about parts in French, English and Arabic, passed to `text` in that order; a new
 * message needs all three.
 */
import type { Row } from '#core/db/table.ts';
import type { parts } from '#core/db/tables/parts.ts';
import { type Text, text } from '#core/l10n/text.ts';

export { chooseAnOption as unknownSupplier } from '#core/l10n/words.ts';

/**
 * Put as a question, because the part can be hidden while its stock stays.
 */
export const stillInStock = text(
  'Cette pièce est encore en stock. La masquer quand même ?',
  'This part is still in stock. Hide it anyway?',
  'هذه القطعة لا تزال في المخزون. هل تريد إخفاءها رغم ذلك؟',
);
/**
 * A statement rather than a question, since here the stock does not survive.
 */
export const stockWillBeReset = text(
  'Cette pièce est encore en stock. Son stock sera remis à zéro.',
  'This part is still in stock. Its stock will be reset to zero.',
  'هذه القطعة لا تزال في المخزون. سيُصفَّر مخزونها.',
);
/** Which part has a code already. One that is not sold any more stands in no list, so it is called that. */
export const usedBy = ({ name, isActive }: Pick<Row<typeof parts>, 'name' | 'isActive'>): Text =>
  isActive
    ? text(
        `La pièce « ${name} » porte déjà ce code.`,
        `The part “${name}” has this code already.`,
        `القطعة «${name}» تحمل هذا الرمز بالفعل.`,
      )
    : text(
        `La pièce désactivée « ${name} » porte déjà ce code.`,
        `The deactivated part “${name}” has this code already.`,
        `القطعة المعطّلة «${name}» تحمل هذا الرمز بالفعل.`,
      );
/**
 * Names no field itself: partValuesIn files it under the column name of each number that is out of
 * range.
 */
export const wrongNumber = text('Nombre invalide.', 'Invalid number.', 'رقم غير صالح.');
