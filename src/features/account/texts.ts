/*
 * Holds the wording of the account screens, with each text given in French, English and Arabic, in
 * that order. Screens pass a text to the translate function from useText, along with values for
 * any placeholder in braces. A placeholder must be spelled the same in all three languages, and
 * the code that fills it must use that name too.
 */
import { text } from '#core/l10n/text.ts';

export { minutes, name as nameLabel } from '#core/l10n/words.ts';

export const myProfile = text('Mon profil', 'My profile', 'ملفي الشخصي');
/**
 * The French is feminine, to agree with a label such as "Vérification en deux étapes". A masculine
 * label would need another text.
 */
export const on = text('Activée', 'On', 'مفعّل');

// The account page.
export const myAccount = text('Mon compte', 'My account', 'حسابي');
export const emailLabel = text('E-mail', 'Email', 'البريد الإلكتروني');
export const emailHelp = text(
  "Facultatif. Une fois vérifié, il permet de choisir un nouveau mot de passe en cas d'oubli.",
  'Optional. Once verified, it lets you choose a new password if you forget yours.',
  'اختياري. بعد التحقق منه، يتيح لك اختيار كلمة مرور جديدة إذا نسيتها.',
);
export const verified = text('Vérifiée', 'Verified', 'تم التحقق');
export const notVerified = text('En attente de vérification', 'Waiting for verification', 'في انتظار التحقق');
/**
 * For a name of one character after trimming. An empty name gets fieldRequired instead.
 */
export const atLeast2 = text('Au moins 2 caractères.', 'At least 2 characters.', 'على الأقل حرفان.');
/**
 * The number is written into the words, while nameProblem compares with textLimits.profile.name.
 * Change both together, or the message states the wrong limit.
 */
export const atMost150 = text('Au plus 150 caractères.', 'At most 150 characters.', '150 حرفًا على الأكثر.');
/**
 * Tied in the same way to textLimits.profile.email, which emailProblem checks.
 */
export const atMost190 = text('Au plus 190 caractères.', 'At most 190 characters.', '190 حرفًا على الأكثر.');
export const profileSaved = text('Profil enregistré.', 'Profile saved.', 'تم حفظ الملف الشخصي.');
/**
 * Shown only after a non-empty address was saved. Removing the address gives profileSaved.
 */
export const linkSentTo = text(
  'Lien de vérification envoyé à {email}.',
  'Verification link sent to {email}.',
  'تم إرسال رابط التحقق إلى {email}.',
);

// How the member signs in.
export const signIn = text('Connexion', 'Sign-in', 'تسجيل الدخول');
export const changeNumber = text('Changer de numéro', 'Change number', 'تغيير الرقم');
/**
 * The phone number is filled in already formatted for reading, since the member is told to sign in
 * with it.
 */
export const numberChanged = text(
  'Numéro changé. Connectez-vous désormais avec le {phone}.',
  'Number changed. Sign in with {phone} from now on.',
  'تم تغيير الرقم. سجّل الدخول من الآن بالرقم {phone}.',
);
/**
 * Stands under the password row as a warning before the change. The text passwordChanged tells the
 * same effect afterwards, so keep the two in agreement.
 */
export const othersSignedOut = text(
  'Vos autres appareils et navigateurs seront déconnectés. Celui-ci reste connecté.',
  'Your other devices and browsers will be signed out. This one stays signed in.',
  'سيتم تسجيل الخروج من أجهزتك ومتصفحاتك الأخرى. يبقى هذا الجهاز متصلًا.',
);
export const passwordChanged = text(
  'Mot de passe changé. Vos autres appareils ont été déconnectés.',
  'Password changed. Your other devices were signed out.',
  'تم تغيير كلمة المرور، وتم تسجيل الخروج من أجهزتك الأخرى.',
);

export const preferences = text('Préférences', 'Preferences', 'التفضيلات');
export const appLanguage = text("Langue de l'application", 'App language', 'لغة التطبيق');
export const theme = text('Thème', 'Theme', 'المظهر');
/**
 * The keys are the theme modes themselves: PreferencesSection looks up each value of themeModes
 * here, so a mode without an entry has no label.
 */
export const themeNames = {
  system: text('Système', 'System', 'حسب النظام'),
  light: text('Clair', 'Light', 'فاتح'),
  dark: text('Sombre', 'Dark', 'داكن'),
};

// Security on this device.
export const deviceSecurity = text(
  'Sécurité sur cet appareil',
  'Security on this device',
  'الأمان على هذا الجهاز',
);
export const quickPin = text('Code PIN de changement rapide', 'Quick-switch PIN', 'رمز PIN للتبديل السريع');
/**
 * The line break parts the state on this device from the explanation. The second line is the same
 * as in pinAbsent, so that only the state differs between the two.
 */
export const pinActive = text(
  'Actif sur cet appareil\n4 à 6 chiffres, pour prendre la main sur un poste partagé.',
  'Active on this device\n4 to 6 digits, to take over a shared counter device.',
  'مفعّل على هذا الجهاز\nمن 4 إلى 6 أرقام، لاستعمال جهاز مشترك بحسابك.',
);
export const pinAbsent = text(
  'Pas encore sur cet appareil\n4 à 6 chiffres, pour prendre la main sur un poste partagé.',
  'Not on this device yet\n4 to 6 digits, to take over a shared counter device.',
  'غير موجود بعد على هذا الجهاز\nمن 4 إلى 6 أرقام، لاستعمال جهاز مشترك بحسابك.',
);
export const changePin = text('Changer le code PIN', 'Change PIN', 'تغيير رمز PIN');
export const choosePin = text('Définir un code PIN', 'Set a PIN', 'تعيين رمز PIN');
export const pinSaved = text('Code PIN enregistré.', 'PIN saved.', 'تم حفظ رمز PIN.');
/**
 * Each way to unlock has its own label and detail under one key. Windows Hello needs a longer
 * detail because Windows may ask for a PIN of its own, which the member could mistake for the
 * app's.
 */
export const biometrics = {
  fingerprint: {
    label: text("Déverrouiller avec l'empreinte", 'Unlock with fingerprint', 'إلغاء القفل بالبصمة'),
    detail: text(
      'Pour vous seul, sur cet appareil. Votre code PIN ou votre mot de passe fonctionne toujours.',
      'For you only, on this device. Your PIN or password still works.',
      'لك وحدك، على هذا الجهاز. يبقى رمز PIN أو كلمة المرور صالحًا.',
    ),
  },
  windowsHello: {
    label: text(
      'Déverrouiller avec Windows Hello',
      'Unlock with Windows Hello',
      'إلغاء القفل باستخدام Windows Hello',
    ),
    detail: text(
      'Pour vous seul, sur cet ordinateur. Windows peut proposer son propre code PIN ; celui de Tolvanix, ou votre mot de passe, fonctionne toujours.',
      'For you only, on this computer. Windows may offer its own PIN; your Tolvanix PIN or password still works.',
      'لك وحدك، على هذا الحاسوب. قد يعرض Windows رمز PIN الخاص به؛ يبقى رمز Tolvanix أو كلمة مرورك صالحًا.',
    ),
  },
};
/**
 * Left open at the end in all three languages, so a duration has to follow it on screen.
 */
export const lockAfter = text(
  'Verrouiller après une inactivité de',
  'Lock after being inactive for',
  'القفل بعد عدم نشاط لمدة',
);
/**
 * Describes the shop's delay as an upper limit: if it were 10 minutes, 5 could be chosen but 15
 * could not.
 */
export const lockShorter = text(
  "Vous pouvez choisir un délai plus court que celui de l'atelier, jamais plus long.",
  "You can choose a shorter delay than the shop's, never a longer one.",
  'يمكنك اختيار مدة أقصر من مدة الورشة، وليس أطول منها.',
);
export const lockNeedsPin = text(
  "Définissez un code PIN ou l'empreinte pour que l'application se verrouille seule.",
  'Set a PIN or fingerprint so the app can lock itself.',
  'عيّن رمز PIN أو البصمة حتى يُقفل التطبيق تلقائيًا.',
);
/**
 * The unit is part of the text, so n is a bare number of minutes: 10 gives "Shop setting (10
 * min)".
 */
export const shopSetting = text(
  "Réglage de l'atelier ({n} min)",
  'Shop setting ({n} min)',
  'إعداد الورشة ({n} د)',
);
export const twoSteps = text('Vérification en deux étapes', 'Two-step verification', 'التحقق بخطوتين');
export const managedOnWeb = text(
  "Se gère depuis l'application web.",
  'Managed from the web app.',
  'يُدار من تطبيق الويب.',
);
/**
 * The counterpart of `on`, feminine in French for the same reason.
 */
export const off = text('Désactivée', 'Off', 'معطّل');

// Signing out.
export const signOutHere = text(
  'Se déconnecter de cet appareil ?',
  'Sign out of this device?',
  'تسجيل الخروج من هذا الجهاز؟',
);

/**
 * A statement without a question, so it suits the message of a dialog whose title does the asking.
 */
export const unsentLost = text(
  'Les modifications pas encore envoyées depuis cet appareil seront perdues.',
  'Changes not sent yet from this device will be lost.',
  'ستضيع التعديلات التي لم تُرسل بعد من هذا الجهاز.',
);
