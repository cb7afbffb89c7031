/*
 * Shows the receipt of a payment within its detail page, or a note in its place. `hasReceipt`
 * decides between them, and `receiptToShow` gives `DocumentPreview` a subject that loads the
 * receipt when it is written.
 */
import { useMemo } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { DocumentPreview } from '#features/printing/index.ts';
import type { PaymentDetail } from '../../data/payment-detail.ts';
import { hasReceipt, receiptToShow } from './print-receipt.ts';

const receiptPreview = text('Aperçu du reçu', 'Receipt preview', 'معاينة الوصل');
const noReceipt = text(
  'Pas de reçu pour cette opération.',
  'There is no receipt for this.',
  'لا يوجد وصل لهذه العملية.',
);

/** The receipt of a payment as it would be printed now. */
export function ReceiptPreview({ payment }: { payment: PaymentDetail }) {
  const t = useText();
  const container = useContainer();
  // Hooks must run on every render, so this stands before the early return. It costs no reading,
  // even for a payment without a receipt. The memo keeps the same subject until the payment or
  // container changes.
  const subject = useMemo(() => receiptToShow(container, payment), [container, payment]);
  if (!hasReceipt(payment)) {
    // The note is for payments on account alone. A reversed payment of a repair, for example,
    // yields `false` here, and nothing is drawn.
    const isOnAccount = payment.caseId === null && payment.saleId === null;
    return isOnAccount && <Note testId="payment-receipt-none">{t(noReceipt)}</Note>;
  }
  return (
    <Section title={t(receiptPreview)} testId="payment-receipt-preview">
      <DocumentPreview subject={subject} />
    </Section>
  );
}
