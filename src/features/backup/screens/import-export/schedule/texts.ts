/*
 * Holds the wording of the weekly server backup card, with French, English and Arabic in this
 * order.
 */
import { text } from '#core/l10n/text.ts';

export const title = text(
  'Sauvegarde automatique sur le serveur',
  'Automatic server backup',
  'نسخ احتياطي تلقائي على الخادم',
);
/**
 * Quotes the title of the local backup card in all three languages to send the user there for a
 * restore. If that title changes, the quotes here must follow.
 */
export const explained = text(
  "Chaque semaine à 2 h (heure de l'atelier), une sauvegarde complète est préparée et un e-mail donne le lien vers cette page pour la télécharger, jusqu'à la suivante. Pour restaurer les données sur un appareil, utilisez « Sauvegarde sur cet appareil ».",
  'Every week at 2 am (shop time), a full backup is prepared and an e-mail links to this page to download it, until the next one is there. To restore data on a device, use “Backup on this device”.',
  'كل أسبوع على الساعة 2 صباحًا (بتوقيت الورشة)، تُحضَّر نسخة احتياطية كاملة ويصلك بريد إلكتروني برابط هذه الصفحة لتنزيلها إلى أن تتوفر التالية. لاستعادة البيانات على جهاز، استعمل «نسخة احتياطية على هذا الجهاز».',
);
export const everyWeek = text('Chaque semaine', 'Every week', 'كل أسبوع');
export const day = text('Jour', 'Day', 'اليوم');
export const email = text('E-mail de réception', 'Receiving e-mail', 'البريد الإلكتروني للاستلام');
/**
 * Stays visible after a save until the form is edited again.
 */
export const saved = text('Programmation enregistrée.', 'Schedule saved.', 'تم حفظ البرمجة.');
/**
 * Only for a blank address while the weekly backup is on. A malformed one gets the shared text for
 * invalid addresses.
 */
export const emailNeeded = text(
  'Indiquez une adresse e-mail pour recevoir les sauvegardes.',
  'Enter an email address to receive backups.',
  'أدخل بريدًا إلكترونيًا لاستلام النسخ الاحتياطية.',
);
