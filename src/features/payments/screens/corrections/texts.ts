/*
 * Holds the wording for correcting money: shared labels first, then refunds, write-offs, reversals
 * and deletions, in French, English and Arabic. Callers fill the names in braces, passing sums as
 * `amounts` and other values as `values`. Renaming one means changing all three languages and the
 * callers together.
 */
import { text } from '#core/l10n/text.ts';

export { reason } from '#core/l10n/words.ts';

/**
 * Labels the method field of a refund, where the method says how money leaves the shop.
 */
export const returnedBy = text('Rendu en', 'Returned by', 'طريقة الإرجاع');
/**
 * `amountProblem` passes `{most}` among the `amounts`, so it is written as money.
 */
export const atMost = text('Au maximum {most}.', 'At most {most}.', 'الحد الأقصى {most}.');
/**
 * The limits are written out here, while the dialog checks against `textLimits.briefReason`. A
 * change there needs all three languages changed too.
 */
export const reasonHint = text(
  'Entre 3 et 200 caractères.',
  'Between 3 and 200 characters.',
  'بين 3 و200 حرف.',
);
/**
 * The form's message for a failed save, shared by all corrections, so it must not name a
 * particular one.
 */
export const correctionNotSaved = text(
  "La correction n'a pas pu être enregistrée.",
  'The correction could not be saved.',
  'تعذّر حفظ التصحيح.',
);

export const refund = text('Rembourser', 'Refund', 'استرجاع');
export const amountToRefund = text('Montant à rembourser', 'Amount to refund', 'المبلغ المراد استرجاعه');
/**
 * `{number}` can hold several numbers, such as `PAY-000012, PAY-000013`, because `recorded` joins
 * those of all payments booked. The wording has to read well with one or more.
 */
export const refundRecorded = text(
  'Remboursement {number} enregistré',
  'Refund {number} recorded',
  'تم تسجيل الاسترجاع {number}',
);
export const refundOn = text(
  'Rembourser sur {reference}',
  'Refund on {reference}',
  'استرجاع على {reference}',
);
/**
 * `AmountNow` fills the sum, which can change while the dialog is open.
 */
export const refundable = text(
  "Remboursable sur cette réparation : jusqu'à {amount}.",
  'Refundable on this repair: up to {amount}.',
  'المبلغ القابل للاسترجاع على هذا الإصلاح: حتى {amount}.',
);
/**
 * Appears only for a closed repair, and only if the typed refund leaves something owed.
 */
export const owedAfterRefund = text(
  'La réparation est terminée : après ce remboursement, le client devra {amount}.',
  'The repair is over: after this refund, the customer will owe {amount}.',
  'انتهى الإصلاح: بعد هذا الاسترجاع سيصبح على الزبون {amount}.',
);
export const refundCredit = text("Rembourser l'avoir", 'Refund the credit', 'ردّ رصيد الزبون');
/**
 * Filled live by `AmountNow`, like `refundable`, but with the credit of the customer.
 */
export const creditAvailable = text(
  "Avoir disponible : jusqu'à {amount}.",
  'Credit available: up to {amount}.',
  'الرصيد المتاح: حتى {amount}.',
);

export const writeOff = text('Abandonner', 'Write off', 'شطب');
export const writeOffRecorded = text(
  'Abandon de créance {number} enregistré',
  'Write-off {number} recorded',
  'تم تسجيل شطب الدين {number}',
);
export const writeOffRest = text('Abandonner le reste', 'Write off the rest', 'شطب الباقي');
/**
 * Serves repairs and counter sales alike: `{reference}` is the reference of the one or the number
 * of the other.
 */
export const writeOffDebtOf = text(
  'Abandonner la créance de {reference}',
  'Write off the debt of {reference}',
  'شطب دين {reference}',
);
/**
 * Names no sum, because the user types how much of the repair's balance is written off.
 */
export const bookedAsLoss = text(
  'Le montant est passé en pertes : il sort du reste à payer mais pas de la caisse.',
  'The amount is booked as a loss: it leaves the balance due, not the cash drawer.',
  'يُسجَّل المبلغ كخسارة: يُخصم من المتبقي دون أن يمسّ الصندوق.',
);
/**
 * For a counter sale, where no amount is asked for, so the text itself has to state it.
 */
export const restBookedAsLoss = text(
  'Le reste de {amount} est passé en pertes : il sort du reste à payer mais pas de la caisse.',
  'The balance of {amount} is booked as a loss: it leaves the balance due, not the cash drawer.',
  'يُسجَّل الباقي {amount} كخسارة: يُخصم من المتبقي دون أن يمسّ الصندوق.',
);
export const amountWrittenOff = text('Montant abandonné', 'Amount written off', 'المبلغ المشطوب');
export const writeOffDebts = text('Abandonner les dettes', 'Write off the debts', 'شطب الديون');
/**
 * Used when the customer has no unpaid sales. The states it lists describe what `debtsToWriteOff`
 * picks, so the two have to change together.
 */
export const debtsBookedAsLoss = text(
  'Les dettes des réparations clôturées, prêtes ou au devis refusé ({amount}) passent en pertes ; elles ne sortent pas de la caisse.',
  'The debts of closed, ready or quote-refused repairs ({amount}) are booked as losses; they do not leave the cash drawer.',
  'تُسجَّل ديون الإصلاحات المغلقة أو الجاهزة أو المرفوض عرض سعرها ({amount}) كخسارة، دون أن تمسّ الصندوق.',
);
/**
 * Used as soon as there is one unpaid sale, so that sales are not written off unmentioned.
 */
export const debtsAndSalesBookedAsLoss = text(
  'Les dettes des réparations terminées et des ventes à crédit ({amount}) passent en pertes ; elles ne sortent pas de la caisse.',
  'The debts of finished repairs and of sales on credit ({amount}) are booked as losses; they do not leave the cash drawer.',
  'تُسجَّل ديون الإصلاحات المنتهية والمبيعات بالآجل ({amount}) كخسارة، دون أن تمسّ الصندوق.',
);
/**
 * Has no `{number}`, unlike the other results: the callers only look at whether `writeOffAll` was
 * carried out.
 */
export const debtsWrittenOff = text('Dettes abandonnées', 'Debts written off', 'تم شطب الديون');

export const reverse = text('Contre-passer', 'Reverse', 'إلغاء بقيد عكسي');
export const reversalRecorded = text(
  'Contre-passation {number} enregistrée',
  'Reversal {number} recorded',
  'تم تسجيل القيد العكسي {number}',
);
export const reverseQuestion = text('Annuler ce paiement ?', 'Reverse this payment?', 'إلغاء هذه الدفعة؟');
/**
 * Replaces the cancel label. The French title asks “Annuler ce paiement ?”, so a button named
 * “Annuler” could be taken for the reversal.
 */
export const keepPayment = text('Garder le paiement', 'Keep the payment', 'الإبقاء على الدفعة');
/**
 * `{amount}` is that of the new entry, with its sign already turned, while `{number}` is that of
 * the old payment.
 */
export const reversalExplained = text(
  "Une écriture d'annulation de {amount} est créée ; {number} reste dans l'historique avec la mention « Contre-passé ».",
  'A reversal entry of {amount} is created; {number} stays in the history marked "Reversed".',
  'يُنشأ قيد إلغاء بمبلغ {amount}؛ وتبقى {number} في السجل مع إشارة «مُلغاة بقيد عكسي».',
);
/**
 * Shown when reversing leaves the customer owing, with `{amount}` as the sum owed and not the sum
 * reversed.
 */
export const creditWasSpent = text(
  "L'avoir a déjà été utilisé : le client devra {amount}.",
  'The credit was already used: the customer will owe {amount}.',
  'تم استعمال رصيد الزبون مسبقًا: سيصبح عليه {amount}.',
);

export const deleteQuestion = text('Supprimer ce paiement ?', 'Delete this payment?', 'حذف هذه الدفعة؟');
export const deletionExplained = text(
  "Réservé à une erreur saisie aujourd'hui. Le paiement disparaît des totaux ; la suppression reste dans le journal d'audit.",
  'Only for a mistake entered today. The payment leaves the totals; the delete stays in the audit log.',
  'مخصّص لخطأ أُدخل اليوم. تختفي الدفعة من المجاميع ويبقى الحذف في سجل التدقيق.',
);
/**
 * `{number}` comes from the caller of `askToDeletePayment`, so the message does not need to read
 * the deleted payment.
 */
export const paymentDeleted = text(
  'Paiement {number} supprimé',
  'Payment {number} deleted',
  'تم حذف الدفعة {number}',
);
