/*
 * Holds the words of the timeline in French, English and Arabic, in that order. Names in braces
 * are placeholders that the caller fills through `t`, so each must be spelled alike in all three
 * languages and in the caller's object. `eventWords` chooses among the titles, while the rows and
 * sections use the rest.
 */
import { type Text, text } from '#core/l10n/text.ts';
import type { PrintKey } from '#documents/document-kinds.ts';

export const filterLabel = text('Filtrer la chronologie', 'Filter the timeline', 'تصفية السجل الزمني');
/**
 * Stands before `onlyLocal` in one banner if the first load failed, and alone if a further page
 * did.
 */
export const notLoaded = text(
  'Impossible de charger la chronologie.',
  'The timeline could not be loaded.',
  'تعذّر تحميل السجل الزمني.',
);
/**
 * The kinds in brackets are plain text. They do not follow by themselves when the kinds kept on
 * the device change.
 */
export const onlyLocal = text(
  'Événements enregistrés sur cet appareil uniquement (statuts, contacts, paiements, notes).',
  'Events recorded on this device only (statuses, contacts, payments, notes).',
  'الأحداث المسجّلة على هذا الجهاز فقط (الحالات، الاتصالات، المدفوعات، الملاحظات).',
);
export const noEvents = text('Aucun événement pour le moment.', 'No events yet.', 'لا توجد أحداث بعد.');
export const loadMore = text('Charger plus', 'Load more', 'تحميل المزيد');

/**
 * Also the title of a status event whose old or new status is not a known one.
 */
export const created = text('Création', 'Created', 'إنشاء');
/**
 * Arabic reads from right to left, so its arrow is turned round to point from the old status to
 * the new one.
 */
export const moved = text('{from} → {to}', '{from} → {to}', '{from} ← {to}');
export const edited = text('Fiche modifiée', 'Case edited', 'تعديل البطاقة');
export const givenTo = text('Confié à {name}', 'Given to {name}', 'أُسند إلى {name}');
export const deviceRemoved = text(
  'Appareil retiré : {device}',
  'Device removed: {device}',
  'تمت إزالة الجهاز: {device}',
);
export const quoted = text('Devis mis à jour', 'Quote updated', 'تحديث عرض السعر');
export const contacted = text(
  'Contact : {channel}, {outcome}',
  'Contact: {channel}, {outcome}',
  'اتصال: {channel}، {outcome}',
);
export const paid = text('Paiement {number}', 'Payment {number}', 'دفعة {number}');
export const paymentDeleted = text(
  'Paiement {number} supprimé',
  'Payment {number} deleted',
  'تم حذف الدفعة {number}',
);
export const printed = text('Impression : {document}', 'Printed: {document}', 'طباعة: {document}');
export const noted = text('Note ajoutée', 'Note added', 'تمت إضافة ملاحظة');
export const reopened = text('Cycle {number} ouvert', 'Cycle {number} opened', 'فتح الدورة {number}');
export const onDevice = text('sur {device}', 'on {device}', 'على {device}');

/**
 * The type demands an entry for each `PrintKey`. The keys are matched against the `document` code
 * in the data of a print event, so renaming one would make its events show the raw code.
 */
export const documents: Readonly<Record<PrintKey, Text>> = {
  receipt: text('Reçu de dépôt', 'Intake receipt', 'إيصال الاستلام'),
  labels: text('Étiquettes', 'Labels', 'الملصقات'),
  workshop_card: text('Fiche atelier', 'Workshop card', 'بطاقة الورشة'),
  quote: text('Devis', 'Quote', 'عرض السعر'),
  invoice: text('Facture', 'Invoice', 'الفاتورة'),
  delivery_note: text('Bon de livraison', 'Delivery note', 'سند التسليم'),
  payment_receipt: text('Reçu de paiement', 'Payment receipt', 'إيصال الدفع'),
  warranty: text('Carte de garantie', 'Warranty card', 'بطاقة الضمان'),
};
