/*
 * Messages about opening, closing and changing a cash session, each in French, English and Arabic
 * in that order. They are language-neutral constants: the wording is picked only when a translator
 * such as the one from `useText` is applied.
 */
import { text } from '#core/l10n/text.ts';

export const alreadyOpen = text(
  "Une session de caisse est déjà ouverte ici. Clôturez-la avant d'en ouvrir une autre.",
  'A cash session is already open here. Close it before opening another one.',
  'توجد جلسة صندوق مفتوحة هنا. أقفلها قبل فتح جلسة أخرى.',
);
export const explainDifference = text(
  "Expliquez l'écart avant de clôturer.",
  'Explain the difference before closing.',
  'اشرح الفارق قبل الإقفال.',
);
export const alreadyClosed = text(
  "Cette session de caisse est clôturée : elle n'est plus modifiable.",
  'This cash session is closed: it can no longer be changed.',
  'جلسة الصندوق هذه مُقفلة: لم يعد بالإمكان تعديلها.',
);
