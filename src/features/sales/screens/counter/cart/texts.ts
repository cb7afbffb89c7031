/*
 * Holds the words of the cart panel, each in French, English and Arabic, in that order. Components
 * translate them with `t`, which also fills in the values named in braces.
 */
import { text } from '#core/l10n/text.ts';

export const cart = text('Panier', 'Cart', 'السلة');
/**
 * The name in braces must be the same in all three languages and in the call that passes `count`.
 */
export const itemsInCart = text('Articles : {count}', 'Items: {count}', 'السلع: {count}');
export const emptyCart = text('Panier vide', 'Empty cart', 'السلة فارغة');
export const emptyCartMessage = text(
  "Scannez ou touchez une pièce pour l'ajouter.",
  'Scan or tap a part to add it.',
  'امسح رمز قطعة أو المسها لإضافتها.',
);
/**
 * Label of the button in the head, and both title and confirming button of the question that
 * follows.
 */
export const emptyTheCart = text('Vider le panier', 'Empty the cart', 'إفراغ السلة');
export const linesAreRemoved = text(
  'Toutes les lignes du panier seront retirées.',
  'Every line of the cart will be removed.',
  'ستُحذف كل أسطر السلة.',
);

export const whatCustomersAreFor = text(
  'Ajoutez un client pour une vente à crédit ou pour son historique.',
  'Add a customer for a sale on credit or for their history.',
  'أضف زبونًا للبيع بالآجل أو لسجله.',
);
export const removeCustomer = text('Retirer le client', 'Remove the customer', 'إزالة الزبون');

/**
 * Stands among the facts of a line, after its price and tier.
 */
export const priceChanged = text('Prix modifié', 'Price changed', 'سعر معدّل');
export const oneLess = text('Un de moins', 'One less', 'واحد أقل');
export const oneMore = text('Un de plus', 'One more', 'واحد إضافي');
export const removeLine = text('Retirer la ligne', 'Remove the line', 'حذف السطر');

export const subtotal = text('Sous-total', 'Subtotal', 'المجموع الفرعي');
export const discount = text('Remise', 'Discount', 'الخصم');
/**
 * Used only if the discount has a percentage; otherwise `discount` is the label.
 */
export const discountOf = text('Remise ({percent})', 'Discount ({percent})', 'الخصم ({percent})');
export const total = text('Total', 'Total', 'المجموع');
export const margin = text('Marge', 'Margin', 'الهامش');
