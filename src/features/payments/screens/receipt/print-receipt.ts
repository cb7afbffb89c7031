/*
 * Finds the receipt that belongs to a payment, and prints it or prepares it for a page.
 * `receiptOf` picks the kind from the ids of the payment and returns a `load` that does the
 * reading later; both `printReceipt` and `receiptToShow` build on it. Payments for repairs are the
 * exception when printing, as they go straight to `printCase`. A receipt that cannot be found
 * becomes `NoReceipt`, which carries the words to show.
 */
import type { DocumentType } from '#core/codes/printing.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import {
  type CustomerPayment,
  customerPaymentReceipt,
} from '#documents/payments/customer-payment-receipt.ts';
import { customerDetailProvider, primaryPhoneOf } from '#features/customers/data/index.ts';
import { countedPaper, type PrintSubject } from '#features/printing/data/index.ts';
import { caseReceipt, printCase, saleReceipt, showPrintDialog } from '#features/printing/index.ts';
import type { PaymentListItem } from '../../data/list-payments.ts';
import { readPaymentAsMade } from '../../data/payment-as-made.ts';

const noReceipt = text(
  'Aperçu du reçu indisponible.',
  'Receipt preview unavailable.',
  'معاينة الوصل غير متاحة.',
);

/**
 * The id goes into the error's message, while the member is shown the translated text.
 */
class NoReceipt extends ExplainedError {
  override name = 'NoReceipt';
  constructor(paymentId: string) {
    super(`NoReceipt(${paymentId})`, noReceipt);
  }
}

type Payment = Pick<PaymentListItem, 'id' | 'caseId' | 'saleId' | 'type' | 'amount' | 'isReversed'>;
/**
 * The ids alone decide which receipt to look for. Whether there should be one is for `hasReceipt`,
 * which callers ask beforehand.
 */
type Receipted = Pick<Payment, 'id' | 'caseId' | 'saleId'>;

/** Whether a payment has a receipt. A reversed payment, a write-off and a refund of credit have none. */
export function hasReceipt({ caseId, saleId, type, amount, isReversed }: Payment): boolean {
  // `isReversed` rules out the payment that was taken back, and the type `reversal` the entry that
  // took it back.
  const isMoney = type !== 'reversal' && type !== 'write_off' && !isReversed;
  // The sign only matters for a payment on account, with neither repair nor sale: 5000 has a
  // receipt, -5000 has none. A refund of -5000 on a repair still has one.
  return isMoney && (caseId !== null || saleId !== null || amount > 0);
}

/** Offers to print or send the receipt of a payment: that of its repair, of its sale or of the customer's account. */
export async function printReceipt(container: Container, payment: Receipted): Promise<void> {
  const { id, caseId } = payment;
  if (caseId) {
    // Members see payments for repairs that they may not see.
    const isThere = await printCase(container, caseId, { type: 'payment_receipt', paymentId: id });
    if (!isThere) showFailure(container, new NoReceipt(id));
    return;
  }
  // From here on the payment has no repair, so this is the receipt of a sale or of the customer's
  // account.
  const { load } = receiptOf(container, payment);
  // The second handler covers a failed `load` only. An error from `showPrintDialog` is not caught
  // by it and reaches the caller.
  await load().then(
    (receipt) => showPrintDialog(container, receipt),
    (error) => showFailure(container, error),
  );
}

/** The receipt as a part of a page. It is read anew each time it is drawn. */
export function receiptToShow(container: Container, payment: Receipted): PrintSubject {
  // The type is known without reading anything, so the subject can be returned at once. Loading
  // waits for `write`, where a missing receipt rejects with `NoReceipt`.
  const { type, load } = receiptOf(container, payment);
  return { type, write: async (settings) => (await load()).write(settings) };
}

/**
 * Nothing is read until `load` is called, and each call runs `find` again.
 */
function receiptOf(container: Container, { id, caseId, saleId }: Receipted) {
  const receipt = (type: DocumentType, find: () => Promise<PrintSubject | undefined>) => ({
    type,
    async load(): Promise<PrintSubject> {
      const found = await find();
      if (!found) throw new NoReceipt(id);
      return found;
    },
  });
  // The repair is tested first, so a payment with both ids gets the receipt of its repair. With
  // neither id, it belongs to the customer's account.
  if (caseId) return receipt('payment_receipt', () => caseReceipt(container, caseId, id));
  if (saleId) return receipt('sale_receipt', () => saleReceipt(container, saleId));
  return receipt('customer_payment_receipt', () => customerReceipt(container, id));
}

/**
 * A payment that is not found passes through as undefined, which `load` turns into `NoReceipt`.
 */
async function customerReceipt(container: Container, id: string): Promise<PrintSubject | undefined> {
  const payment = await loadCustomerPayment(container, id);
  return (
    payment &&
    countedPaper(container, id, {
      type: 'customer_payment_receipt',
      write: (options) => customerPaymentReceipt(payment, options),
    })
  );
}

async function loadCustomerPayment(container: Container, id: string): Promise<CustomerPayment | undefined> {
  const tenantId = container.read(shopIdProvider);
  // Without a shop id the database is not asked, and the result is the same as for an unknown
  // payment.
  const payment =
    tenantId && (await readPaymentAsMade(container.read(appDatabaseProvider), { tenantId }, id));
  if (!payment) return undefined;
  const { customerId } = payment;
  // The shop and the customer do not depend on each other, so they load together. A payment
  // without a customer skips the second load and ends up with a null phone.
  const [shop, customer] = await Promise.all([
    container.load(documentShopProvider),
    customerId ? container.load(customerDetailProvider(customerId)) : undefined,
  ]);
  // The fields after the spread win over fields of the same name in the payment.
  return {
    ...payment,
    shop,
    customerPhone: (customer && primaryPhoneOf(customer)?.phone) ?? null,
    zone: container.read(shopZoneProvider),
    currency: container.read(shopCurrencyProvider),
  };
}
