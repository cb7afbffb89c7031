/*
 * Words of the backup password dialog, where all but backupPassword appear only when a new
 * password is chosen.
 */
import { text } from '#core/l10n/text.ts';

export const backupPassword = text(
  'Mot de passe de la sauvegarde',
  'Backup password',
  'كلمة مرور النسخة الاحتياطية',
);
export const cannotOpenWithout = text(
  'Au moins 8 caractères. Sans ce mot de passe, la sauvegarde ne peut pas être ouverte.',
  'At least 8 characters. Without this password the backup cannot be opened.',
  '8 أحرف على الأقل. بدون كلمة المرور هذه لا يمكن فتح النسخة الاحتياطية.',
);
export const confirmPassword = text('Confirmer le mot de passe', 'Confirm the password', 'تأكيد كلمة المرور');
/**
 * Matches the dialog's own check, so 7 characters give this error and 8 pass. The number also
 * stands in cannotOpenWithout.
 */
export const tooShort = text('Au moins 8 caractères', 'At least 8 characters', '8 أحرف على الأقل');
export const notSame = text(
  'Les mots de passe ne correspondent pas',
  'The passwords do not match',
  'كلمتا المرور غير متطابقتين',
);
