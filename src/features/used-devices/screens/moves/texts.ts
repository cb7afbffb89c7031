/*
 * Holds the words of the dialog that changes a device's status, in French, English and Arabic.
 * `moveTexts` is looked up with the name of a move, so its keys have to match the names in
 * `statusMoves`; the label is used for the menu action as well as for the save button. The single
 * texts further down are hints, warnings and errors that the dialog picks by move and by whether
 * the purchase price is known.
 */
import { text } from '#core/l10n/text.ts';
import { reason } from '#core/l10n/words.ts';

/** The words of each move. */
export const moveTexts = {
  returnToSeller: {
    label: text('Rendre au vendeur', 'Return to seller', 'إرجاع إلى البائع'),
    title: text(
      'Rendre {reference} au vendeur',
      'Return {reference} to the seller',
      'إرجاع {reference} إلى البائع',
    ),
    explanation: text(
      "L'appareil quitte le stock. Le vendeur rembourse l'atelier (0 s'il ne rembourse rien).",
      'The device leaves the stock. The seller refunds the shop (0 if nothing is refunded).',
      'يخرج الجهاز من المخزون. يردّ البائع المبلغ إلى الورشة (0 إن لم يردّ شيئًا).',
    ),
    reason,
  },
  writeOff: {
    label: text('Radier', 'Write off', 'شطب'),
    title: text('Radier {reference}', 'Write off {reference}', 'شطب {reference}'),
    explanation: text(
      "L'appareil ne sera pas revendu (perte). La dépense d'achat reste enregistrée.",
      'The device will not be resold (loss). The purchase expense stays recorded.',
      'لن يُعاد بيع الجهاز (خسارة). تبقى نفقة الشراء مسجّلة.',
    ),
    reason,
  },
  seize: {
    label: text('Saisi par les autorités', 'Seized by the authorities', 'محجوز من السلطات'),
    title: text('Saisie de {reference}', 'Seizure of {reference}', 'حجز {reference} من طرف السلطات'),
    explanation: text(
      "À la demande de la police ou d'un tribunal : l'appareil ne peut plus être vendu et les données du vendeur sont conservées.",
      'At the request of the police or a court: the device can no longer be sold and the seller data is kept.',
      'بطلب من الشرطة أو المحكمة: لا يمكن بيع الجهاز وتُحفظ معطيات البائع.',
    ),
    reason: text('Référence de la réquisition', 'Requisition reference', 'مرجع التسخير'),
  },
  release: {
    label: text('Fin de saisie', 'End of seizure', 'انتهاء الحجز'),
    title: text('Fin de saisie de {reference}', 'End the seizure of {reference}', 'انتهاء حجز {reference}'),
    explanation: text(
      "L'appareil est revenu à l'atelier et retourne en stock.",
      'The device is back in the shop and returns to stock.',
      'عاد الجهاز إلى الورشة ويرجع إلى المخزون.',
    ),
    reason,
  },
};

/**
 * Shown for a return to the seller only, as a plain note under the explanation.
 */
export const mustBeBoughtAgain = text(
  'Pour le remettre en stock, il faudra le racheter.',
  'To put it back into stock, you will have to buy it again.',
  'لإعادته إلى المخزون يجب شراؤه من جديد.',
);
/**
 * The write-off warning for when the purchase price is unknown. It must make sense without an
 * amount, since there is none to fill in.
 */
export const staysWrittenOff = text(
  'Un appareil radié ne revient plus en stock.',
  'A device that was written off does not come back into stock.',
  'الجهاز المشطوب لا يعود إلى المخزون.',
);
/**
 * Takes the place of `staysWrittenOff` once the price is known. If the price arrives while the
 * dialog is open, the warning changes to this one.
 */
export const priceStaysLost = text(
  'Un appareil radié ne revient plus en stock : {amount} sont perdus.',
  'A device that was written off does not come back into stock: {amount} are lost.',
  'الجهاز المشطوب لا يعود إلى المخزون: تُفقد {amount}.',
);
export const refundedAmount = text(
  'Montant remboursé par le vendeur',
  'Amount refunded by the seller',
  'المبلغ الذي يردّه البائع',
);
/**
 * Stands under the amount field in place of the range, because without a price there is no upper
 * limit to name.
 */
export const priceNotHere = text(
  "Le prix d'achat n'est pas encore synchronisé. Saisissez ce que le vendeur rembourse.",
  'The purchase price is not synced yet. Enter what the seller refunds.',
  'لم تتم مزامنة سعر الشراء بعد. أدخل ما يردّه البائع.',
);
/**
 * Used both as the hint under the field and as the error for a refund above the price. Both
 * callers fill in `{most}`, so renaming the placeholder means changing both.
 */
export const refundRange = text(
  "De 0 à {most} (prix d'achat).",
  'From 0 to {most} (purchase price).',
  'من 0 إلى {most} (سعر الشراء).',
);
export const refundMethod = text('Mode de remboursement', 'Refund method', 'طريقة الاسترداد');
/**
 * Shown when saving fails. It names no cause, so it has to fit each of the moves.
 */
export const notMoved = text(
  "L'appareil n'a pas pu être modifié. Réessayez.",
  'The device could not be changed. Try again.',
  'تعذّر تعديل الجهاز. أعد المحاولة.',
);
