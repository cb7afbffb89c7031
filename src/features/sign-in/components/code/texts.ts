/*
 * Wording for entering a code that was sent to a phone, in French, English and Arabic in that
 * order. A placeholder such as {phone} or {time} must have the same name in all three languages,
 * because its value is passed by name.
 */
import { text } from '#core/l10n/text.ts';

export const codeSentTo = text(
  'Code envoyé au {phone}',
  'Code sent to {phone}',
  'تم إرسال الرمز إلى {phone}',
);
export const resendIn = text('Renvoyer dans {time}', 'Resend in {time}', 'إعادة الإرسال بعد {time}');
export const sendNewCode = text('Renvoyer un nouveau code', 'Send a new code', 'إرسال رمز جديد');
export const resendBySms = text('Renvoyer par SMS', 'Resend by SMS', 'إعادة الإرسال برسالة SMS');
export const verify = text('Vérifier', 'Verify', 'تحقّق');
export const sixDigits = text(
  'Entrez les 6 chiffres du code.',
  'Enter the 6-digit code.',
  'أدخل أرقام الرمز الستة.',
);
export const allDigits = text(
  'Le code doit contenir {n} caractères.',
  'The code must have {n} characters.',
  'يجب أن يتكون الرمز من {n} أحرف.',
);
