/*
 * Wording of the dialogs that edit, show and void an expense, in French, English and Arabic in
 * that order. The editor, the receipt field, the void button and the sealing of receipts share
 * these constants, so a change here can show in several places.
 */
import { text } from '#core/l10n/text.ts';

export const editExpense = text('Modifier la dépense', 'Edit expense', 'تعديل المصروف');
/**
 * Shown for a cash-out. An ordinary expense paid in cash from the open drawer gets
 * `cashLeavesDrawer` instead.
 */
export const leavesDrawer = text(
  'Le montant sort de la caisse ouverte (dépense en espèces).',
  'The amount leaves the open register (cash expense).',
  'يُخصم المبلغ من الصندوق المفتوح (مصروف نقدي).',
);
export const cashLeavesDrawer = text(
  'Une dépense en espèces crée une sortie de caisse dans la session ouverte.',
  'A cash expense is a cash out of the open register.',
  'المصروف النقدي يُسجَّل كإخراج من الصندوق المفتوح.',
);
export const sayWhatFor = text(
  'Indiquez à quoi correspond la dépense.',
  'Say what the expense is for.',
  'وضّح سبب المصروف.',
);
/**
 * Used for a failed void as well as for a failed save.
 */
export const notSaved = text(
  "La dépense n'a pas pu être enregistrée. Réessayez.",
  'The expense could not be saved. Try again.',
  'تعذّر تسجيل المصروف. أعد المحاولة.',
);
export const savedWithoutPhoto = text(
  "La dépense est enregistrée mais la photo n'a pas pu être envoyée.",
  'The expense is saved but the photo could not be sent.',
  'تم تسجيل المصروف لكن تعذّر إرسال الصورة.',
);

export const photographReceipt = text('Photographier le reçu', 'Photograph the receipt', 'تصوير الوصل');
export const photo = text('Photo', 'Photo', 'صورة');
export const removePhoto = text('Retirer la photo', 'Remove the photo', 'إزالة الصورة');

export const voidTheExpense = text('Annuler la dépense', 'Void the expense', 'إلغاء المصروف');
export const keepExpense = text('Garder la dépense', 'Keep the expense', 'الإبقاء على المصروف');
/**
 * `VoidButton` fills in `{amount}` with money that is already formatted. The placeholder needs the
 * same name in all three languages.
 */
export const voidExpenseOf = text(
  'Annuler la dépense de {amount}',
  'Void the {amount} expense',
  'إلغاء مصروف بقيمة {amount}',
);
