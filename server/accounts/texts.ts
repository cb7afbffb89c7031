/*
 * Holds the wording of the errors and pages around accounts, each text in French, English and
 * Arabic, in that order. Single texts are exported by name, while those for passwords and PINs are
 * grouped by the problem found, so that a check can return a key and its caller look the text up.
 * Limits appear as plain wording, and nothing here ties them to the checks themselves.
 */
import type { PasswordProblem } from '#core/auth/password-problem.ts';
import { pinForm } from '#core/auth/texts.ts';
import { type Text, text } from '#core/l10n/text.ts';

// Errors that the app shows under the fields of a form.

export const reasonLength = text('Au plus 200 caractères.', 'At most 200 characters.', 'بحد أقصى 200 حرف.');
/**
 * A changed limit has to be rewritten in all three languages.
 */
export const nameLength = text(
  'Entre 2 et 150 caractères.',
  'Between 2 and 150 characters.',
  'بين 2 و150 حرفًا.',
);
export const wrongPassword = text('Mot de passe incorrect.', 'Wrong password.', 'كلمة المرور غير صحيحة.');
export const noPasswordYet = text(
  "Choisissez d'abord un mot de passe.",
  'Choose a password first.',
  'اختر كلمة مرور أولًا.',
);
export const wrongPin = text('Code PIN incorrect.', 'Wrong PIN.', 'رمز PIN غير صحيح.');
/**
 * Names no waiting time, since the text has no place to fill one in.
 */
export const pinResting = text(
  "Trop d'essais. Réessayez plus tard.",
  'Too many attempts. Try again later.',
  'محاولات كثيرة. حاول لاحقًا.',
);

export const roleNameLength = text(
  'Entre 2 et 40 caractères.',
  'Between 2 and 40 characters.',
  'بين حرفين و40 حرفًا.',
);
export const nameTaken = text('Ce nom est déjà pris.', 'This name is taken.', 'هذا الاسم مستعمل.');
export const phoneOfMember = text(
  "Ce numéro est déjà celui d'un membre de l'équipe.",
  'A team member already has this number.',
  'هذا الرقم مسجّل لعضو في الفريق.',
);
/**
 * Protects the shop, whoever makes the change, while `ownAccess` protects the person who is making
 * it.
 */
export const lastOwner = text(
  'Il doit rester au moins un propriétaire.',
  'At least one owner must remain.',
  'يجب أن يبقى مالك واحد على الأقل.',
);
export const ownAccess = text(
  "Vous perdriez vous-même l'accès à la gestion de l'équipe. Demandez à un autre responsable.",
  'You would lose your own access to managing the team. Ask another manager.',
  'ستفقد أنت نفسك صلاحية إدارة الفريق. اطلب ذلك من مسؤول آخر.',
);

// On the pages that mailed links open.
export const linkExpired = text(
  "Ce lien n'est plus valable. Demandez-en un nouveau.",
  'This link is no longer valid. Request a new one.',
  'لم يعد هذا الرابط صالحًا. اطلب رابطًا جديدًا.',
);
export const addressConfirmed = text(
  'Votre adresse e-mail est vérifiée.',
  'Your email address is verified.',
  'تم التحقق من بريدك الإلكتروني.',
);
export const newPassword = text('Nouveau mot de passe', 'New password', 'كلمة المرور الجديدة');
export const save = text('Enregistrer', 'Save', 'حفظ');
export const passwordSaved = text(
  "Mot de passe enregistré. Connectez-vous dans l'application.",
  'Password saved. Sign in with it in the app.',
  'تم حفظ كلمة المرور. سجّل الدخول بها في التطبيق.',
);

/**
 * The type asks for a text for each `PasswordProblem`, so a newly added problem does not compile
 * until it has one here. By these texts, "abcabcab" is long enough but too repetitive, with only 3
 * different characters.
 */
export const passwordProblems: Readonly<Record<PasswordProblem, Text>> = {
  short: text('8 caractères minimum', 'At least 8 characters', '8 أحرف على الأقل'),
  repetitive: text(
    'Utilisez au moins 4 caractères différents',
    'Use at least 4 different characters',
    'استخدم 4 أحرف مختلفة على الأقل',
  ),
  sequence: text(
    'Évitez les suites comme 1234 ou azerty',
    'Avoid sequences like 1234 or azerty',
    'تجنّب التسلسلات مثل 1234 أو azerty',
  ),
};

/**
 * `form` reuses the text from the core, so that a malformed PIN is described in the same words
 * there and here.
 */
export const pinProblems = {
  form: pinForm,
  simple: text(
    'Code trop simple : évitez 1234 ou 0000.',
    'Too simple: avoid 1234 or 0000.',
    'الرمز بسيط جدًا: تجنّب 1234 أو 0000.',
  ),
};
