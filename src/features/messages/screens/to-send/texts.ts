/*
 * Holds the wording for the list of waiting messages, in French, English and Arabic: its title,
 * its empty and failed states, and what is said around removing or sending a message.
 */
import { text } from '#core/l10n/text.ts';

/** The title on a phone. */
export const toSend = text('À envoyer', 'To send', 'للإرسال');
export const nothingToSend = text(
  'Aucun message à envoyer',
  'No message to send',
  'لا توجد رسائل في انتظار الإرسال',
);
export const loadFailed = text(
  'Impossible de charger les messages à envoyer.',
  'Could not load the messages to send.',
  'تعذر تحميل الرسائل في انتظار الإرسال.',
);
export const removeMessage = text('Retirer ce message ?', 'Remove this message?', 'إزالة هذه الرسالة؟');
export const willNotBeSent = text(
  'Il ne sera pas envoyé au client.',
  'It will not be sent to the customer.',
  'لن تُرسل إلى الزبون.',
);
/**
 * Shown when a message has left the queue between the tap and the sending; no program is opened
 * then.
 */
export const alreadySent = text(
  "Un collègue s'est déjà occupé de ce message.",
  'A colleague has already dealt with this message.',
  'تكفّل أحد الزملاء بهذه الرسالة بالفعل.',
);
