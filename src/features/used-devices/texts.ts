/*
 * Holds the words that several screens of this feature share, in French, English and Arabic in
 * that order. They serve as titles, column headings, field labels and messages, so a change to one
 * of them shows in more than one place. Words for a single screen stay in the `texts.ts` next to
 * it.
 */
import { text } from '#core/l10n/text.ts';

export const usedDevices = text("Appareils d'occasion", 'Used devices', 'الأجهزة المستعملة');
export const buyDevice = text('Acheter un appareil', 'Buy a device', 'شراء جهاز');
export const device = text('Appareil', 'Device', 'الجهاز');
export const category = text('Catégorie', 'Category', 'الفئة');
export const seller = text('Vendeur', 'Seller', 'البائع');
export const signature = text('Signature', 'Signature', 'التوقيع');
/**
 * One heading for both kinds of number, as a computer has a serial number where a phone has an
 * IMEI.
 */
export const serial = text('IMEI / N° de série', 'IMEI / serial no.', 'IMEI / الرقم التسلسلي');
export const askingPrice = text('Prix demandé', 'Asking price', 'السعر المطلوب');
export const boughtFor = text('Achat', 'Bought for', 'سعر الشراء');
/**
 * Heads the date column of the list and also labels its period filter.
 */
export const boughtOn = text('Acheté le', 'Bought on', 'تاريخ الشراء');
export const notLoaded = text(
  "Impossible de charger les appareils d'occasion.",
  'The used devices could not be loaded.',
  'تعذّر تحميل الأجهزة المستعملة.',
);
/**
 * A hint under the reason field of the status dialog, where free text is saved as the member typed
 * it.
 */
export const sellerStaysOut = text(
  "N'écrivez pas l'identité du vendeur ici.",
  'Do not write the seller identity here.',
  'لا تكتب هوية البائع هنا.',
);

export const isOff = text(
  "Rachat d'occasion désactivé",
  'Used-device buyback is off',
  'شراء الأجهزة المستعملة غير مفعّل',
);
/**
 * Quotes the names of the menu and of two permissions as the member reads them, so it has to
 * follow if one of those is renamed.
 */
export const turnOn = text(
  "Activez le rachat d'appareils d'occasion depuis le site web, dans Paramètres › Modules. Le menu « Occasions » apparaît alors pour les utilisateurs qui ont la permission « Gérer les occasions » ou « Vendre au comptoir ».",
  'Turn on used-device buyback on the website, in Settings › Modules. The “Used devices” menu then shows for users with the “Manage used devices” or “Counter sales” permission.',
  'فعّل شراء الأجهزة المستعملة من الموقع، في الإعدادات › الوحدات. تظهر عندها قائمة «المستعمل» للمستخدمين الذين لديهم صلاحية «إدارة الأجهزة المستعملة» أو «البيع في المحل».',
);
export const restricted = text('Accès réservé', 'Restricted', 'وصول محدود');
/**
 * Names the same two rights that the list screen asks for, of which one is enough.
 */
export const neededRights = text(
  'Il faut la permission « Gérer les occasions » ou « Vendre au comptoir ».',
  'You need the “Manage used devices” or “Counter sales” permission.',
  'تحتاج إلى صلاحية «إدارة الأجهزة المستعملة» أو «البيع في المحل».',
);
