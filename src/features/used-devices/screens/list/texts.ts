/*
 * Holds the words that belong to the list of used devices alone, each given in French, English and
 * Arabic in that order. Nothing is translated here: a component passes an entry to the function
 * from `useText`, which gives the wording to show. Words that other screens of this feature share
 * come from the `texts.ts` two folders up.
 */
import { text } from '#core/l10n/text.ts';

export const shortTitle = text('Occasions', 'Used devices', 'المستعمل');
export const searchHint = text(
  'Réf. OCC, modèle, IMEI, vendeur…',
  'OCC ref., model, IMEI, seller…',
  'مرجع OCC، الطراز، IMEI، البائع…',
);
/**
 * This title, `howItWorks` and `buyFirst` make up the empty state of the list. The button with
 * `buyFirst` is left out for members who may not buy.
 */
export const noDevices = text("Aucun appareil d'occasion", 'No used devices', 'لا توجد أجهزة مستعملة');
export const howItWorks = text(
  "Achetez un téléphone ou un ordinateur à un particulier : pièce d'identité, IMEI, tests et déclaration signée. Vous le revendez ensuite depuis la vente au comptoir.",
  'Buy a phone or a computer from a private person: ID, IMEI, checks and a signed declaration. You then resell it from the counter sale.',
  'اشترِ هاتفًا أو حاسوبًا من شخص: وثيقة الهوية، IMEI، الاختبارات والتصريح الموقّع. ثم أعد بيعه من البيع في المحل.',
);
export const buyFirst = text('Acheter un premier appareil', 'Buy a first device', 'شراء أول جهاز');

export const reference = text('Réf.', 'Ref.', 'المرجع');
export const deviceAndCondition = text('Appareil · état', 'Device · condition', 'الجهاز · الحالة');

export const stock = text("Stock d'occasion", 'Used stock', 'مخزون المستعمل');
export const inStock = text('En stock', 'In stock', 'في المخزون');
/**
 * The placeholder has to be spelled `{amount}` in all three languages, since the caller fills it
 * by that name.
 */
export const bought = text('achat {amount}', 'bought {amount}', 'شراء {amount}');
export const asked = text('demandé {amount}', 'asking {amount}', 'مطلوب {amount}');
export const reserved = text('Réservés', 'Reserved', 'محجوزة');
export const forCustomer = text('pour un client', 'for a customer', 'لزبون');
export const boughtThisMonth = text('Achetés ce mois', 'Bought this month', 'اشتُريت هذا الشهر');
export const paidOut = text(
  '{amount} payés aux vendeurs',
  '{amount} paid to sellers',
  '{amount} دُفعت للبائعين',
);
export const soldThisMonth = text('Vendus ce mois', 'Sold this month', 'بيعت هذا الشهر');
export const margin = text('marge {amount}', 'margin {amount}', 'الهامش {amount}');
/**
 * The Arabic adds "by the authorities", because the bare word is already the one used for reserved
 * devices.
 */
export const seized = text('Saisis', 'Seized', 'محجوزة لدى السلطات');
export const notForSale = text('ne pas revendre', 'do not resell', 'لا يُعاد بيعها');
