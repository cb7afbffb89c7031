/*
 * Holds the wording of the step that asks for a code, in French, English and Arabic, in that
 * order. A placeholder such as {phone} is spelled alike in the three versions, so the same value
 * can fill it whatever the language.
 */
import { plural } from '#core/l10n/plural.ts';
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
/**
 * Arabic has forms of its own for two and few, and its one and two give the number as a word, so
 * {count} is absent there. With 3 attempts left, French and English take `other`, Arabic takes
 * `few`.
 */
export const wrongCode = plural(
  {
    zero: 'Code incorrect. Aucun essai restant.',
    one: 'Code incorrect. Il vous reste {count} essai.',
    other: 'Code incorrect. Il vous reste {count} essais.',
  },
  {
    zero: 'Wrong code. No attempts left.',
    one: 'Wrong code. {count} attempt left.',
    other: 'Wrong code. {count} attempts left.',
  },
  {
    zero: 'الرمز غير صحيح. لا توجد محاولات متبقية.',
    one: 'الرمز غير صحيح. بقيت محاولة واحدة.',
    two: 'الرمز غير صحيح. بقيت محاولتان.',
    few: 'الرمز غير صحيح. بقيت {count} محاولات.',
    other: 'الرمز غير صحيح. بقيت {count} محاولة.',
  },
);
