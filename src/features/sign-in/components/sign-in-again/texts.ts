/*
 * Wording of the offline banner and the dialog behind it, in French, English and Arabic.
 */
import { text } from '#core/l10n/text.ts';

export const localSignIn = text(
  'Hors ligne — connexion locale',
  'Offline — local sign-in',
  'غير متصل — دخول محلي',
);
/**
 * Serves both as the button of the banner and as the title of the dialog.
 */
export const signInAgain = text('Se reconnecter', 'Sign in again', 'إعادة الاتصال');
