/*
 * Texts for cancelling a repair, each given in French, English and Arabic in that order. Names in
 * braces are placeholders, so a name has to stay the same in all three languages and in the code
 * that fills it.
 */
import { text } from '#core/l10n/text.ts';

export { chooseAnOption as chooseOption, reason } from '#core/l10n/words.ts';

export const title = text(
  'Annuler la réparation · {reference}',
  'Cancel repair · {reference}',
  'إلغاء الإصلاح · {reference}',
);
export const cancelRepair = text('Annuler la réparation', 'Cancel repair', 'إلغاء الإصلاح');
export const keepRepair = text('Garder la réparation', 'Keep repair', 'الإبقاء على الإصلاح');
export const noteNeeded = text(
  'Ajoutez une note pour ce motif.',
  'Add a note for this reason.',
  'أضف ملاحظة لهذا السبب.',
);
/**
 * Says that cancelling is final, since a cancelled repair is replaced by a new one and not
 * reopened.
 */
export const staysCancelled = text(
  'Une réparation annulée ne peut pas être reprise : il en faudra une nouvelle.',
  'A cancelled repair cannot be taken up again: a new one is needed.',
  'لا يمكن استئناف إصلاح ملغى: يلزم إصلاح جديد.',
);
export const received = text('Paiements déjà reçus', 'Payments already received', 'الدفعات المستلمة');
export const chooseHandling = text(
  "Choisissez quoi faire de l'argent déjà reçu.",
  'Choose what to do with the money already received.',
  'اختر ما تفعله بالمبلغ المستلم.',
);
/**
 * Differs by language, so the word put into `typeWord` has to come from the same language as the
 * prompt around it.
 */
export const word = text('ANNULER', 'CANCEL', 'إلغاء');
export const typeWord = text(
  'Tapez {word} pour confirmer',
  'Type {word} to confirm',
  'اكتب «{word}» للتأكيد',
);
export const cancelled = text(
  'Réparation {reference} annulée',
  'Repair {reference} cancelled',
  'تم إلغاء الإصلاح {reference}',
);
