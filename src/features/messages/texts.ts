/*
 * Holds wording of the messages feature that is not tied to one screen's folder, in French,
 * English and Arabic, such as the title of the queue and the offer in the snack bar.
 */
import { text } from '#core/l10n/text.ts';

export const notifyCustomer = text('Prévenir le client', 'Notify customer', 'إبلاغ الزبون');
export const messagesToSend = text('À envoyer', 'To send', 'في انتظار الإرسال');
export const copied = text(
  'Message copié. Collez-le dans votre application de messagerie.',
  'Message copied. Paste it into your messaging app.',
  'تم نسخ الرسالة. الصقها في تطبيق المراسلة.',
);
export const notRecorded = text(
  "Le message a été ouvert mais n'a pas pu être enregistré dans l'historique.",
  'The message was opened but could not be saved to the history.',
  'تم فتح الرسالة لكن تعذر تسجيلها في السجل.',
);

/**
 * `{event}` is filled with the label of the message kind, which `offerCaseMessage` translates
 * first with the same function.
 */
export const offerToNotify = text(
  'Prévenir le client : {event} ?',
  'Notify the customer: {event}?',
  'إبلاغ الزبون: {event}؟',
);
export const notify = text('Prévenir', 'Notify', 'إبلاغ');
