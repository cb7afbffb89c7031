/*
 * Holds the texts of the parts list, each in French, English and Arabic, in that order. The
 * filters, the page and the summary line pass them to `t`, which picks the language at render
 * time.
 */
import { text } from '#core/l10n/text.ts';

export const searchHint = text(
  'Nom, référence ou code-barres',
  'Name, SKU or barcode',
  'الاسم أو المرجع أو الرمز الشريطي',
);
export const negativeStock = text('Stock négatif', 'Negative stock', 'مخزون سالب');
export const showInactive = text('Afficher les inactives', 'Show inactive', 'إظهار المعطّلة');
export const loadFailed = text(
  'Impossible de charger les pièces.',
  'Could not load the parts.',
  'تعذّر تحميل القطع.',
);
export const noParts = text("Aucune pièce pour l'instant", 'No parts yet', 'لا توجد قطع بعد');
export const noPartsDetail = text(
  'Ajoutez vos pièces pour suivre le stock et les utiliser dans les réparations.',
  'Add your parts to track stock and use them in repairs.',
  'أضف قطعك لمتابعة المخزون واستعمالها في الإصلاحات.',
);
export const stockSummary = text('Résumé du stock', 'Stock summary', 'ملخص المخزون');
/**
 * `StockSummaryLine` shows this one only to a viewer who sees costs; the sale value has no such
 * condition.
 */
export const costValue = text('Valeur du stock (achat)', 'Stock value (cost)', 'قيمة المخزون (بسعر الشراء)');
export const saleValue = text('Valeur du stock (vente)', 'Stock value (sale)', 'قيمة المخزون (بسعر البيع)');
