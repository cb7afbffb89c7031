import { text } from '#core/l10n/text.ts';

export const on = text('Activé', 'On', 'مفعّل');
export const off = text('Désactivé', 'Off', 'معطّل');

export const appLock = text("Verrouillage de l'application", 'App lock', 'قفل التطبيق');
export const sharedDevices = text(
  'Appareils partagés au comptoir (application Android et Windows).',
  'Shared counter devices (Android and Windows app).',
  'الأجهزة المشتركة في الكونتوار (تطبيق Android وWindows).',
);
export const locksAfter = text('Verrouillage automatique après', 'Auto-lock after', 'القفل التلقائي بعد');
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
export const userSwitchExplained = text(
  "Code PIN (4 à 6 chiffres) pour passer d'un membre de l'équipe à l'autre.",
  'PIN (4 to 6 digits) to switch between team members.',
  'رمز PIN (من 4 إلى 6 أرقام) للتبديل بين أعضاء الفريق.',
);
export const pinRequired = text(
  'PIN obligatoire pour tous les membres',
  'PIN required for every member',
  'رمز PIN إلزامي لجميع الأعضاء',
);
export const pinBeforeSecrets = text(
  "Ressaisir le PIN avant d'afficher un code de déverrouillage",
  'Re-enter the PIN before showing a device unlock code',
  'إعادة إدخال رمز PIN قبل عرض رمز فتح القفل',
);

export const webSession = text('Session web', 'Web session', 'جلسة الويب');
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
export const secondFactorRequired = text(
  'Obligatoire pour Propriétaire et Administrateur',
  'Required for Owner and Admin',
  'إلزامي للمالك والمدير',
);
export const secondFactorExplained = text(
  "Les propriétaires et administrateurs sans double authentification devront l'activer à leur prochaine connexion.",
  'Owners and admins without two-factor authentication will have to turn it on at their next sign-in.',
  'سيتعيّن على المالكين والمديرين بدون مصادقة ثنائية تفعيلها عند تسجيل دخولهم التالي.',
);
