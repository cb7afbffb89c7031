/*
 * Holds the wording of the local backup card, its automatic section, the file list and the folder
 * dialog. Each text takes French, English and Arabic in this order, and the components turn it
 * into the user's language with t. Several texts state how backups behave, so they have to change
 * along with that behaviour.
 */
import { text } from '#core/l10n/text.ts';

export const title = text(
  'Sauvegarde sur cet appareil',
  'Backup on this device',
  'نسخة احتياطية على هذا الجهاز',
);
/**
 * Makes two promises about the content of the file, what is in it and what is left out. Both must
 * stay true if the content of a backup changes.
 */
export const explained = text(
  "Toutes les données et photos de cet appareil dans un fichier chiffré, sans connexion. Les codes de déverrouillage des clients n'y sont pas.",
  "All of this device's data and photos in one encrypted file, offline. Customers' unlock codes are not in it.",
  'كل بيانات وصور هذا الجهاز في ملف مشفّر، دون إنترنت. لا يتضمن رموز فتح أجهزة الزبائن.',
);
export const backUpNow = text('Sauvegarder maintenant', 'Back up now', 'احفظ نسخة الآن');
export const preparing = text(
  'Préparation de la sauvegarde…',
  'Preparing the backup…',
  'جارٍ تحضير النسخة الاحتياطية…',
);
export const saved = text('Sauvegarde enregistrée', 'Backup saved', 'تم حفظ النسخة الاحتياطية');

export const automatic = text('Sauvegarde automatique', 'Automatic backup', 'نسخ احتياطي تلقائي');
/**
 * Describes the usual daily run. Besides that, the section asks for a check as soon as the switch
 * is turned on with a password set, or a password is saved.
 */
export const automaticExplained = text(
  'Une sauvegarde chiffrée par jour, au premier démarrage de la journée, dans le dossier choisi (clé USB, dossier synchronisé…).',
  'One encrypted backup a day, when the app first starts that day, in the folder you choose (USB drive, synced folder...).',
  'نسخة احتياطية مشفرة كل يوم، عند أول تشغيل في اليوم، في المجلد المختار (ذاكرة USB أو مجلد متزامن…).',
);
export const everyDay = text(
  'Sauvegarde automatique quotidienne',
  'Daily automatic backup',
  'نسخ احتياطي تلقائي يومي',
);
/**
 * Appears only while the switch is on and no password is known.
 */
export const needsPassword = text(
  'Définissez le mot de passe de sauvegarde pour que la sauvegarde automatique puisse démarrer.',
  'Set the backup password so the automatic backup can start.',
  'حدّد كلمة مرور النسخ الاحتياطي ليبدأ النسخ التلقائي.',
);
/**
 * This and the next text label the same button, depending on whether a password is already set.
 */
export const changePassword = text('Changer le mot de passe', 'Change the password', 'تغيير كلمة المرور');
export const setPassword = text('Définir le mot de passe', 'Set the password', 'تحديد كلمة المرور');
export const passwordExplained = text(
  'Le mot de passe est gardé de façon sécurisée sur cet appareil. Notez-le : il faut le même pour restaurer.',
  'The password is kept securely on this device. Write it down: the same one is needed to restore.',
  'كلمة المرور محفوظة بأمان على هذا الجهاز. دوّنها: نفسها مطلوبة للاستعادة.',
);
/**
 * Confirms a first password as well as a changed one, so it must fit both.
 */
export const passwordSaved = text('Mot de passe enregistré', 'Password saved', 'تم حفظ كلمة المرور');

/**
 * Used twice, as the heading over the current folder and as the title of the dialog that chooses
 * one.
 */
export const folder = text('Dossier de sauvegarde', 'Backup folder', 'مجلد النسخ الاحتياطي');
/**
 * Shown in place of a path when the settings name no folder. Pressing the button for the default
 * folder leads back to this text.
 */
export const appFolder = text("Dossier de l'application", 'App folder', 'مجلد التطبيق');
export const chooseFolder = text('Choisir un dossier', 'Choose a folder', 'اختيار مجلد');
export const defaultFolder = text('Dossier par défaut', 'Default folder', 'المجلد الافتراضي');
export const chooseThisFolder = text('Choisir ce dossier', 'Choose this folder', 'اختيار هذا المجلد');
export const folderAbove = text('Dossier parent', 'Parent folder', 'المجلد الأعلى');
/**
 * For a folder that did open but has no folders inside. One that could not be opened gets the next
 * text instead.
 */
export const noFolders = text('Aucun dossier ici.', 'No folder here.', 'لا توجد مجلدات هنا.');
export const folderNotOpened = text(
  'Ce dossier est introuvable ou inaccessible.',
  'This folder is missing or cannot be opened.',
  'هذا المجلد غير موجود أو لا يمكن الوصول إليه.',
);

export const keptCount = text(
  'Sauvegardes automatiques conservées',
  'Automatic backups kept',
  'عدد النسخ التلقائية المحفوظة',
);

/**
 * Also stands in when no run is stored, but not after a failure, as earlier backups may exist
 * then.
 */
export const noRun = text(
  "Aucune sauvegarde automatique pour l'instant.",
  'No automatic backup yet.',
  'لا يوجد نسخ تلقائي حتى الآن.',
);
/**
 * LastRun fills {time} with the formatted date and time, so the placeholder must be spelled the
 * same in all three languages.
 */
export const lastRun = text(
  'Dernière sauvegarde automatique : {time}',
  'Last automatic backup: {time}',
  'آخر نسخ تلقائي: {time}',
);
/**
 * Appears under the time of the last backup, not instead of it, because the backup itself
 * succeeded.
 */
export const wentToAppFolder = text(
  "Le dossier choisi est introuvable ou inaccessible : la dernière sauvegarde est dans le dossier de l'application. Rebranchez la clé ou choisissez un autre dossier.",
  'The chosen folder is missing or not writable: the last backup went to the app folder. Plug the drive back in or choose another folder.',
  'المجلد المختار غير موجود أو لا يمكن الوصول إليه: آخر نسخة في مجلد التطبيق. أعد توصيل الذاكرة أو اختر مجلدًا آخر.',
);
/**
 * Shown only while automatic backup is on, as the second sentence would be untrue otherwise.
 */
export const lastRunFailed = text(
  "La dernière sauvegarde automatique a échoué. Nouvel essai dans l'heure.",
  'The last automatic backup failed. It will be tried again within the hour.',
  'فشل آخر نسخ تلقائي. ستتم المحاولة مجددًا خلال ساعة.',
);

export const backupsHere = text(
  'Sauvegardes sur cet appareil',
  'Backups on this device',
  'النسخ الاحتياطية على هذا الجهاز',
);
export const noBackups = text(
  'Aucune sauvegarde dans ce dossier.',
  'No backup in this folder.',
  'لا توجد نسخ احتياطية في هذا المجلد.',
);
export const madeByItself = text('Automatique', 'Automatic', 'تلقائي');
export const restore = text('Restaurer', 'Restore', 'استعادة');
/**
 * Explains why the rows above it have no restore button. It needs at least one file, so an empty
 * list does not show it.
 */
export const restoreOnNewDevice = text(
  'La restauration se fait sur un appareil fraîchement activé, sans données.',
  'Restore is done on a freshly activated device with no data.',
  'تتم الاستعادة على جهاز مُفعَّل حديثًا بلا بيانات.',
);
