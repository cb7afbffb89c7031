import { useMemo } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/index.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { DocumentPreview, type PrintSubject } from '#features/printing/index.ts';
import type { PaymentDetail } from '../../data/payment-detail.ts';
import { hasReceipt, loadReceipt } from './print-receipt.ts';

const receiptPreview = text('Aperçu du reçu', 'Receipt preview', 'معاينة الوصل');

/** What the customer gets for a payment, as it would be printed now. */
export function ReceiptPreview({ payment }: { payment: PaymentDetail }) {
  const t = useText();
  const container = useContainer();
  const subject = useMemo((): PrintSubject => {
    const { caseId, saleId } = payment;
    return {
      type: caseId ? 'payment_receipt' : saleId ? 'sale_receipt' : 'customer_payment_receipt',
      write: async (settings) => (await loadReceipt(container, payment)).write(settings),
    };
  }, [container, payment]);
  if (!hasReceipt(payment)) return null;
  return (
    <Section title={t(receiptPreview)} testId="payment-receipt-preview">
      <DocumentPreview subject={subject} />
    </Section>
  );
}
