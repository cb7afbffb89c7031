/*
 * Texts of the login page, each given in French, English and Arabic, in that order.
 */
import { text } from '#core/l10n/text.ts';

export const welcomeBack = text('Content de vous revoir.', 'Welcome back.', 'سعيدون برؤيتك مجددًا.');
export const noAccountYet = text('Pas encore de compte ?', 'No account yet?', 'ليس لديك حساب بعد؟');
export const forgotPassword = text('Mot de passe oublié ?', 'Forgot password?', 'نسيت كلمة المرور؟');
