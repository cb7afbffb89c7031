/*
 * Gives the words for signing out, switching user, unlocking and entering credentials, each as one
 * text in French, English and Arabic, in that order.
 */
import { text } from '#core/l10n/text.ts';

export { phone as phoneLabel } from '#core/l10n/words.ts';

// Words about accounts, shared by several features and the server.

export const signOutLabel = text('Se déconnecter', 'Sign out', 'تسجيل الخروج');
export const switchUser = text("Changer d'utilisateur", 'Switch user', 'تبديل المستخدم');
export const unlockReason = text('Déverrouiller Tolvanix', 'Unlock Tolvanix', 'إلغاء قفل Tolvanix');

export const passwordLabel = text('Mot de passe', 'Password', 'كلمة المرور');
export const invalidMobile = text(
  'Numéro de mobile invalide',
  'Invalid mobile number',
  'رقم الجوال غير صالح',
);
/**
 * The limits 4 and 6 stand in each of the three sentences, so a changed PIN length means editing
 * them all.
 */
export const pinForm = text(
  'Le code PIN doit contenir 4 à 6 chiffres.',
  'The PIN must have 4 to 6 digits.',
  'يجب أن يتكون رمز PIN من 4 إلى 6 أرقام.',
);
