/*
 * Holds the wording of the totals, the list of cash outs and the comparison with the counted cash.
 * The components beside it translate these texts and pass in amounts that are already formatted as
 * money.
 */
import { text } from '#core/l10n/text.ts';

export const cashOuts = text('Sorties de caisse', 'Cash out', 'المبالغ المُخرجة من الصندوق');
export const noCashOut = text(
  'Aucune sortie de caisse.',
  'No cash out yet.',
  'لا توجد مبالغ مُخرجة من الصندوق.',
);

/**
 * This text, short and over take the same two placeholders. CashDifference relies on that: it
 * picks one by the sign of the difference and fills it in the same way each time.
 */
export const balanced = text(
  'Caisse juste — attendu {expected}, compté {counted}',
  'Register balanced — expected {expected}, counted {counted}',
  'الصندوق مضبوط — المتوقع {expected}، المعدود {counted}',
);
export const short = text(
  'Manquant — attendu {expected}, compté {counted}',
  'Short — expected {expected}, counted {counted}',
  'عجز — المتوقع {expected}، المعدود {counted}',
);
export const over = text(
  'Excédent — attendu {expected}, compté {counted}',
  'Over — expected {expected}, counted {counted}',
  'فائض — المتوقع {expected}، المعدود {counted}',
);

export const daySummary = text('Résumé de la journée', 'Day summary', 'ملخص اليوم');
export const openingFloat = text('Fond de caisse (ouverture)', 'Opening float', 'الرصيد الافتتاحي');
/**
 * The plus sign is part of the label here, while the line for cash out carries its minus in the
 * amount.
 */
export const cashReceived = text('+ Encaissements espèces', '+ Cash received', '+ المداخيل النقدية');
export const expectedCash = text('Espèces attendues', 'Expected cash', 'النقد المتوقع');
export const receivedByAll = text(
  'Total encaissé (toutes méthodes)',
  'Total received (all methods)',
  'إجمالي المحصّل (كل الوسائل)',
);
export const otherMethods = text(
  'Autres méthodes (information)',
  'Other methods (information)',
  'وسائل أخرى (للعلم)',
);

/**
 * Begins with “Including” because the amount is already part of the figures above it. Adding it to
 * them again would count it twice.
 */
export const lateCashCounted = text(
  "Dont {amount} encaissés avant l'ouverture, sur un appareil qui ignorait la dernière clôture. S'ils étaient déjà dans le fond de caisse, dites-le dans la note de clôture.",
  'Including {amount} taken before the opening, on a device that had not heard of the last closing. If the opening float held it already, say so in the closing note.',
  'منها {amount} حُصّلت قبل فتح الصندوق، على جهاز لم يكن يعلم بآخر إقفال. إن كانت ضمن الرصيد الافتتاحي فاذكر ذلك في ملاحظة الإقفال.',
);

/**
 * Explains why the cash can exceed its share of the total received: with 1000 in payments and 10
 * in duty, the cash holds 1010 and the total counts 1000.
 */
export const stampDutyIncluded = text(
  'Les espèces comprennent {amount} de droit de timbre, que le total encaissé ne compte pas.',
  'The cash includes {amount} of stamp duty, which the total received does not count.',
  'يشمل النقد {amount} من حق الطابع، ولا يحتسبه إجمالي المحصّل.',
);
