/*
 * Holds the wording of the payment panel in French, English and Arabic, and passes on a few shared
 * words so that the panel can reach them through one import. Names in braces are filled in by the
 * caller.
 */
import { text } from '#core/l10n/text.ts';

export { customer, reason } from '#core/l10n/words.ts';
export { amountWrittenOff as writtenOff } from '../corrections/texts.ts';

export const paymentNumber = text('Paiement {number}', 'Payment {number}', 'الدفعة {number}');
/**
 * `payment-panel.tsx` compares against this object to choose its note, so it must stay a single
 * shared value.
 */
export const collected = text('Montant encaissé', 'Amount collected', 'المبلغ المحصَّل');
export const returned = text('Montant rendu', 'Amount returned', 'المبلغ المُرجَع');
export const receivedBy = text(
  '{time} · reçu par {name}',
  '{time} · received by {name}',
  '{time} · استلمها {name}',
);

/**
 * Opens the banner of a reversed payment, and has to make sense without the next two lines, which
 * need the reversal itself.
 */
export const wasReversed = text(
  'Ce paiement a été annulé par contre-passation.',
  'This payment was reversed.',
  'أُلغيت هذه الدفعة بقيد عكسي.',
);
export const reversedBy = text('Annulé par {number}', 'Reversed by {number}', 'أُلغيت بالدفعة {number}');
export const reversedOn = text(
  'Annulé par contre-passation le {date}',
  'Reversed on {date}',
  'أُلغيت بقيد عكسي في {date}',
);
export const voidSaleInstead = text(
  'Pour annuler ce paiement, annulez la vente {number}.',
  'To take this payment back, void the sale {number}.',
  'لإلغاء هذه الدفعة، ألغِ البيع {number}.',
);
/**
 * Shown on the payment that does the reversing, the counterpart of `reversedBy`.
 */
export const reversalOf = text(
  'Contre-passation de {number}',
  'Reversal of {number}',
  'قيد عكسي للدفعة {number}',
);

export const gatewayStatus = text('Statut de la passerelle', 'Gateway status', 'حالة بوابة الدفع');
/**
 * `pending` also serves for a status that is neither paid nor failed.
 */
export const gatewayStatuses = {
  paid: text('Payé', 'Paid', 'تم الدفع'),
  failed: text('Échoué', 'Failed', 'فشل'),
  pending: text('En attente', 'Pending', 'في الانتظار'),
};
export const counterSale = text('Vente au comptoir', 'Counter sale', 'البيع المباشر');
export const linkedRepair = text('Réparation liée', 'Linked repair', 'الإصلاح المرتبط');
export const noRepair = text(
  'Paiement client, sans réparation',
  'Customer payment, no repair',
  'دفعة زبون بدون إصلاح',
);
export const balanceOfRepair = text(
  'Reste à payer (réparation)',
  'Balance due (repair)',
  'المتبقي (الإصلاح)',
);
/**
 * The amount here is the total paid, since the balance itself is 0.
 */
export const settled = text('{amount} — soldé', '{amount} — settled', '{amount} — مُسدَّد');
export const allocations = text('Affectations', 'Allocations', 'التخصيصات');
export const unallocated = text('Non affecté (avoir)', 'Unallocated (credit)', 'غير مخصَّص (رصيد دائن)');
