/*
 * Holds the words around the statement in French, English and Arabic, in this order, which must be
 * kept because the languages have no names here.
 */
import { text } from '#core/l10n/text.ts';

export const explained = text(
  'Réparations, paiements et solde sur la période, à imprimer ou en PDF.',
  'Repairs, payments and balance over the period, to print or as a PDF.',
  'الإصلاحات والمدفوعات والرصيد خلال الفترة، للطباعة أو بصيغة PDF.',
);
export const print = text('Aperçu et impression', 'Preview and print', 'معاينة وطباعة');
export const loadFailed = text(
  'Impossible de charger le relevé.',
  'The statement could not be loaded.',
  'تعذر تحميل كشف الحساب.',
);
