import { text } from '#core/l10n/text.ts';

export const collectOn = text(
  'Encaisser · {reference}',
  'Collect payment · {reference}',
  'تحصيل دفعة · {reference}',
);
export const automaticType = text('Type (auto)', 'Type (auto)', 'النوع (تلقائي)');
export const depositExplained = text(
  "Avant l'accord du client, le paiement est un acompte : il apparaît en avoir sur la réparation.",
  'Before the customer agrees, the payment is a deposit: it shows as credit on the repair.',
  'قبل موافقة الزبون، تُعتبر الدفعة عربونًا وتظهر كرصيد دائن على الإصلاح.',
);
export const overpaymentKept = text(
  'Trop-perçu de {amount} — gardé en avoir sur la réparation.',
  'Overpayment of {amount} — kept as credit on the repair.',
  'مبلغ زائد قدره {amount} — يُحتفظ به كرصيد دائن على الإصلاح.',
);
export const confirmOverpayment = text(
  'Je confirme le trop-perçu',
  'I confirm the overpayment',
  'أؤكد المبلغ الزائد',
);

export const summary = text('Résumé', 'Summary', 'الملخص');
export const alreadyPaid = text('Déjà payé', 'Already paid', 'المدفوع سابقًا');
export const paidAfterwards = text(
  'Payé après ce paiement',
  'Paid after this payment',
  'المدفوع بعد هذه الدفعة',
);
