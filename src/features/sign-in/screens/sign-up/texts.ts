/*
 * Holds the texts of the sign-up pages, each in French, English and Arabic in that order. Most are
 * labels that the screens translate with `t`; a few are problems that the form checks return for a
 * field.
 */
import { text } from '#core/l10n/text.ts';

export const phoneTitle = text('Votre numéro de téléphone', 'Your phone number', 'رقم هاتفك');
/**
 * Shown only when the sign-up needs a code.
 */
export const weWillText = text(
  'Nous vous enverrons un code par SMS.',
  'We will text you a code.',
  'سنرسل لك رمزًا عبر رسالة SMS.',
);
export const acceptTerms = text(
  "J'accepte les conditions d'utilisation et la politique de confidentialité",
  'I accept the terms of use and the privacy policy',
  'أوافق على شروط الاستخدام وسياسة الخصوصية',
);
export const readTerms = text('Lire les conditions', 'Read the terms', 'قراءة الشروط');
/**
 * The problem of the terms box while it is not ticked.
 */
export const termsNotAccepted = text(
  'Acceptez les conditions pour continuer.',
  'Accept the terms to continue.',
  'وافق على الشروط للمتابعة.',
);
export const haveAccount = text("J'ai déjà un compte", 'I already have an account', 'لدي حساب بالفعل');

export const accountTitle = text('Votre compte', 'Your account', 'حسابك');
/**
 * The three fields are the name, the shop name and the password. The count is written out in each
 * language, so it has to follow the form.
 */
export const almostDone = text(
  'Presque fini — encore trois champs.',
  'Almost done — three more fields.',
  'كدنا ننتهي — بقيت ثلاثة حقول.',
);
export const yourName = text('Votre nom', 'Your name', 'اسمك');
export const shopName = text("Nom de l'atelier", 'Shop name', 'اسم الورشة');
/**
 * Replaces the usual password label when a PIN is chosen and the phone is proved by a code.
 */
export const passwordOptional = text(
  'Mot de passe (optionnel)',
  'Password (optional)',
  'كلمة المرور (اختيارية)',
);
export const usePin = text('Utiliser un code PIN', 'Use a PIN code', 'استخدام رمز PIN');
export const quickSignIn = text(
  "connexion rapide sur l'appareil partagé",
  'quick sign-in on the shared device',
  'دخول سريع على الجهاز المشترك',
);
export const pinLabel = text('Code PIN', 'PIN code', 'رمز PIN');
export const confirmPin = text('Confirmez le code PIN', 'Confirm the PIN', 'أكّد رمز PIN');
export const createShop = text('Créer mon atelier', 'Create my shop', 'إنشاء ورشتي');

/**
 * Has to agree with the minimum of 2 in nameProblem, which counts after trimming.
 */
export const twoCharacters = text('Au moins 2 caractères.', 'At least 2 characters.', 'حرفان على الأقل.');
/**
 * The number is written out here, while nameProblem compares with textLimits.member.name, so the
 * two have to change together.
 */
export const eightyCharacters = text('Au plus 80 caractères.', 'At most 80 characters.', 'بحد أقصى 80 حرفًا.');
