/*
 * Holds the wording of a print dialog as constants, each made by one call that takes the French,
 * English and Arabic words in that order. The labels `printer` and `setUp` are passed on from the
 * texts two folders up, so code that imports this module gets them from the same place.
 */
import { text } from '#core/l10n/text.ts';

export { printer, setUp } from '../../texts.ts';

export const size = text('Format', 'Size', 'الحجم');
export const copies = text('Copies', 'Copies', 'عدد النسخ');
export const systemDialog = text(
  "Fenêtre d'impression du système",
  'System print dialog',
  'نافذة الطباعة في النظام',
);
/**
 * `{document}` is filled in when the text is shown. The placeholder must keep the same name in the
 * three languages.
 */
export const alwaysUse = text(
  'Toujours utiliser cette imprimante pour « {document} »',
  'Always use this printer for "{document}"',
  'استعمال هذه الطابعة دائمًا لـ«{document}»',
);
export const bilingual = text('Bilingue FR + AR', 'Bilingual FR + AR', 'ثنائي اللغة FR + AR');
export const hideDetail = text(
  "Masquer le détail pièces et main-d'œuvre",
  'Hide parts and labor detail',
  'إخفاء تفاصيل القطع واليد العاملة',
);
export const isDuplicate = text(
  'Déjà imprimé : cet exemplaire portera la mention DUPLICATA.',
  'Already printed: this copy will be marked DUPLICATA.',
  'تمت طباعته سابقا: ستحمل هذه النسخة عبارة «نسخة مكررة».',
);
export const options = text('Options', 'Options', 'الخيارات');
export const preview = text('Aperçu du document', 'Document preview', 'معاينة المستند');
export const preparing = text("Préparation de l'aperçu…", 'Preparing the preview…', 'جارٍ تحضير المعاينة…');
export const noPreview = text('Aperçu indisponible.', 'Preview unavailable.', 'المعاينة غير متاحة.');
export const notPrepared = text(
  "Le document n'a pas pu être préparé.",
  'The document could not be prepared.',
  'تعذّر تحضير المستند.',
);
