/*
 * Holds the wording of the quote list: search hint, filters, column heads, empty state and totals.
 * Each text is given in French, English and Arabic, in this order, and becomes a string once a
 * component passes it to `t`.
 */
import { text } from '#core/l10n/text.ts';

/**
 * Tells the member what the search looks at, so it has to change together with the search.
 */
export const searchHint = text(
  'N°, téléphone, nom ou modèle',
  'Number, phone, name or model',
  'الرقم أو الهاتف أو الاسم أو الطراز',
);
export const filterByStatus = text('Filtrer par statut', 'Filter by status', 'التصفية حسب الحالة');
export const expiringSoon = text('Expire bientôt', 'Expiring soon', 'ينتهي قريبًا');
export const createdBy = text('Créé par', 'Created by', 'أنشأه');

export const number = text('N°', 'No.', 'الرقم');
export const total = text('Total', 'Total', 'المجموع');

export const loadFailed = text(
  'Impossible de charger les devis.',
  'Could not load the quotes.',
  'تعذر تحميل عروض الأسعار.',
);
export const noQuotes = text("Aucun devis pour l'instant", 'No quotes yet', 'لا توجد عروض أسعار بعد');
export const whatQuotesAreFor = text(
  "Chiffrez une réparation ou des articles sans prendre l'appareil, imprimez le devis ou envoyez-le par WhatsApp.",
  'Price a repair or items without taking the device, then print the quote or send it by WhatsApp.',
  'سعِّر إصلاحًا أو موادّ دون استلام الجهاز، ثم اطبع العرض أو أرسله عبر واتساب.',
);

export const quoteTotals = text('Totaux des devis', 'Quote totals', 'مجاميع عروض الأسعار');
export const totalAmount = text('Montant total', 'Total amount', 'المبلغ الإجمالي');
export const acceptanceRate = text("Taux d'acceptation", 'Acceptance rate', 'نسبة القبول');
/**
 * Quotes that are still open stay out of the divisor. With 3 accepted, 1 converted, 2 declined, 2
 * expired and 5 open, the rate is 4 of 8, or 50%.
 */
export const acceptanceExplained = text(
  'Acceptés et convertis sur les devis décidés ou expirés',
  'Accepted and converted over decided or expired quotes',
  'المقبولة والمحوَّلة من العروض المحسومة أو المنتهية',
);
export const conversionRate = text('Taux de conversion', 'Conversion rate', 'نسبة التحويل');
