/*
 * Holds the texts of the lock screen in French, English and Arabic, for the member list, the PIN
 * pad, the password form and the buttons to change between them.
 */
import { text } from '#core/l10n/text.ts';

export const whoAreYou = text('Qui êtes-vous ?', 'Who are you?', 'من أنت؟');
export const enterPin = text('Entrez votre code PIN', 'Enter your PIN', 'أدخل رمز PIN الخاص بك');
export const deleteDigit = text('Effacer', 'Delete', 'مسح');
export const ok = text('Valider', 'OK', 'تأكيد');
export const enterPassword = text('Entrez votre mot de passe', 'Enter your password', 'أدخل كلمة المرور');
export const unlock = text('Déverrouiller', 'Unlock', 'إلغاء القفل');
/**
 * Shown while the password form is open: the button names the way it leads to, not the current
 * one.
 */
export const usePin = text('Utiliser le code PIN', 'Use the PIN', 'استخدام رمز PIN');
export const usePassword = text('Utiliser le mot de passe', 'Use the password', 'استخدام كلمة المرور');
/**
 * Used for each kind of biometrics other than windowsHello.
 */
export const useFingerprint = text("Utiliser l'empreinte", 'Use fingerprint', 'استخدام البصمة');
export const useWindowsHello = text('Utiliser Windows Hello', 'Use Windows Hello', 'استخدام Windows Hello');
export const otherAccount = text(
  'Se connecter avec un autre compte',
  'Sign in with another account',
  'تسجيل الدخول بحساب آخر',
);

/**
 * The PIN pad fills {seconds} from its countdown, so the number falls while the message is shown.
 */
export const tryAgainIn = text(
  "Trop d'essais. Réessayez dans {seconds} s.",
  'Too many attempts. Try again in {seconds} s.',
  'محاولات كثيرة. أعد المحاولة بعد {seconds} ث.',
);
/**
 * Chosen by hasPassword. It points to the SMS code because these members have no password to fall
 * back on.
 */
export const pinOffWithoutPassword = text(
  'Code PIN désactivé sur cet appareil. Connectez-vous avec un code SMS.',
  'PIN turned off on this device. Sign in with an SMS code.',
  'رمز PIN معطّل على هذا الجهاز. سجّل الدخول برمز SMS.',
);
export const pinOff = text(
  'Code PIN désactivé sur cet appareil. Connectez-vous avec votre mot de passe.',
  'PIN turned off on this device. Sign in with your password.',
  'رمز PIN معطّل على هذا الجهاز. سجّل الدخول بكلمة المرور.',
);
