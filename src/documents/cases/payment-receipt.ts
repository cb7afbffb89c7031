import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { docBlocks, docCode, docDivider, docFigure, docRow, docText } from '../blocks.ts';
import type { DocBlock } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { amountReceivedBlocks } from '../payments/amount-received.ts';
import { paymentWords } from '../payments/payment-words.ts';
import type { DocumentPage } from '../print-document.ts';

import * as texts from '../texts.ts';
import { type CaseDocumentsData, currentDevices, type DocumentedPayment } from './case-documents-data.ts';

const repairPrice = text('Prix de la réparation', 'Repair price', 'سعر الإصلاح');
const totalPaid = words.totalPaid;
const nothingToPrint = text(
  "Cette réparation n'a aucun paiement à imprimer.",
  'This repair has no payment to print.',
  'لا توجد دفعة لطباعتها لهذا الإصلاح.',
);

class NoPaymentToPrint extends ExplainedError {
  override name = 'NoPaymentToPrint';
  constructor() {
    super('The case has no payment to print.', nothingToPrint);
  }
}

/** The payment that a receipt is for: the last one, unless told otherwise. */
export function paymentToPrint({ payments }: CaseDocumentsData, id?: string): DocumentedPayment {
  const payment = id === undefined ? payments.at(-1) : payments.find((one) => one.id === id);
  if (!payment) throw new NoPaymentToPrint();
  return payment;
}

/** What the customer gets for their money, with how the repair stands then. */
export function paymentReceipt(
  data: CaseDocumentsData,
  page: DocumentPage,
  payment: DocumentedPayment,
): DocBlock[] {
  const { t, settings } = page;
  const money = (amount: number) => t.money(amount, data.currency);
  const { receivedByName } = payment;
  const device = currentDevices(data)[0]?.label;
  return docBlocks(
    letterhead(page, data.shop, texts.paymentReceipt),
    docFigure(payment.number, t.dateTime(payment.receivedAt), { style: 'bold' }),
    docRow(t.join(texts.customer), data.customerName, { style: 'bold' }),
    docRow(t.join(texts.repair), [data.reference, device].filter(Boolean).join(' · ')),
    amountReceivedBlocks(page, { ...payment, currency: data.currency }, paymentWords(t, payment)),
    docFigure(t.join(repairPrice), money(data.billedTotal)),
    docFigure(t.join(totalPaid), money(data.paidTotal)),
    docFigure(t.join(texts.balanceDue), data.balance > 0 ? money(data.balance) : '—', { style: 'title' }),
    receivedByName && [docDivider(), docRow(t.join(texts.collectedBy), receivedByName)],
    docCode(payment.number, { qrSize: 26, barcodeHeight: 9 }),
    docText(settings.footerText ?? t.join(texts.thanks), { style: 'small', align: 'center' }),
  );
}
