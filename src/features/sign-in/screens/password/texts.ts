/*
 * Texts for the two ways to replace a password: resetting a forgotten one, and changing one that a
 * manager has set. Each is given in French, English and Arabic, in that order. Words in braces are
 * placeholders filled in by the caller, so their names must match across the languages and the
 * call.
 */
import { text } from '#core/l10n/text.ts';

// A forgotten password.
export const forgotTitle = text('Mot de passe oublié', 'Forgot password', 'نسيت كلمة المرور');
export const byCode = text(
  'Recevez un code par SMS pour choisir un nouveau mot de passe.',
  'Get a code by SMS to choose a new password.',
  'استلم رمزًا عبر SMS لاختيار كلمة مرور جديدة.',
);
/**
 * Serves twice in the new password step: as the page title and as the label of the first field.
 */
export const newPasswordTitle = text('Nouveau mot de passe', 'New password', 'كلمة مرور جديدة');
/**
 * NewPasswordStep fills {phone} with the number formatted for display.
 */
export const forAccount = text('Pour le compte {phone}.', 'For the account {phone}.', 'للحساب {phone}.');
export const confirmPassword = text('Confirmer', 'Confirm', 'التأكيد');
export const saveAndSignIn = text('Enregistrer et se connecter', 'Save and sign in', 'حفظ وتسجيل الدخول');
/**
 * Handed to newPasswordProblems by the reset flow; the change of a temporary password passes a
 * different text for the same case.
 */
export const passwordsDiffer = text(
  'Les deux mots de passe ne correspondent pas.',
  'The two passwords do not match.',
  'كلمتا المرور غير متطابقتين.',
);
/**
 * Leads from the phone step to the e-mail step; bySmsInstead leads back.
 */
export const byEmail = text(
  'Recevoir un lien par e-mail',
  'Get a link by email',
  'استلام رابط عبر البريد الإلكتروني',
);
/**
 * Says up front that the address must be verified, since the message after sending can't tell a
 * member why no link came.
 */
export const whichAccount = text(
  "Indiquez le téléphone ou l'adresse e-mail de votre compte. Le lien n'est envoyé qu'à une adresse e-mail vérifiée.",
  "Enter your account's phone or email address. The link only goes to a verified email address.",
  'أدخل رقم هاتف حسابك أو بريده الإلكتروني. لا يُرسل الرابط إلا إلى بريد إلكتروني تم التحقق منه.',
);
export const phoneOrEmail = text('Téléphone ou e-mail', 'Phone or email', 'الهاتف أو البريد الإلكتروني');
/**
 * Shown when addressIn finds neither an e-mail address nor a phone in text that isn't blank.
 */
export const invalidIdentifier = text(
  'Saisissez un numéro de mobile ou une adresse e-mail valide.',
  'Enter a valid mobile number or email address.',
  'أدخل رقم هاتف محمول أو بريدًا إلكترونيًا صحيحًا.',
);
export const sendLink = text('Envoyer le lien', 'Send the link', 'إرسال الرابط');
/**
 * The wording stays conditional on purpose of privacy: it is the same whether or not an account
 * matches, and a firmer text would reveal which accounts exist. The 60 minutes are written out in
 * all three languages, so they have to be kept in step with the real lifetime of the link by hand.
 */
export const linkSent = text(
  "Si un compte avec une adresse e-mail vérifiée correspond, un lien valable 60 minutes vient d'être envoyé. Pensez à regarder dans les courriers indésirables.",
  'If an account with a verified email matches, a link valid for 60 minutes is on its way. Check your spam folder too.',
  'إذا كان هناك حساب مطابق ببريد إلكتروني تم التحقق منه، فقد أُرسل إليه رابط صالح لمدة 60 دقيقة. تحقّق أيضًا من مجلد الرسائل غير المرغوب فيها.',
);
export const bySmsInstead = text(
  'Recevoir plutôt un code par SMS',
  'Get a code by SMS instead',
  'استلام رمز عبر SMS بدلًا من ذلك',
);

// A password that a manager has set and that must be changed.
export const choosePassword = text(
  'Choisissez votre mot de passe',
  'Choose your password',
  'اختر كلمة مرورك',
);
/**
 * Explains why the page asks for a change at all, as the member hasn't requested one.
 */
export const managerGaveOne = text(
  'Votre responsable vous a donné un mot de passe temporaire. Choisissez votre propre mot de passe pour continuer.',
  'Your manager gave you a temporary password. Choose your own password to continue.',
  'أعطاك المسؤول كلمة مرور مؤقتة. اختر كلمة مرورك الخاصة للمتابعة.',
);
export const temporaryPassword = text('Mot de passe temporaire', 'Temporary password', 'كلمة المرور المؤقتة');
