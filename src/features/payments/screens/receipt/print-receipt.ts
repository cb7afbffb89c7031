import { appDatabaseProvider } from '#core/db/app-database.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { viewerProvider } from '#core/shop/viewer.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import {
  type CustomerPayment,
  customerPaymentReceipt,
} from '#documents/payments/customer-payment-receipt.ts';
import { customerDetailProvider } from '#features/customers/index.ts';
import {
  caseReceipt,
  type PrintSubject,
  printCase,
  saleReceipt,
  showPrintDialog,
} from '#features/printing/index.ts';
import { subjectPrintsProvider } from '#printing/log/subject-prints.ts';
import { customerCreditProvider } from '../../data/customer-credit.ts';
import type { PaymentListItem } from '../../data/list-payments.ts';
import { listSettledSales } from '../../data/list-settled-sales.ts';
import { paymentDetailProvider } from '../../data/payment-detail.ts';

const noReceipt = text(
  'Aperçu du reçu indisponible.',
  'Receipt preview unavailable.',
  'معاينة الوصل غير متاحة.',
);

class NoReceipt extends ExplainedError {
  override name = 'NoReceipt';
  constructor(paymentId: string) {
    super(`NoReceipt(${paymentId})`, noReceipt);
  }
}

type Payment = Pick<PaymentListItem, 'id' | 'caseId' | 'saleId' | 'type' | 'amount' | 'isReversed'>;
type Receipted = Pick<Payment, 'id' | 'caseId' | 'saleId'>;

/**
 * Whether there is a receipt for it: not for what was taken back, and not for what nobody paid. Money that is given back
 * has one with its repair.
 */
export function hasReceipt({ caseId, saleId, type, amount, isReversed }: Payment): boolean {
  const isMoney = type !== 'reversal' && type !== 'write_off' && !isReversed;
  return isMoney && (caseId !== null || saleId !== null || amount > 0);
}

/** Offers the receipt of a payment to print or to send: that of its repair or sale, or that of the customer's account. */
export async function printReceipt(container: Container, payment: Receipted): Promise<void> {
  const { id, caseId } = payment;
  if (caseId) {
    await printCase(container, caseId, { type: 'payment_receipt', paymentId: id });
    return;
  }
  await loadReceipt(container, payment).then(
    (receipt) => showPrintDialog(container, receipt),
    (error) => showFailure(container, error),
  );
}

/** The receipt as it stands now. */
export async function loadReceipt(
  container: Container,
  { id, caseId, saleId }: Receipted,
): Promise<PrintSubject> {
  const receipt = caseId
    ? await caseReceipt(container, caseId, id)
    : saleId
      ? await saleReceipt(container, saleId)
      : await customerReceipt(container, id);
  if (!receipt) throw new NoReceipt(id);
  return receipt;
}

async function customerReceipt(container: Container, id: string): Promise<PrintSubject | undefined> {
  const payment = await loadCustomerPayment(container, id);
  return (
    payment && {
      type: 'customer_payment_receipt',
      isDuplicate: payment.printCount > 0,
      write: (settings) => customerPaymentReceipt(payment, settings),
      handedOut: () => container.read(subjectPrintsProvider).add(id, 1),
    }
  );
}

async function loadCustomerPayment(container: Container, id: string): Promise<CustomerPayment | undefined> {
  const payment = await container.load(paymentDetailProvider(id));
  const viewer = container.read(viewerProvider);
  if (!payment || !viewer) return undefined;
  const { customerId } = payment;
  const [settledSales, shop, customer, credit] = await Promise.all([
    listSettledSales(container.read(appDatabaseProvider), viewer, payment),
    container.load(documentShopProvider),
    customerId ? container.load(customerDetailProvider(customerId)) : undefined,
    customerId ? container.load(customerCreditProvider(customerId)) : 0,
  ]);
  return {
    ...payment,
    settledSales,
    shop,
    credit,
    customerPhone: customer?.primaryPhone ?? null,
    zone: container.read(shopZoneProvider),
    currency: container.read(shopCurrencyProvider),
    printCount: container.read(subjectPrintsProvider).count(id),
  };
}
