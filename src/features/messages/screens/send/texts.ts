/*
 * Holds the wording of the send sheet in French, English and Arabic, in that order. Names in
 * braces are filled where the text is shown and must be the same in each language.
 */
import { text } from '#core/l10n/text.ts';

export const title = text('Prévenir le client', 'Notify the customer', 'إبلاغ الزبون');
/**
 * The keys are the message channels: the sheet looks up `sendBy[channel]`, so a new channel needs
 * an entry here too.
 */
export const sendBy = {
  whatsapp: text('Envoyer via WhatsApp', 'Send via WhatsApp', 'إرسال عبر WhatsApp'),
  sms: text('Envoyer par SMS', 'Send by SMS', 'إرسال عبر SMS'),
};
export const later = text('Plus tard', 'Later', 'لاحقًا');
export const notPrepared = text(
  'Impossible de préparer le message.',
  'Could not prepare the message.',
  'تعذر تحضير الرسالة.',
);
export const kind = text('Type de message', 'Kind of message', 'نوع الرسالة');
export const sendThrough = text('Envoyer par', 'Send through', 'الإرسال عبر');
/**
 * Serves as the line for a single number, as each option when there are several, and as the label
 * of that list.
 */
export const recipient = text('Destinataire : {phone}', 'To: {phone}', 'المستلم: {phone}');
export const message = text('Message', 'Message', 'الرسالة');
export const smsLength = text(
  '{count} SMS · {length} caractères',
  '{count} SMS · {length} characters',
  '{count} SMS · عدد الأحرف: {length}',
);
/**
 * Shown only from 2 SMS on, so the wording needs no singular.
 */
export const longSms = text(
  'Message long : il partira en {count} SMS.',
  'Long message: it will go out as {count} SMS.',
  'رسالة طويلة: ستُرسَل في عدة رسائل SMS (العدد: {count}).',
);

/** Shown if the repair has changed after the user began to edit the message. */
export const preparedAnew = text(
  'Le prix ou le statut a changé depuis. Le message préparé serait maintenant : {text}',
  'The price or the status has changed since. The prepared message would now be: {text}',
  'تغيّر السعر أو الحالة منذ ذلك الحين. الرسالة المُعدّة الآن: {text}',
);
export const takeNewText = text('Reprendre ce texte', 'Take this text', 'استعمال هذا النص');
