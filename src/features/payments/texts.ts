import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';

export { amount, note, payments, stillOwed as balance, type } from '#core/l10n/words.ts';

// Words that several screens share. Each screen keeps its own words in a `texts.ts` beside it.

export const collect = text('Encaisser', 'Collect', 'تحصيل');
export const noPayments = text('Aucun paiement', 'No payments', 'لا توجد دفعات');
export const paymentsNotLoaded = text(
  'Impossible de charger les paiements.',
  'Could not load the payments.',
  'تعذّر تحميل المدفوعات.',
);
export const paymentRecorded = text(
  'Paiement {number} enregistré',
  'Payment {number} recorded',
  'تم تسجيل الدفعة {number}',
);
export const paymentNotSaved = text(
  "Le paiement n'a pas pu être enregistré. Réessayez.",
  'The payment could not be saved. Try again.',
  'تعذّر تسجيل الدفعة. أعد المحاولة.',
);

export const wholeDinars = text(
  'Montant en dinars entiers.',
  'Whole dinars only.',
  'المبلغ بالدينار دون كسور.',
);
export const method = text('Méthode', 'Method', 'طريقة الدفع');
export const reference = text('Référence', 'Reference', 'المرجع');
export const chequeNumber = text('N° de chèque', 'Cheque number', 'رقم الصك');

export const billed = text('Facturé', 'Billed', 'المفوتر');
export const stampDuty = text('Droit de timbre', 'Stamp duty', 'حق الطابع');

export const reversed = text('Contre-passé', 'Reversed', 'مُلغاة بقيد عكسي');

export const columnTitles = {
  time: text('Date / heure', 'Date / time', 'التاريخ / الوقت'),
  number: text('N° paiement', 'Payment no.', 'رقم الدفعة'),
  repair: text('Réf. réparation', 'Repair ref.', 'مرجع الإصلاح'),
  customer: words.customer,
  receivedBy: text('Reçu par', 'Received by', 'استلمها'),
};
export const printReceipt = text('Imprimer le reçu', 'Print receipt', 'طباعة الوصل');
export const reprintReceipt = text('Réimprimer le reçu', 'Reprint receipt', 'إعادة طباعة الوصل');
