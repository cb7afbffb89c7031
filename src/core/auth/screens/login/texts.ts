/*
 * Holds the wording for signing in and for the second factor in French, English and Arabic, in
 * that order. The names `verify` and `wrongCode` also exist among the texts of the code step, so
 * an import has to come from the right file.
 */
import { text } from '#core/l10n/text.ts';

export const welcomeBack = text('Content de vous revoir.', 'Welcome back.', 'سعيدون برؤيتك مجددًا.');
export const smsCode = text('Code SMS', 'SMS code', 'رمز SMS');
export const noAccountYet = text('Pas encore de compte ?', 'No account yet?', 'ليس لديك حساب بعد؟');
export const forgotPassword = text('Mot de passe oublié ?', 'Forgot password?', 'نسيت كلمة المرور؟');
export const invalidPhone = text(
  'Numéro de téléphone invalide.',
  'Invalid phone number.',
  'رقم الهاتف غير صالح.',
);

export const twoFactorTitle = text(
  'Double authentification',
  'Two-factor authentication',
  'المصادقة الثنائية',
);
export const verify = text('Vérifier', 'Verify', 'تحقق');
export const authenticatorCode = text(
  "Entrez le code à 6 chiffres de votre application d'authentification.",
  'Enter the 6-digit code from your authenticator app.',
  'أدخل الرمز المكوّن من 6 أرقام من تطبيق المصادقة.',
);
/**
 * A recovery code has two groups of five with a hyphen, 11 characters in all, so a check for 6
 * digits would turn it down.
 */
export const lostDevice = text(
  'Appareil perdu ? Saisissez un code de secours (XXXXX-XXXXX).',
  'Lost your device? Enter a recovery code (XXXXX-XXXXX).',
  'فقدت الجهاز؟ أدخل رمز استرداد (XXXXX-XXXXX).',
);
export const sixCharacters = text('Au moins 6 caractères.', 'At least 6 characters.', 'على الأقل 6 أحرف.');
/**
 * This takes no count, unlike the text of the same name for the code step, which tells the
 * attempts left.
 */
export const wrongCode = text('Code incorrect.', 'Wrong code.', 'رمز غير صحيح.');
