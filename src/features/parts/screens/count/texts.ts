/*
 * Holds the wording of the stock count in French, English and Arabic, passed to text() in that
 * order. Components hand an entry to t, together with values for the names in braces. Those names
 * tie an entry to its callers and must be spelled alike in the three languages, while their place
 * in the sentence is free. Some entries are alternatives for the same spot, so a change to one may
 * call for a change to its counterpart.
 */
import { text } from '#core/l10n/text.ts';

export const stockCount = text('Inventaire du stock', 'Stock count', 'جرد المخزون');
export const notAllowed = text(
  "Vous n'avez pas le droit de faire l'inventaire.",
  'You are not allowed to count the stock.',
  'ليس لديك صلاحية إجراء الجرد.',
);

export const newCount = text('Nouvel inventaire', 'New count', 'جرد جديد');
/**
 * Says that stock changes at the next sync and not at the moment of validating. The message after
 * validating says the same, so keep the two in step.
 */
export const newCountHint = text(
  'Comptez les pièces une par une avec le scanner. Une fois validés, les écarts corrigent le stock à la prochaine synchronisation.',
  'Count parts one by one with the scanner. Once validated, differences correct the stock at the next sync.',
  'عُدّ القطع واحدة واحدة بالماسح. بعد التأكيد، تُصحّح الفروقات المخزون عند المزامنة التالية.',
);
export const zeroUncounted = text(
  'Mettre à zéro les pièces non comptées',
  'Set uncounted parts to zero',
  'تصفير القطع غير المعدودة',
);
export const zeroUncountedHint = text(
  "Les pièces en stock que personne n'a comptées seront ajustées à 0.",
  'Parts in stock that nobody counted will be adjusted to 0.',
  'القطع الموجودة في المخزون التي لم يعدّها أحد ستُعدَّل إلى 0.',
);
export const nothingToCount = text('Aucune pièce à compter', 'No parts to count', 'لا توجد قطع لجردها');
export const addPartsFirst = text(
  "Ajoutez d'abord des pièces dont le stock est suivi.",
  'First add parts whose stock is tracked.',
  'أضف أولًا قطعًا يُتابَع مخزونها.',
);
export const start = text("Démarrer l'inventaire", 'Start the count', 'بدء الجرد');

export const notTracked = text(
  "{name} : stock non suivi, cette pièce n'est pas comptée.",
  '{name}: stock not tracked, this part is not counted.',
  '{name}: مخزون غير متتبَّع، هذه القطعة لا تُجرَد.',
);
export const progress = text(
  'Pièces comptées : {count} / {total}',
  'Parts counted: {count} / {total}',
  'القطع المعدودة: {count} / {total}',
);
export const expected = text('Attendu : {quantity}', 'Expected: {quantity}', 'المتوقع: {quantity}');
export const expectedInBranch = text(
  'Attendu ({branch}) : {quantity}',
  'Expected ({branch}): {quantity}',
  'المتوقع ({branch}): {quantity}',
);
export const minusOne = text('Moins un', 'Minus one', 'ناقص واحد');
export const plusOne = text('Plus un', 'Plus one', 'زائد واحد');
export const counted = text('Compté', 'Counted', 'المعدود');
export const differences = text('Écarts', 'Differences', 'الفروقات');
export const expectedAndCounted = text(
  'Attendu {expected} · compté {counted}',
  'Expected {expected} · counted {counted}',
  'المتوقع {expected} · المعدود {counted}',
);
export const noDifference = text(
  'Aucun écart pour le moment.',
  'No difference so far.',
  'لا فروقات حتى الآن.',
);

export const validateCount = text("Valider l'inventaire", 'Validate the count', 'تأكيد الجرد');
export const askToValidate = text("Valider l'inventaire ?", 'Validate the count?', 'تأكيد الجرد؟');
export const validate = text('Valider', 'Validate', 'تأكيد');
/**
 * Both values arrive as finished text: the formatted number of differences and the list joined
 * with commas. The wording avoids plural forms, so it reads the same for 1 and for 5.
 */
export const listedDifferences = text(
  '{count} écart(s) : {list}',
  '{count} difference(s): {list}',
  'الفروقات ({count}): {list}',
);
/**
 * Shown only when no line differs and no uncounted part would be emptied, because either of these
 * leads to a correction.
 */
export const nothingToCorrect = text(
  'Aucun écart : aucun ajustement ne sera créé.',
  'No difference: no adjustment will be created.',
  'لا فروقات: لن يتم إنشاء أي تعديل.',
);
export const valueOfDifferences = text(
  'Valeur des écarts : {amount}',
  'Value of the differences: {amount}',
  'قيمة الفروقات: {amount}',
);
/**
 * Used when uncounted parts are to be zeroed but their number is 0 at the moment. From 1 upwards
 * the next text replaces it and says how many.
 */
export const othersWillBeZero = text(
  'Les pièces non comptées seront mises à zéro.',
  'Uncounted parts will be set to zero.',
  'ستُصفَّر القطع غير المعدودة.',
);
/**
 * The value for {parts} is a whole phrase built by partCount, number and noun together, so no noun
 * may follow it here.
 */
export const othersWillBeEmptied = text(
  'Les pièces non comptées seront mises à zéro : {parts}.',
  'Uncounted parts will be set to zero: {parts}.',
  'ستُصفَّر القطع غير المعدودة: {parts}.',
);
/**
 * Announces adjustments, so it is used only when the result of the count says that corrections
 * will come. Otherwise the next text is shown.
 */
export const validated = text(
  'Inventaire validé. Les ajustements apparaîtront après la synchronisation.',
  'Count validated. Adjustments appear after the sync.',
  'تم تأكيد الجرد. ستظهر التعديلات بعد المزامنة.',
);
export const validatedAsExpected = text(
  'Inventaire validé, sans écart.',
  'Count validated, without differences.',
  'تم تأكيد الجرد دون أي فروقات.',
);

export const cancelCount = text("Annuler l'inventaire", 'Cancel the count', 'إلغاء الجرد');
export const askToCancel = text("Annuler l'inventaire ?", 'Cancel the count?', 'إلغاء الجرد؟');
export const nothingWillBeCorrected = text(
  'Aucun ajustement ne sera créé.',
  'No adjustment will be created.',
  'لن يتم إنشاء أي تعديل.',
);
/**
 * Labels the button that backs out of cancelling. Beside "Cancel the count", a plain "Cancel"
 * could be read either way.
 */
export const keepCounting = text('Continuer le comptage', 'Keep counting', 'متابعة العد');
export const cancelled = text('Inventaire annulé.', 'Count cancelled.', 'تم إلغاء الجرد.');
/**
 * Shared by starting, validating and cancelling a count, so the wording has to fit a failure of
 * all three.
 */
export const notSaved = text(
  "Impossible d'enregistrer l'inventaire.",
  'Could not save the count.',
  'تعذّر حفظ الجرد.',
);
