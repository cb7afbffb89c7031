/*
 * Wording for the settings about syncing and photo storage on the shop's devices. Each entry is a
 * constant built once on import, with its French, English and Arabic text in that order.
 */
import { text } from '#core/l10n/text.ts';

export const synchronisation = text('Synchronisation', 'Synchronisation', 'المزامنة');
export const appliedNextTime = text(
  'Les appareils appliquent ces réglages à leur prochaine synchronisation.',
  'Devices apply these settings at their next sync.',
  'تُطبّق الأجهزة هذه الإعدادات عند مزامنتها التالية.',
);
/**
 * The phrase is left open in all three languages, so the interval has to be shown right after it.
 */
export const syncsEvery = text('Synchroniser toutes les', 'Sync every', 'المزامنة كل');
export const syncsEveryExplained = text(
  "En plus du retour de la connexion, de l'ouverture de l'application et du bouton « Synchroniser maintenant ».",
  'In addition to reconnection, app resume and the “Sync now” button.',
  'بالإضافة إلى عودة الاتصال وفتح التطبيق وزر «زامِن الآن».',
);
export const photoDownload = text('Téléchargement des photos', 'Photo download', 'تنزيل الصور');
/**
 * Keyed by code, so 'on_demand' finds “On demand”. `get` returns undefined for a code that is not
 * listed, so a caller needs a fallback.
 */
export const photoDownloads = new Map([
  ['always', text('Toujours', 'Always', 'دائمًا')],
  ['on_demand', text('À la demande', 'On demand', 'عند الطلب')],
]);
export const wifiOnly = text('Wi-Fi uniquement', 'Wi-Fi only', 'عبر Wi-Fi فقط');
/**
 * The 500 MB is typed into all three strings and not filled in from a value, so a different limit
 * means editing each of them.
 */
export const photoDownloadExplained = text(
  "Chaque appareil garde jusqu'à 500 Mo de photos déjà sur le serveur. Les autres se téléchargent quand on les ouvre.",
  'Each device keeps up to 500 MB of photos that are on the server. The others are downloaded when they are opened.',
  'يحتفظ كل جهاز بما يصل إلى 500 ميغابايت من الصور الموجودة على الخادم. تُنزَّل الصور الأخرى عند فتحها.',
);

export const resetLocalData = text(
  'Réinitialiser les données locales',
  'Reset local data',
  'إعادة تعيين البيانات المحلية',
);
export const resetExplained = text(
  'Efface les données de cet appareil puis les télécharge à nouveau depuis le serveur.',
  "Erases this device's data, then downloads it again from the server.",
  'يمسح بيانات هذا الجهاز ثم يعيد تنزيلها من الخادم.',
);
