/*
 * Holds the wording of the conversation page in French, English and Arabic: its titles, the
 * closing dialog and the reply field.
 */
import { text } from '#core/l10n/text.ts';

/**
 * Titles the page only until the ticket is loaded; after that its number takes over.
 */
export const conversation = text('Conversation', 'Conversation', 'المحادثة');
export const closeTicket = text('Fermer le ticket', 'Close ticket', 'إغلاق التذكرة');
export const closeThisTicket = text('Fermer ce ticket ?', 'Close this ticket?', 'إغلاق هذه التذكرة؟');
/**
 * The body of the closing dialog, under the question above.
 */
export const noMoreReplies = text(
  'Vous ne pourrez plus y répondre. Ouvrez un nouveau ticket si besoin.',
  'You will not be able to reply to it any more. Open a new ticket if needed.',
  'لن تتمكن من الرد عليها بعد الآن. افتح تذكرة جديدة عند الحاجة.',
);
export const reply = text('Répondre', 'Reply', 'الرد');
/**
 * checkReply attaches this to the message field when there is neither text nor a file.
 */
export const emptyReply = text(
  'Écrivez un message ou joignez un fichier.',
  'Write a message or attach a file.',
  'اكتب رسالة أو أرفق ملفًا.',
);
export const ticketNotFound = text('Ticket introuvable.', 'Ticket not found.', 'التذكرة غير موجودة.');
