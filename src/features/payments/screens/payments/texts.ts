/*
 * Holds the words of the payments list, its filters, totals and row menu. Each entry gives French,
 * English and Arabic in that order, and components pass it to `t` when they draw, so a swapped
 * argument would show the wrong language.
 */
import { text } from '#core/l10n/text.ts';

export const cashRegister = text('Clôture de caisse', 'Cash register', 'الصندوق');
export const expenses = text('Dépenses', 'Expenses', 'المصاريف');
export const searchHint = text(
  'N° paiement, réparation, client ou référence',
  'Payment no., repair, customer or reference',
  'رقم الدفعة أو الإصلاح أو الزبون أو المرجع',
);
/**
 * Labels the filter on `receivedBy`, the member who took the payment.
 */
export const member = text('Utilisateur', 'User', 'المستخدم');

export const noPaymentsInPeriod = text(
  'Aucun paiement sur cette période',
  'No payments in this period',
  'لا توجد مدفوعات في هذه الفترة',
);
export const noPaymentsDetail = text(
  'Les paiements encaissés sur les réparations apparaîtront ici.',
  'Payments collected on repairs will appear here.',
  'ستظهر هنا الدفعات المحصَّلة على الإصلاحات.',
);

export const totalsOfPeriod = text('Totaux de la période', 'Totals for the period', 'مجاميع الفترة');
export const totalCollected = text('Total encaissé', 'Total collected', 'إجمالي المحصَّل');
export const refunds = text('Remboursements', 'Refunds', 'الاسترجاعات');

export const view = text('Voir', 'View', 'عرض');
/**
 * Goes untranslated into the row menu, as the label of the `reverse` action.
 */
export const takeBack = text('Annuler par contre-passation', 'Reverse', 'إلغاء بقيد عكسي');
