/*
 * Words for restoring a backup, from the choice of a file to the outcome in the snack bar.
 */
import { text } from '#core/l10n/text.ts';

export const restoreBackup = text('Restaurer une sauvegarde', 'Restore a backup', 'استعادة نسخة احتياطية');
export const restoring = text('Restauration en cours…', 'Restoring…', 'جارٍ الاستعادة…');
export const restored = text('Sauvegarde restaurée', 'Backup restored', 'تمت استعادة النسخة الاحتياطية');
/**
 * Passed by useRestore to its action as the text for a failure, while restored follows a success.
 */
export const backupFailed = text('La sauvegarde a échoué', 'The backup failed', 'فشلت النسخة الاحتياطية');
export const fileGone = text(
  'Ce fichier est introuvable. Rebranchez la clé où il se trouve, puis réessayez.',
  'This file is missing. Plug the drive that it is on back in, then try again.',
  'هذا الملف غير موجود. أعد توصيل الذاكرة التي يوجد عليها ثم حاول مجددًا.',
);
