/*
 * Holds the words of the counter screen outside its gallery and payment parts, in French, English
 * and Arabic. The title of the sales history is passed on from the feature's own texts, so the
 * screen can take it from here as well.
 */
import { text } from '#core/l10n/text.ts';

export { salesHistory } from '../../texts.ts';

export const counterSale = text('Vente au comptoir', 'Counter sale', 'البيع المباشر');
export const notAllowed = text('Ventes non autorisées', 'Sales not allowed', 'المبيعات غير مسموحة');
export const notAllowedMessage = text(
  'Votre rôle ne permet pas de vendre au comptoir.',
  'Your role does not allow counter sales.',
  'دورك لا يسمح بالبيع المباشر.',
);
export const turnedOff = text(
  'Ventes au comptoir désactivées',
  'Counter sales are turned off',
  'البيع المباشر معطّل',
);
/**
 * Spells out a path through the website's settings, so it has to follow if those menus are
 * renamed.
 */
export const turnOnInSettings = text(
  'Activez-les depuis le site web, dans Paramètres › Paiements.',
  'Turn them on on the website, in Settings › Payments.',
  'فعّله من الموقع، في الإعدادات › المدفوعات.',
);
export const offline = text(
  'Hors ligne : les ventes sont enregistrées sur cet appareil et partiront à la prochaine synchronisation.',
  'Offline: sales are kept on this device and sent at the next sync.',
  'غير متصل: تُحفظ المبيعات على هذا الجهاز وتُرسل عند المزامنة التالية.',
);

/**
 * `RegisterState` picks between this text and the next by whether a cash session is open.
 */
export const registerOpen = text('Caisse ouverte', 'Cash register open', 'الصندوق مفتوح');
export const registerClosed = text('Caisse fermée', 'Cash register closed', 'الصندوق مغلق');
/**
 * Also describes F4 in the shortcut bar.
 */
export const priceTier = text('Tarif', 'Tier', 'التسعيرة');
export const tiersNeedPermission = text(
  'Les tarifs B et C demandent la permission « Vendre en demi-gros et en gros ».',
  'Tiers B and C need the “Sell at semi-wholesale and wholesale” permission.',
  'التسعيرتان B وC تتطلبان صلاحية «البيع بنصف الجملة والجملة».',
);

export const items = text('Articles', 'Items', 'السلع');
/**
 * The placeholder `{count}` has to stay in all three languages.
 */
export const cartOf = text('Panier ({count})', 'Cart ({count})', 'السلة ({count})');

export const saleNotSaved = text(
  "La vente n'a pas pu être enregistrée.",
  'The sale could not be saved.',
  'تعذّر تسجيل البيع.',
);
