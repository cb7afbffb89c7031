/*
 * Holds sales wording in French, English and Arabic, always in that order. These are plain
 * constants without state, and whoever shows one translates it at that moment.
 */
import { text } from '#core/l10n/text.ts';

// Words that the sales history, the page of a sale and the exports share.

export const salesHistory = text('Historique des ventes', 'Sales history', 'سجل المبيعات');
/**
 * Given to the history list as its loadFailed text, which is separate from the text for a period
 * without sales.
 */
export const salesNotLoaded = text(
  'Impossible de charger les ventes.',
  'Could not load the sales.',
  'تعذر تحميل المبيعات.',
);
export const saleNumber = text('N° vente', 'Sale no.', 'رقم البيع');
export const time = text('Heure', 'Time', 'الوقت');
export const items = text('Articles', 'Items', 'المنتجات');
export const payment = text('Paiement', 'Payment', 'الدفع');
export const onCredit = text('À crédit', 'On credit', 'بالآجل');
export const seller = text('Vendeur', 'Seller', 'البائع');
export const total = text('Total', 'Total', 'المجموع');
export const margin = text('Marge', 'Margin', 'الهامش');
export const walkIn = text('Client de passage', 'Walk-in customer', 'زبون عابر');

export const saleNotSynced = text('Pas encore synchronisée', 'Not synced yet', 'لم تُزامن بعد');

/**
 * Speaks of cash only, so it does not suit other ways of paying.
 */
export const openBeforeCash = text(
  "Ouvrez la caisse avant d'encaisser en espèces.",
  'Open the cash register before taking cash.',
  'افتح الصندوق قبل التحصيل نقدًا.',
);
