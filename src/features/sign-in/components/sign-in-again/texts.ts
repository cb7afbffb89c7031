import { text } from '#core/l10n/text.ts';

export const localSignIn = text(
  'Hors ligne — connexion locale',
  'Offline — local sign-in',
  'غير متصل — دخول محلي',
);
export const notSentYet = text(
  'Vos changements restent sur cet appareil. Reconnectez-vous une fois pour les envoyer.',
  'Your changes stay on this device. Sign in again once to send them.',
  'تبقى تغييراتك على هذا الجهاز. أعد الاتصال مرة واحدة لإرسالها.',
);
export const signInAgain = text('Se reconnecter', 'Sign in again', 'إعادة الاتصال');
