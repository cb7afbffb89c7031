/*
 * Holds the words of the gallery in French, English and Arabic, in that order of arguments. Names
 * in braces are filled in by the caller, so a placeholder has to be spelled the same in all three
 * languages and in the call that passes it.
 */
import { text } from '#core/l10n/text.ts';

export const scanOrSearch = text(
  'Scanner un code-barres ou rechercher une pièce…',
  'Scan a barcode or search for a part…',
  'امسح الرمز الشريطي أو ابحث عن قطعة…',
);
export const gridView = text('Vue grille', 'Grid view', 'عرض شبكي');
export const listView = text('Vue liste', 'List view', 'عرض قائمة');
export const added = text(
  '{name} ajouté au panier',
  '{name} added to the cart',
  'تمت إضافة {name} إلى السلة',
);
/**
 * Shown by `sell-part.ts` when the cart rules forbid negative stock and the pieces asked for
 * exceed what is there. The cart gains no piece in that case.
 */
export const soldOutNow = text(
  'Stock insuffisant : {name}. La vente sous zéro est désactivée.',
  'Not enough stock: {name}. Selling below zero is turned off.',
  'مخزون غير كافٍ: {name}. البيع تحت الصفر معطّل.',
);
/**
 * The code is passed in isolated, so that its characters keep their order within the Arabic
 * sentence.
 */
export const unknownCode = text(
  'Aucune pièce pour le code {code}',
  'No part for code {code}',
  'لا توجد قطعة بالرمز {code}',
);

export const categories = text('Catégories', 'Categories', 'الفئات');
export const frequent = text('Fréquents', 'Frequent', 'الأكثر بيعًا');

export const usedDevices = text('Occasions', 'Used devices', 'المستعمل');

/**
 * Goes to `showFailure` with whatever error stopped a code from being taken, including that of a
 * device that is not for sale.
 */
export const notLoaded = text(
  'Impossible de charger les articles.',
  'Could not load the items.',
  'تعذر تحميل المنتجات.',
);
export const nothingFound = text(
  'Aucune pièce pour « {search} »',
  'No part for “{search}”',
  'لا توجد قطعة لـ «{search}»',
);
export const nothingSold = text(
  "Aucune pièce vendue ces 30 derniers jours : les plus vendues s'afficheront ici.",
  'No parts sold in the last 30 days: the best-selling ones will show here.',
  'لم تُبع أي قطعة في آخر 30 يومًا: ستظهر هنا القطع الأكثر بيعًا.',
);
export const emptyCategory = text(
  'Aucune pièce dans cette catégorie',
  'No parts in this category',
  'لا توجد قطع في هذه الفئة',
);
export const noDevices = text(
  "Aucun appareil d'occasion à vendre",
  'No used devices to sell',
  'لا توجد أجهزة مستعملة للبيع',
);
export const nothingToSell = text('Aucune pièce à vendre', 'No parts to sell', 'لا توجد قطع للبيع');
export const addPartsFirst = text(
  'Ajoutez des pièces avec un prix de vente dans Pièces.',
  'Add parts with a sell price in Parts.',
  'أضف قطعًا بسعر بيع من صفحة القطع.',
);

/**
 * The count arrives as formatted text, not as a number, and is the available quantity. Low and
 * sufficient stock both use this text.
 */
export const inStock = text('En stock : {count}', 'In stock: {count}', 'في المخزون: {count}');
export const soldOut = text('Épuisé', 'Sold out', 'نفد');
/**
 * Used for a part that has no stock level, which is a different case from being sold out.
 */
export const notTracked = text('Stock non suivi', 'Stock not tracked', 'مخزون غير متتبَّع');
