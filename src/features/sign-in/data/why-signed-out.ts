/*
 * Maps the reason why a session ended to a message in French, English and Arabic. The provider
 * watches the session and looks its reason up in a table, so a screen that watches the provider
 * gets another message when the session changes. A state other than signed out has no message.
 */
import { type SignOutReason, sessionControllerProvider } from '#core/auth/session.ts';
import { errorTexts } from '#core/l10n/error-texts.ts';
import { type Text, text } from '#core/l10n/text.ts';
import { service } from '#core/providers/index.ts';

/**
 * Exported because the blocked screen and the wipe view fall back to it when the provider gives
 * undefined.
 */
export const signedOutByShop = text(
  "Cet appareil a été déconnecté par l'administrateur.",
  'This device was signed out by the administrator.',
  'تم فصل هذا الجهاز من قِبل المسؤول.',
);

/**
 * The Record type demands an entry for each SignOutReason, so a new reason does not compile until
 * its text, or undefined, is written here.
 */
const words: Record<SignOutReason, Text | undefined> = {
  none: undefined,
  sessionExpired: errorTexts['errors.unauthenticated'],
  passwordChanged: text(
    'Votre mot de passe ou votre code PIN a été changé sur un autre appareil. Reconnectez-vous.',
    'Your password or PIN was changed on another device. Please sign in again.',
    'تم تغيير كلمة المرور أو رمز PIN على جهاز آخر. سجّل الدخول من جديد.',
  ),
  accountClosed: text(
    "Votre compte est désactivé. Demandez au propriétaire de l'atelier.",
    "Your account is inactive. Ask the shop's owner.",
    'حسابك معطّل. اسأل مالك الورشة.',
  ),
  accountDeleted: text('Votre compte a été supprimé.', 'Your account has been deleted.', 'تم حذف حسابك.'),
  shopDeleted: text(
    'Cet atelier est fermé. Son propriétaire peut encore se connecter pendant 30 jours pour exporter les données.',
    'This shop is closed. Its owner can still sign in for 30 days to export the data.',
    'هذه الورشة مغلقة. يمكن لمالكها تسجيل الدخول خلال 30 يومًا لتصدير البيانات.',
  ),
  deviceRevoked: signedOutByShop,
};

/** Explains why nobody is signed in. Undefined if the member signed out themselves. */
export const whySignedOutProvider = service('whySignedOut', (ref) => {
  const state = ref.watch(sessionControllerProvider);
  // For example, the reason deviceRevoked gives signedOutByShop, while none gives undefined.
  return state.status === 'signedOut' ? words[state.reason] : undefined;
});
