/*
 * Holds the words of the sales history in French, English and Arabic, in that order. The screen
 * picks the language by passing a text to the function from useText.
 */
import { text } from '#core/l10n/text.ts';

export const newSale = text('Nouvelle vente', 'New sale', 'بيع جديد');
export const searchHint = text(
  'N° de vente, client ou téléphone',
  'Sale no., customer or phone',
  'رقم البيع أو الزبون أو الهاتف',
);
export const noSales = text(
  'Aucune vente sur la période.',
  'No sales in this period.',
  'لا مبيعات في هذه الفترة.',
);
export const method = text('Mode de paiement', 'Payment method', 'طريقة الدفع');

export const totals = text('Totaux de la période', 'Totals for the period', 'مجاميع الفترة');
export const sales = text('Ventes', 'Sales', 'المبيعات');
export const turnover = text("Chiffre d'affaires", 'Turnover', 'رقم الأعمال');
/**
 * The placeholder has to be spelt the same in all three languages, because the amount is filled in
 * by its name.
 */
export const inOpenRegister = text(
  '{amount} dans la caisse ouverte',
  '{amount} in the open register',
  '{amount} في الصندوق المفتوح',
);

export const tier = text('Tarif', 'Tier', 'التسعيرة');
export const usedDevice = text("Appareil d'occasion", 'Used device', 'جهاز مستعمل');
export const toSettle = text('À régler', 'To settle', 'للتسوية');
export const owes = text('Doit {amount}', 'Owes {amount}', 'مدين بـ {amount}');
