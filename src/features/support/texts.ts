/*
 * Holds the wording that several support screens share, each entry in French, English and Arabic.
 * Wording needed by a single screen lives in the texts beside that screen.
 */
import { text } from '#core/l10n/text.ts';

/**
 * Also stands in as the author of a support message that names none.
 */
export const support = text('Support Tolvanix', 'Tolvanix support', 'دعم Tolvanix');
export const newTicket = text('Nouveau ticket', 'New ticket', 'تذكرة جديدة');
/**
 * Used by both the new ticket form and the reply form.
 */
export const sendingFailed = text(
  "L'envoi a échoué. Vérifiez votre connexion et réessayez.",
  'Sending failed. Check your connection and try again.',
  'فشل الإرسال. تحقق من اتصالك وأعد المحاولة.',
);
export const ticketIsClosed = text(
  'Ce ticket est fermé. Ouvrez un nouveau ticket si besoin.',
  'This ticket is closed. Open a new ticket if needed.',
  'هذه التذكرة مغلقة. افتح تذكرة جديدة عند الحاجة.',
);
/**
 * The numbers are written into the sentences and not filled in, so a change of the limits means
 * editing all three languages.
 */
export const attachmentLimits = text(
  '3 fichiers au maximum, 5 Mo chacun.',
  'Up to 3 files, 5 MB each.',
  '3 ملفات كحد أقصى، 5 ميغابايت لكل ملف.',
);
/**
 * Given to the error views of the list and of the conversation as their offline wording.
 */
export const needsInternet = text(
  'Le support nécessite une connexion Internet.',
  'Support needs an Internet connection.',
  'يتطلب الدعم اتصالًا بالإنترنت.',
);
export const subject = text('Sujet', 'Subject', 'الموضوع');
export const category = text('Catégorie', 'Category', 'الفئة');
