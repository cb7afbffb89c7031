/*
 * Holds the words of the accounting export and the server backup, each in French, English and
 * Arabic in that order, since text takes them by position. Components pass an entry to t, while
 * the forms hand entries over untranslated as check and failure messages. Several entries repeat
 * limits or names that are set elsewhere, so a change on one side needs the same change on the
 * other.
 */
import { text } from '#core/l10n/text.ts';

/**
 * Names both backups and exports because the two cards and the download share it as their offline
 * message.
 */
export const serverNeeded = text(
  'Connexion requise : la sauvegarde et les exports se préparent sur le serveur.',
  'Connection required: backups and exports are prepared on the server.',
  'الاتصال مطلوب: تُحضَّر النسخة الاحتياطية والتصديرات على الخادم.',
);
export const listNotLoaded = text(
  'Impossible de charger la liste.',
  'Could not load the list.',
  'تعذر تحميل القائمة.',
);
/**
 * Used for the rateLimited answer to a backup request.
 */
export const tooManyRequests = text(
  'Trop de demandes. Réessayez dans quelques minutes.',
  'Too many requests. Try again in a few minutes.',
  'طلبات كثيرة. أعد المحاولة بعد بضع دقائق.',
);

export const download = text('Télécharger', 'Download', 'تنزيل');
/**
 * Takes the place of the status in a row whose job has expired.
 */
export const expired = text('Expiré', 'Expired', 'منتهي الصلاحية');

export const fullBackup = text('Sauvegarde complète', 'Full backup', 'نسخة احتياطية كاملة');
/**
 * Tells the user how long a backup stays available, what is left out and that a notification
 * comes. The backup card enforces none of this, so the text must follow what the server does.
 */
export const fullBackupExplained = text(
  "Toutes les données de l'atelier, sauf les codes de déverrouillage des clients, dans un fichier ZIP à garder comme archive : l'application ne peut pas le restaurer. Vous recevez une notification quand il est prêt. La dernière sauvegarde reste téléchargeable jusqu'à la suivante, 30 jours au plus.",
  "All the shop's data, except customers' unlock codes, in a ZIP file to keep as an archive: the app cannot restore it. You get a notification when it is ready. The latest backup can be downloaded until the next one is there, for 30 days at most.",
  'كل بيانات الورشة، ما عدا رموز فتح أجهزة الزبائن، في ملف ZIP للأرشيف: لا يمكن للتطبيق استعادته. يصلك إشعار عندما يكون جاهزًا. يمكن تنزيل آخر نسخة احتياطية إلى أن تتوفر التالية، 30 يومًا على الأكثر.',
);
export const backupUnderWay = text(
  'Sauvegarde en cours de préparation…',
  'Preparing the backup…',
  'جارٍ تحضير النسخة الاحتياطية…',
);
export const includePhotos = text('Inclure les photos', 'Include photos', 'تضمين الصور');
export const optionalPassword = text(
  'Mot de passe (facultatif)',
  'Password (optional)',
  'كلمة المرور (اختيارية)',
);
/**
 * The 8 is also written into the check of the backup form and into passwordTooShort; all three
 * must agree.
 */
export const passwordExplained = text(
  "8 caractères au moins. Sans ce mot de passe, le fichier ne s'ouvre pas.",
  'At least 8 characters. Without this password the file cannot be opened.',
  '8 أحرف على الأقل. بدون كلمة المرور هذه لا يُفتح الملف.',
);
export const passwordTooShort = text(
  'Le mot de passe doit faire au moins 8 caractères.',
  'The password must be at least 8 characters.',
  'يجب أن تتكون كلمة المرور من 8 أحرف على الأقل.',
);
export const startBackup = text('Lancer une sauvegarde', 'Start a backup', 'إنشاء نسخة احتياطية');
/**
 * Serves twice in the backup form: for failures without a case of their own, and as the form's
 * general failed text.
 */
export const backupNotStarted = text(
  "La sauvegarde n'a pas pu être lancée.",
  'The backup could not be started.',
  'تعذر بدء النسخة الاحتياطية.',
);
export const noBackup = text(
  "Aucune sauvegarde pour l'instant.",
  'No backup yet.',
  'لا توجد نسخة احتياطية حتى الآن.',
);
export const zipBackup = text('Sauvegarde ZIP', 'ZIP backup', 'نسخة احتياطية ZIP');

/**
 * Title of the card and also the name of each accounting job in the list.
 */
export const accountingExport = text('Export comptable', 'Accounting export', 'تصدير محاسبي');
export const accountingExplained = text(
  'Paiements reçus et factures émises sur une période (1 an maximum), pour votre comptable.',
  'Payments received and invoices issued over a period (1 year at most), for your accountant.',
  'المدفوعات المستلمة والفواتير الصادرة خلال فترة (سنة كحد أقصى)، لمحاسبك.',
);
export const accountingMonths = text(
  "Ce qu'un appareil envoie en retard figure dans l'export du jour où il l'envoie, avec sa propre date. Les acomptes repris d'un autre logiciel n'y figurent pas.",
  'What a device sends late stands in the export of the day when it is sent, with its own date. Deposits imported from another program are left out.',
  'ما يرسله جهاز متأخرًا يظهر في تصدير يوم إرساله بتاريخه الأصلي. ولا تظهر العربونات المستوردة من برنامج آخر.',
);
export const format = text('Format', 'Format', 'الصيغة');
export const twoSheets = text('Excel (2 feuilles)', 'Excel (2 sheets)', 'Excel (ورقتان)');
/**
 * Because this choice arrives as one ZIP, fileNameOf gives a csv job the ending zip.
 */
export const twoFiles = text('CSV (2 fichiers dans un ZIP)', 'CSV (2 files in a ZIP)', 'CSV (ملفان في ZIP)');
export const prepareExport = text("Préparer l'export", 'Prepare the export', 'تحضير التصدير');
/**
 * Quotes the heading in myExports in all three languages; renaming that one means changing this
 * too.
 */
export const exportUnderWay = text(
  'Export en préparation : il apparaîtra dans « Mes exports ».',
  'Export being prepared: it will appear in “My exports”.',
  'التصدير قيد التحضير: سيظهر في «تصديراتي».',
);
/**
 * The number is MOST_DAYS of the accounting card, written out by hand.
 */
export const periodTooLong = text(
  'La période ne peut pas dépasser 366 jours.',
  'The period cannot exceed 366 days.',
  'لا يمكن أن تتجاوز الفترة 366 يومًا.',
);
/**
 * Answers a period that was refused as invalid after the form's own length check let it pass.
 */
export const periodRefused = text(
  'Période invalide : la fin doit suivre le début, sur 1 an au plus.',
  'Invalid period: the end must follow the start, 1 year at most.',
  'فترة غير صالحة: يجب أن تلي النهاية البداية، لمدة سنة كحد أقصى.',
);
export const reportsRightNeeded = text(
  'Il faut la permission « Rapports financiers ».',
  'The “Financial reports” permission is needed.',
  'يلزم إذن «التقارير المالية».',
);
export const exportNotStarted = text(
  "L'export n'a pas pu être lancé.",
  'The export could not be started.',
  'تعذر بدء التصدير.',
);
export const myExports = text('Mes exports', 'My exports', 'تصديراتي');
export const noExport = text('Aucun export récent.', 'No recent export.', 'لا توجد تصديرات حديثة.');
/**
 * ExportJobList fills {count} with the formatted mostExports, so the placeholder must stay in each
 * language.
 */
export const latestOnly = text(
  'Les {count} derniers fichiers sont affichés.',
  'The latest {count} files are shown.',
  'تُعرض آخر {count} ملفات.',
);
