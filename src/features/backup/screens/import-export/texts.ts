import { text } from '#core/l10n/text.ts';

export const importFile = text('Importer un fichier', 'Import a file', 'استيراد ملف');
export const importExplained = text(
  "Importez vos clients, pièces, fournisseurs ou réparations en cours depuis un fichier Excel ou CSV. Les lignes sont vérifiées avant l'import et le dernier import peut être annulé pendant 7 jours.",
  'Import your customers, parts, suppliers or repairs in progress from an Excel or CSV file. Rows are checked before the import, and the last import can be undone for 7 days.',
  'استورد زبائنك أو قطع الغيار أو الموردين أو الإصلاحات الجارية من ملف Excel أو CSV. يتم التحقق من الأسطر قبل الاستيراد ويمكن إلغاء آخر استيراد خلال 7 أيام.',
);
export const openWizard = text(
  "Ouvrir l'assistant d'import",
  'Open the import wizard',
  'فتح مساعد الاستيراد',
);
export const onWebsite = text(
  "L'import de fichiers (clients, pièces…) et l'export complet des données se font depuis le site web.",
  'Importing files (customers, parts…) and the full data export are done on the website.',
  'يتم استيراد الملفات (العملاء، القطع…) والتصدير الكامل للبيانات من الموقع.',
);
