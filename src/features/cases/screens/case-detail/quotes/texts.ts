/*
 * Holds the texts of the quote section in French, English and Arabic.
 */
import { text } from '#core/l10n/text.ts';

export const quote = text('Devis', 'Quote', 'عرض السعر');
export const send = text('Envoyer le devis', 'Send quote', 'إرسال عرض السعر');
export const newVersion = text('Nouvelle version du devis', 'New quote version', 'نسخة جديدة من عرض السعر');
export const noVersions = text(
  'Aucune version de devis pour ce cycle.',
  'No quote version in this cycle.',
  'لا توجد نسخ لعرض السعر في هذه الدورة.',
);
/**
 * The first two keys equal the quote statuses they are looked up by; the third covers an offer
 * without an answer.
 */
export const answers = {
  accepted: text('Accepté', 'Accepted', 'مقبول'),
  refused: text('Refusé', 'Refused', 'مرفوض'),
  awaited: text('En attente de décision', 'Awaiting decision', 'في انتظار القرار'),
};
