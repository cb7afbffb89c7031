/*
 * Holds the words of a used device's detail page, each given in French, English and Arabic, in
 * that order. The page, its seller section, the number reveal and the papers take their texts from
 * here.
 */
import { text } from '#core/l10n/text.ts';

/**
 * Stands in for the whole page when loading has ended without a device.
 */
export const notFound = text(
  "Appareil introuvable. Il a peut-être été supprimé ou n'est pas encore synchronisé.",
  'Device not found. It may have been deleted or not synced yet.',
  'الجهاز غير موجود. ربما حُذف أو لم تتم مزامنته بعد.',
);
/**
 * Shown as a banner for as long as the device's status is 'seized'.
 */
export const seizedNotice = text(
  "Appareil saisi — ne pas revendre. Remettez-le uniquement contre un reçu de l'autorité. Les données du vendeur sont conservées tant que l'appareil est saisi.",
  'Seized device — do not resell. Hand it over only against a receipt from the authority. The seller data is kept while the device is seized.',
  'جهاز محجوز لدى السلطات — لا تُعِد بيعه. لا تسلّمه إلا مقابل وصل من السلطة. تُحفظ معطيات البائع طالما بقي الجهاز محجوزًا لديها.',
);
export const condition = text('État', 'Condition', 'الحالة');
export const money = text('Achat et revente', 'Purchase and resale', 'الشراء وإعادة البيع');
export const viewSale = text('Voir la vente', 'View the sale', 'عرض البيع');
export const idDocument = text('Pièce', 'ID', 'الوثيقة');
/**
 * SellerSection fills in {date}, already formatted. The placeholder has to keep this name in each
 * language, or the date would not appear there.
 */
export const erasedOn = text(
  'Données du vendeur effacées le {date}.',
  'Seller data erased on {date}.',
  'تم محو معطيات البائع في {date}.',
);

export const showNumber = text('Afficher le numéro', 'Show the number', 'إظهار الرقم');
export const hideNumber = text('Masquer le numéro', 'Hide the number', 'إخفاء الرقم');
/**
 * Stands below the button at all times, so members read it before they ask for the number.
 */
export const isLogged = text(
  "Chaque affichage est enregistré dans le journal d'audit.",
  'Every reveal is written to the audit log.',
  'يُسجَّل كل إظهار في سجل التدقيق.',
);
/**
 * For failures other than a lack of connection, which bring their own message.
 */
export const notShown = text(
  "Impossible d'afficher le numéro.",
  'Could not show the number.',
  'تعذّر إظهار الرقم.',
);

export const idPhoto = text('Photo de la pièce', 'ID photo', 'صورة الوثيقة');
/**
 * Used when the answer says that there is no photo. While that is still unknown, a dash is shown
 * instead.
 */
export const noPhoto = text('Pas de photo reçue', 'No photo received', 'لم تُستلم أي صورة');
/**
 * Stands under the label of the signature, so it does not need to name what is missing.
 */
export const noSignature = text('manquante', 'missing', 'غير موجود');
