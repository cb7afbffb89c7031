/*
 * Holds the words of the blacklist dialog in French, English and Arabic, and passes on the shared
 * word for the reason, so that the dialog needs one import.
 */
import { text } from '#core/l10n/text.ts';

export { reason } from '#core/l10n/words.ts';

export const addTitle = text('Mettre sur liste noire', 'Add to blacklist', 'إضافة إلى القائمة السوداء');
export const editTitle = text(
  'Modifier le motif de liste noire',
  'Edit blacklist reason',
  'تعديل سبب القائمة السوداء',
);
/**
 * Serves as the title and as the button when removing.
 */
export const removeTitle = text(
  'Retirer de la liste noire',
  'Remove from blacklist',
  'إزالة من القائمة السوداء',
);
export const saveReason = text('Enregistrer le motif', 'Save reason', 'حفظ السبب');
/**
 * The limits are written into the words here and in reasonWrong, so both must change along with
 * the dialog's check.
 */
export const reasonHint = text(
  "3 à 200 caractères. Il s'affiche à l'accueil à chaque nouvelle réparation.",
  '3 to 200 characters. Shown at intake for every new repair.',
  'من 3 إلى 200 حرف. يظهر عند الاستقبال مع كل إصلاح جديد.',
);
export const reasonWrong = text(
  'Saisissez un motif de 3 à 200 caractères.',
  'Enter a reason of 3 to 200 characters.',
  'أدخل سببًا من 3 إلى 200 حرف.',
);
export const failed = text(
  'Impossible de modifier la liste noire.',
  'Could not update the blacklist.',
  'تعذّر تعديل القائمة السوداء.',
);
