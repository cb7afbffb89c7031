/*
 * Holds the wording of the counter's dialogs in French, English and Arabic, in that order. Words
 * in braces, such as {number}, are filled in where the text is shown, so each placeholder must be
 * spelled the same in all three languages and in the code that passes its value.
 */
import { text } from '#core/l10n/text.ts';

export const quantity = text('Quantité', 'Quantity', 'الكمية');
export const unitPrice = text('Prix unitaire', 'Unit price', 'سعر الوحدة');
export const priceMissing = text(
  'Saisissez le prix de {name}.',
  'Enter the price of {name}.',
  'أدخل سعر {name}.',
);
export const backToTierPrice = text(
  'Revenir au prix du tarif',
  'Back to the tier price',
  'العودة إلى سعر التسعيرة',
);
export const freeLine = text('Ligne libre', 'Free line', 'سطر حر');
export const description = text('Désignation', 'Description', 'التسمية');

export const saleDiscount = text('Remise sur la vente', 'Sale discount', 'خصم على البيع');

export const saleRecorded = text(
  'Vente {number} enregistrée',
  'Sale {number} recorded',
  'تم تسجيل البيع {number}',
);
export const changeDue = text('À rendre', 'Change due', 'الباقي للزبون');
export const leftOnAccount = text(
  'Reste dû par le client : {amount}',
  "Left on the customer's account: {amount}",
  'المتبقي على الزبون: {amount}',
);
/**
 * Takes the names as one text: the caller joins them into a list first.
 */
export const negativeStock = text(
  'Stock négatif : {names}',
  'Negative stock: {names}',
  'مخزون سالب: {names}',
);
export const newSale = text('Nouvelle vente', 'New sale', 'بيع جديد');
export const printReceipt = text('Imprimer le reçu', 'Print the receipt', 'طباعة الوصل');
