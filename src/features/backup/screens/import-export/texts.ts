import { text } from '#core/l10n/text.ts';

export const importFile = text('Importer un fichier', 'Import a file', 'استيراد ملف');
export const openWizard = text(
  "Ouvrir l'assistant d'import",
  'Open the import wizard',
  'فتح مساعد الاستيراد',
);
export const onWebsite = text(
  "L'import de fichiers (clients, pièces…) et l'export complet des données se font depuis le site web.",
  'Importing files (customers, parts…) and the full data export are done on the website.',
  'يتم استيراد الملفات (الزبائن، القطع…) والتصدير الكامل للبيانات من الموقع.',
);
