/*
 * Holds the wording of the quote page in French, English and Arabic, in that order. A placeholder
 * in braces has the same name in all three languages, and callers pass its value to t under that
 * name.
 */
import { text } from '#core/l10n/text.ts';

export const issued = text(
  'Émis le {date} par {name}',
  'Issued on {date} by {name}',
  'صدر في {date} بواسطة {name}',
);
export const revision = text('Rév. {revision}', 'Rev. {revision}', 'مراجعة {revision}');
export const readOnly = text(
  "Ce devis n'est plus modifiable ({status}).",
  'This quote can no longer be edited ({status}).',
  'لم يعد هذا العرض قابلًا للتعديل ({status}).',
);
export const total = text('Total', 'Total', 'المجموع');
export const discount = text('Remise', 'Discount', 'التخفيض');
export const refusalReason = text(
  'Motif du refus : {reason}',
  'Refusal reason: {reason}',
  'سبب الرفض: {reason}',
);
