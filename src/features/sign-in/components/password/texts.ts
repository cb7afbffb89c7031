/*
 * Wording for choosing a new password, in French, English and Arabic: the advice beside the
 * strength bar, the labels of the two fields and the error for passwords that differ.
 */
import { text } from '#core/l10n/text.ts';

export const eightCharacters = text('8 caractères minimum', 'At least 8 characters', '8 أحرف على الأقل');
/**
 * {missing} is 8 minus the length typed so far. The 8 is written out here and in PasswordStrength,
 * so both must change together.
 */
export const moreCharacters = text(
  '8 caractères minimum · encore {missing}',
  'At least 8 characters · {missing} more',
  '8 أحرف على الأقل · بقي {missing}',
);
export const fourDifferent = text(
  'Utilisez au moins 4 caractères différents',
  'Use at least 4 different characters',
  'استخدم 4 أحرف مختلفة على الأقل',
);
/**
 * Also the advice for a password of score 1 when passwordProblem reports neither 'short' nor
 * 'repetitive'.
 */
export const noSequence = text(
  'Évitez les suites comme 1234 ou azerty',
  'Avoid sequences like 1234 or azerty',
  'تجنّب التسلسلات مثل 1234 أو azerty',
);
export const fairPassword = text('Mot de passe moyen', 'Fair password', 'كلمة مرور متوسطة');
export const goodPassword = text('Bon mot de passe', 'Good password', 'كلمة مرور جيدة');

export const newPassword = text('Nouveau mot de passe', 'New password', 'كلمة المرور الجديدة');
export const confirmNewPassword = text(
  'Confirmer le nouveau mot de passe',
  'Confirm the new password',
  'تأكيد كلمة المرور الجديدة',
);
export const passwordsNotSame = text(
  'Les deux mots de passe ne sont pas identiques.',
  'The two passwords do not match.',
  'كلمتا المرور غير متطابقتين.',
);
