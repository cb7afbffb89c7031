import { isolate } from '#core/l10n/isolate.ts';
import { deleteLabel } from '#core/l10n/messages.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { clockProvider } from '#core/time/clock.ts';
import { serverMoneyProvider } from '../../data/corrections/server-money.ts';
import { customerCreditProvider } from '../../data/customer-credit.ts';
import { deletePayment } from '../../data/delete-payment.ts';
import { paymentDetailProvider } from '../../data/payment-detail.ts';
import { canReverse, reversalShortfall } from '../../data/reversal.ts';
import { correctMoney } from './correct-money.tsx';
import { recorded } from './recorded.ts';
import * as texts from './texts.ts';

/** Takes a payment back by one of the opposite amount. Nothing happens where it cannot be taken back any more. */
export async function reversePayment(container: Container, paymentId: string): Promise<boolean> {
  const payment = await container.load(paymentDetailProvider(paymentId));
  if (!payment || payment.reversal || !canReverse(payment)) return false;
  const { customerId, amount, number } = payment;
  const credit = customerId ? await container.load(customerCreditProvider(customerId)) : 0;
  const shortfall = reversalShortfall(payment, credit);
  return correctMoney(container, {
    title: texts.reverseQuestion,
    explanation: {
      text: texts.reversalExplained,
      values: { number: isolate(number) },
      amounts: { amount: -amount },
    },
    warning: shortfall > 0 ? { text: texts.creditWasSpent, amounts: { amount: shortfall } } : undefined,
    confirm: texts.reverse,
    danger: true,
    run: async ({ reason }, id) =>
      recorded(await container.read(serverMoneyProvider).reverse(paymentId, reason, id)),
  });
}

/** Deletes a payment that was entered in error today. */
export function askToDeletePayment(
  container: Container,
  { id, number }: { readonly id: string; readonly number: string },
): Promise<boolean> {
  return correctMoney(container, {
    title: texts.deleteQuestion,
    explanation: texts.deletionExplained,
    confirm: deleteLabel,
    danger: true,
    worksOffline: true,
    async run({ reason }) {
      const now = container.read(clockProvider)();
      const writer = container.read(syncWriterProvider);
      await writer.transaction((tx) => deletePayment(tx, { id, reason }, now));
      return { text: texts.paymentDeleted, values: { number: isolate(number) } };
    },
  });
}
