/*
 * Holds the wording for resetting local data in French, English and Arabic, used by the button,
 * its dialog and the messages that follow.
 */
import { text } from '#core/l10n/text.ts';

/**
 * Serves as the label of the button and as the title of the dialog it opens.
 */
export const resetLocalData = text(
  'Réinitialiser les données locales',
  'Reset local data',
  'إعادة تعيين البيانات المحلية',
);
export const explanation = text(
  'Efface les données de cet appareil puis les télécharge à nouveau depuis le serveur.',
  "Erases this device's data, then downloads it again from the server.",
  'يمسح بيانات هذا الجهاز ثم يعيد تنزيلها من الخادم.',
);
/**
 * ResetDialog fills {word} with the word it compares against, so the instruction and the check
 * cannot drift apart. The word itself is not translated.
 */
export const typeWord = text(
  'Tapez {word} pour confirmer',
  'Type {word} to confirm',
  'اكتب «{word}» للتأكيد',
);
/**
 * Takes the place of the button while a reset is unavailable.
 */
export const notYetAvailable = text(
  'Disponible après une première synchronisation avec le serveur : sans copie sur le serveur, ces données seraient perdues.',
  'Available after a first sync with the server: without a copy on the server, this data would be lost.',
  'متاح بعد أول مزامنة مع الخادم: بدون نسخة على الخادم ستضيع هذه البيانات.',
);
/**
 * Shown once the reset has resolved, when the download may still be running.
 */
export const erased = text(
  'Données locales effacées. Nouveau téléchargement en cours.',
  'Local data erased. Downloading again.',
  'تم مسح البيانات المحلية. جارٍ التنزيل من جديد.',
);
export const resetFailed = text(
  'La réinitialisation a échoué. Réessayez.',
  'The reset failed. Try again.',
  'فشلت إعادة التعيين. أعد المحاولة.',
);
