/*
 * Undoes a single payment in one of two ways. A reversal is booked by the server as an entry of
 * the opposite amount, while a deletion is a transaction of the sync writer and works offline.
 * Both ask through `correctMoney` and take only a reason from the user.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { deleteLabel } from '#core/l10n/messages.ts';
import type { Container } from '#core/providers/index.ts';
import { decidedOn } from '#core/seen/decided-on.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { serverMoneyProvider } from '../../data/corrections/server-money.ts';
import { deletePayment } from '../../data/delete-payment.ts';
import { MoneyNotHeld } from '../../data/held-payment.ts';
import { paymentDetailProvider } from '../../data/payment-detail.ts';
import { canReverse, reversalSeen } from '../../data/reversal.ts';
import { correctMoney } from './correct-money.tsx';
import { recorded } from './recorded.ts';
import * as texts from './texts.ts';

/** Reverses a payment with another one of the opposite amount, as far as the shop still holds the money. */
export async function reversePayment(container: Container, paymentId: string): Promise<boolean> {
  const payment = await container.load(paymentDetailProvider(paymentId));
  // The payment is loaded for this call, so one that is gone, already reversed or not reversible
  // ends here without a dialog.
  if (!payment || payment.reversal || !canReverse(payment)) return false;
  const { held, number } = payment;
  // Nothing of this payment is held any more, so there is nothing to reverse. The user is told
  // why, as a plain `false` would leave the tap without an answer.
  if (held.amount === 0) {
    showFailure(container, new MoneyNotHeld(paymentId));
    return false;
  }
  // The same figures feed the texts and `decidedOn`, so the decision is tied to what the user
  // read.
  const shown = reversalSeen(payment, held);
  const { amount, owed } = shown;
  // The explanation names the new entry, so the sign is turned: 500 is shown as -500.
  return correctMoney(container, {
    of: `reverse-payment ${paymentId}`,
    title: texts.reverseQuestion,
    explanation: {
      text: texts.reversalExplained,
      values: { number: isolate(number) },
      amounts: { amount: -amount },
    },
    // The typed amount is ignored because the dialog has no such field. The warning depends on
    // `owed` alone and stays the same while the dialog is open.
    warning: () => (owed > 0 ? { text: texts.creditWasSpent, amounts: { amount: owed } } : undefined),
    returnsCash: payment.method === 'cash',
    confirm: texts.reverse,
    keep: texts.keepPayment,
    danger: true,
    run: async ({ reason }, id) =>
      recorded(
        texts.reversalRecorded,
        await decidedOn(container, shown, (seen) =>
          container.read(serverMoneyProvider).reverse(paymentId, reason, id, seen),
        ),
      ),
  });
}

/** Deletes a payment that was entered by mistake today. */
export function askToDeletePayment(
  container: Container,
  { id, number }: { readonly id: string; readonly number: string },
): Promise<boolean> {
  return correctMoney(container, {
    of: `delete-payment ${id}`,
    title: texts.deleteQuestion,
    explanation: texts.deletionExplained,
    confirm: deleteLabel,
    danger: true,
    worksOffline: true,
    async run({ reason }) {
      // The deletion goes by the payment's own `id`, not by the one that `run` is given for the
      // attempt.
      const writer = container.read(syncWriterProvider);
      await writer.transaction(deletePayment, { id, reason });
      return { text: texts.paymentDeleted, values: { number: isolate(number) } };
    },
  });
}
