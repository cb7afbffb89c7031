/*
 * Wording for the security settings, in French, English and Arabic. Besides labels it holds longer
 * explanations, some of which state rules such as the length of a PIN or the meaning of 0. Those
 * rules are typed into the sentences, so the texts have to be kept in step with them by hand.
 */
import { text } from '#core/l10n/text.ts';

/**
 * Shared by all the yes/no rows of the screen, so the word has to fit each label it can stand
 * beside.
 */
export const on = text('Activé', 'On', 'مفعّل');
export const off = text('Désactivé', 'Off', 'معطّل');

export const appLock = text("Verrouillage de l'application", 'App lock', 'قفل التطبيق');
export const sharedDevices = text(
  'Sur chaque appareil, pour les membres qui y ont un code PIN ou la biométrie.',
  'On each device, for members who have a PIN or biometrics there.',
  'على كل جهاز، للأعضاء الذين لديهم عليه رمز PIN أو بصمة.',
);
export const locksAfter = text('Verrouillage automatique après', 'Auto-lock after', 'القفل التلقائي بعد');
/**
 * The row's value is a bare number of minutes. This hint is where the reader learns that 0 turns
 * the auto-lock off.
 */
export const locksAfterExplained = text(
  "Minutes d'inactivité, 0 = jamais. L'application revient à l'écran de code PIN.",
  'Minutes of inactivity, 0 = never. The app returns to the PIN screen.',
  'دقائق عدم النشاط، 0 = أبدًا. يعود التطبيق إلى شاشة رمز PIN.',
);
export const biometrics = text(
  'Biométrie autorisée (empreinte, Windows Hello)',
  'Allow biometrics (fingerprint, Windows Hello)',
  'السماح بالمصادقة البيومترية (بصمة الإصبع، Windows Hello)',
);

export const userSwitch = text("Changement d'utilisateur", 'User switch', 'تبديل المستخدم');
/**
 * Changing the permitted length of a PIN means editing “4 to 6” in each of the three strings.
 */
export const userSwitchExplained = text(
  "Code PIN (4 à 6 chiffres) pour passer d'un membre de l'équipe à l'autre, ou mot de passe pour ceux qui n'ont pas de code PIN.",
  'PIN (4 to 6 digits) to switch between team members, or the password for those without a PIN.',
  'رمز PIN (من 4 إلى 6 أرقام) للتبديل بين أعضاء الفريق، أو كلمة المرور لمن ليس لديه رمز PIN.',
);
/**
 * Two different codes meet in this sentence: the member's PIN, which is typed again, and the
 * unlock code of a device, which is then shown. A translation has to keep them apart.
 */
export const pinBeforeSecrets = text(
  "Ressaisir le PIN avant d'afficher un code de déverrouillage",
  'Re-enter the PIN before showing a device unlock code',
  'إعادة إدخال رمز PIN قبل عرض رمز فتح القفل',
);

export const webSession = text('Session sur le site web', 'Session on the website', 'الجلسة على الموقع');
/**
 * Names no unit, because the value beside it already comes with its minutes.
 */
export const signsOutAfter = text(
  'Déconnexion après inactivité',
  'Sign out after inactivity',
  'تسجيل الخروج بعد عدم النشاط',
);

export const secondFactor = text(
  'Vérification en deux étapes (2FA)',
  'Two-step verification (2FA)',
  'التحقق بخطوتين (2FA)',
);
/**
 * This is the whole content of its group on the screen, so it has to say by itself where the
 * second factor is turned on and who decides about it.
 */
export const secondFactorExplained = text(
  "Chacun l'active pour son compte sur le site web. Un deuxième code lui est alors demandé à chaque connexion par internet. L'application ne l'impose à personne.",
  'Members turn it on for their own account on the website. They are then asked for a second code at each sign-in over the internet. The app requires it of nobody.',
  'يفعّلها كل عضو لحسابه من الموقع، فيُطلب منه رمز ثانٍ عند كل تسجيل دخول عبر الإنترنت. لا يفرضها التطبيق على أحد.',
);
