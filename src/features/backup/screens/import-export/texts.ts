/*
 * Holds the words for importing files, in French, English and Arabic.
 */
import { text } from '#core/l10n/text.ts';

export const importFile = text('Importer un fichier', 'Import a file', 'استيراد ملف');
export const openWizard = text(
  "Ouvrir l'assistant d'import",
  'Open the import wizard',
  'فتح مساعد الاستيراد',
);
/**
 * Names two different rights: importing hangs on a permission, the full backup on being the owner.
 */
export const whoMay = text(
  'Pour importer des fichiers (clients, pièces…), il faut la permission « Importer des fichiers ». La sauvegarde complète est réservée au propriétaire.',
  'Importing files (customers, parts…) needs the “Import files” permission. The full backup is for the owner only.',
  'استيراد الملفات (الزبائن، القطع…) يتطلب صلاحية «استيراد الملفات». النسخة الاحتياطية الكاملة مخصصة للمالك.',
);
