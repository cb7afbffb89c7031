/*
 * Wording of the second-factor dialog, in French, English and Arabic.
 */
import { text } from '#core/l10n/text.ts';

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
export const lostDevice = text(
  'Appareil perdu ? Saisissez un code de secours (XXXXX\u2011XXXXX).',
  'Lost your device? Enter a recovery code (XXXXX\u2011XXXXX).',
  'فقدت الجهاز؟ أدخل رمز استرداد (XXXXX\u2011XXXXX).',
);
/**
 * The 6 repeats the limit in problemOf, and both must change together.
 */
export const sixCharacters = text('Au moins 6 caractères.', 'At least 6 characters.', 'على الأقل 6 أحرف.');
export const wrongCode = text('Code incorrect.', 'Wrong code.', 'رمز غير صحيح.');
