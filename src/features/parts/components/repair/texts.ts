/*
 * Holds the wording for the parts of a repair in French, English and Arabic, for its list, its
 * actions and the question asked when devices leave.
 */
import { text } from '#core/l10n/text.ts';

export const parts = text('Pièces', 'Parts', 'القطع');
export const addPart = text('Ajouter une pièce', 'Add a part', 'إضافة قطعة');
export const usePart = text('Utiliser', 'Use', 'استعمال');
export const notInStock = text('(hors stock)', '(not in stock)', '(خارج المخزون)');
export const notLoaded = text(
  'Impossible de charger les pièces de la réparation.',
  "Could not load the repair's parts.",
  'تعذر تحميل قطع الإصلاح.',
);
export const removePart = text('Retirer {name} ?', 'Remove {name}?', 'إزالة {name}؟');
/**
 * Covers used, planned and reserved parts in one sentence, because the confirmation shows it
 * whatever the state of the line is.
 */
export const removedPartReturns = text(
  'Une pièce utilisée retourne en stock ; une pièce prévue ou réservée est libérée.',
  'A used part goes back to stock; a planned or reserved part is released.',
  'تعود القطعة المُركَّبة إلى المخزون، وتُحرَّر القطعة المخطط لها أو المحجوزة.',
);
/**
 * Follows `removedPartReturns` in the same message, so it has to be a sentence of its own.
 */
export const invoiceStays = text(
  'Cette réparation est clôturée : sa facture ne change pas.',
  'This repair is closed: its invoice does not change.',
  'هذا الإصلاح مُقفل: لا تتغيّر فاتورته.',
);
export const leaveWithDevice = text(
  "Ces pièces partent-elles avec l'appareil ?",
  'Do these parts leave with the device?',
  'هل تخرج هذه القطع مع الجهاز؟',
);
/**
 * Answers `leaveWithDevice` with no. It takes the part off like the remove button of a row, but
 * without a confirmation.
 */
export const backOnShelf = text('Non, en stock', 'No, in stock', 'لا، في المخزون');
/**
 * Used for both marking as used and taking off, so it names neither.
 */
export const actionFailed = text(
  "L'action sur la pièce a échoué. Réessayez.",
  'The part action failed. Try again.',
  'فشلت العملية على القطعة. أعد المحاولة.',
);
