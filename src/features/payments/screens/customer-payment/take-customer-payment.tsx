import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { untilRead } from '#core/providers/until-read.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CashDrawer } from '#features/cash-register/index.ts';
import { customerMoneyProvider } from '../../data/case-balance.ts';
import type { RecordedPayment } from '../../data/recorded-payment.ts';
import { paymentRecorded, printReceipt as printReceiptLabel } from '../../texts.ts';
import { printReceipt } from '../receipt/print-receipt.ts';
import { CustomerPaymentDialog } from './customer-payment-dialog.tsx';

/**
 * Takes one payment for all debts of a customer, or as credit. It needs the server. Resolves to the payment, or to
 * undefined if none was made. Offer it to members with the right `payments.create`.
 */
export async function takeCustomerPayment(
  container: Container,
  customerId: string,
): Promise<RecordedPayment | undefined> {
  const opened = await container.load(customerMoneyProvider(customerId));
  await untilRead(container, CashDrawer.reads());
  const payment = await showModal<RecordedPayment>(
    container,
    <CustomerPaymentDialog customerId={customerId} opened={opened} />,
  );
  if (payment) {
    const t = container.read(screenTextProvider);
    showSnack(container, t(paymentRecorded, { number: payment.number }), {
      action: {
        label: t(printReceiptLabel),
        onPress: () => printReceipt(container, { id: payment.id, caseId: null, saleId: null }),
        testId: 'customer-payment-print',
      },
      testId: 'customer-payment-done',
    });
  }
  return payment;
}
