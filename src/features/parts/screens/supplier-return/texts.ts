/*
 * Words for entering a return to a supplier, each given in French, English and Arabic in that
 * order. Names in braces, such as `{quantity}`, are placeholders, so each must be spelled the same
 * in all three languages.
 */
import { text } from '#core/l10n/text.ts';

export { chooseAnOption as chooseOption } from '#core/l10n/words.ts';

/**
 * `texts.ts` of the parts feature exports the same name with a different French wording, so the
 * import path decides which one is shown.
 */
export const returnToSupplier = text('Retour au fournisseur', 'Return to supplier', 'إرجاع إلى المورد');
export const noSuppliers = text(
  "Aucun fournisseur n'est enregistré. Importez-les depuis un fichier.",
  'There are no suppliers yet. Import them from a file.',
  'لا يوجد أي مورد مسجّل. استوردهم من ملف.',
);
export const importSuppliers = text('Importer', 'Import', 'استيراد');
export const reference = text(
  "N° d'avoir ou de bon",
  'Credit note or delivery note no.',
  'رقم الإشعار الدائن أو الوصل',
);
export const referenceHint = text(
  'Le document du fournisseur qui justifie le retour.',
  'The supplier document that backs the return.',
  'مستند المورد الذي يثبت الإرجاع.',
);
export const notTracked = text(
  '{name} : stock non suivi, pas de retour.',
  '{name}: stock not tracked, no return.',
  '{name}: مخزون غير متتبَّع، لا إرجاع.',
);
export const stock = text('Stock : {quantity}', 'Stock: {quantity}', 'المخزون: {quantity}');
export const returnedQty = text('Quantité rendue', 'Quantity returned', 'الكمية المرجعة');
export const note = text('Note (motif)', 'Note (reason)', 'ملاحظة (السبب)');
/**
 * Shares its name with the function in `typed-return.ts` that works out an amount, so a module
 * that uses both must rename one or import a namespace.
 */
export const valueAtCost = text(
  "Valeur à l'achat : {amount}",
  'Value at cost: {amount}',
  'القيمة بسعر التكلفة: {amount}',
);
export const confirmReturn = text('Valider le retour', 'Confirm return', 'تأكيد الإرجاع');
export const notRecorded = text(
  "Impossible d'enregistrer le retour.",
  'Could not record the return.',
  'تعذّر تسجيل الإرجاع.',
);
