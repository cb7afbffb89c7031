/*
 * Holds the wording for collecting a payment, each text in French, English and Arabic, in that
 * order. The caller fills the names in braces, so a name must be spelled the same in all three
 * languages and at the call, as `amount` is for `maybeRecorded`.
 */
import { text } from '#core/l10n/text.ts';

export const collectOn = text(
  'Encaisser · {reference}',
  'Collect payment · {reference}',
  'تحصيل دفعة · {reference}',
);
export const collectAmount = text('Encaisser {amount}', 'Collect {amount}', 'تحصيل {amount}');
/**
 * Title of the question that `isOtherMoney` asks, with `maybeRecorded` as its message.
 */
export const maybeCollected = text('Déjà encaissé ?', 'Already collected?', 'هل تم التحصيل من قبل؟');
/**
 * Confirming lets the collection go on, so the text has to say when that is right: only for
 * another payment.
 */
export const maybeRecorded = text(
  "Le serveur n'a pas répondu pour un paiement de {amount} de ce client. S'il est enregistré, il apparaîtra au retour d'internet. Encaissez ici uniquement si c'est un autre paiement.",
  'The server did not answer for a payment of {amount} from this customer. If it was recorded, it will show once you are online. Collect here only if this is another payment.',
  'لم يرد الخادم بشأن دفعة من هذا الزبون بمبلغ {amount}. إذا كانت مسجلة فستظهر عند عودة الإنترنت. حصّل هنا فقط إذا كانت هذه دفعة أخرى.',
);
/**
 * Takes the place of the usual type label while nobody has chosen a type.
 */
export const automaticType = text('Type (auto)', 'Type (auto)', 'النوع (تلقائي)');
/**
 * Shown under the chips only while the deposit is selected and the payment would be a credit.
 */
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
