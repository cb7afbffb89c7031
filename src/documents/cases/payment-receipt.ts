import { paymentTypes } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { deviceCount } from '#core/l10n/counts/repairs.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { sumsOf } from '#core/money/booked-money.ts';
import { docBlocks, docCode, docDivider, docFigure, docRow, docText } from '../blocks.ts';
import type { DocBlock } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { amountReceivedBlocks } from '../payments/amount-received.ts';
import { paymentWords } from '../payments/payment-words.ts';
import type { DocumentPage } from '../print-document.ts';
import * as texts from '../texts.ts';
import {
  type CaseDocumentsData,
  currentDevices,
  type DocumentedPayment,
  receiptedPayments,
} from './case-documents-data.ts';
import { costOfCycle, currentCycleOf, isOfCurrentCycle, referenceIn } from './cycles.ts';
import { estimateRows } from './estimate.ts';

const repairPrice = text('Prix de la réparation', 'Repair price', 'سعر الإصلاح');
const totalPaid = words.totalPaid;
const refundReceipt = text('REÇU DE REMBOURSEMENT', 'REFUND RECEIPT', 'وصل استرجاع');
const refundedBy = text('Remboursé par', 'Refunded by', 'أرجعه');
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

/** The payment with this id, or else the last one. Only payments that get a receipt count. */
export function paymentToPrint(data: CaseDocumentsData, id?: string): DocumentedPayment {
  const payments = receiptedPayments(data.payments);
  const payment = id === undefined ? payments.at(-1) : payments.find((one) => one.id === id);
  if (!payment) throw new NoPaymentToPrint();
  return payment;
}

/** The receipt for a payment or refund, with the balance of the repair at that time. */
export function paymentReceipt(
  data: CaseDocumentsData,
  page: DocumentPage,
  payment: DocumentedPayment,
): DocBlock[] {
  const { t, settings } = page;
  const { receivedByName, amount } = payment;
  const isRefund = amount < 0;
  const cycle = data.cycles.findLast(({ openedAt }) => openedAt <= payment.receivedAt) ?? data.cycles[0]!;
  const devices = data.devices.filter((device) => device.cycle === cycle.number);
  const account = accountAt(data, payment);
  const what = devices.length > 1 ? t.join(deviceCount, { count: devices.length }) : devices[0]?.label;
  return docBlocks(
    letterhead(page, data.shop, isRefund ? refundReceipt : texts.paymentReceipt),
    docFigure(payment.number, t.dateTime(payment.receivedAt), { style: 'bold' }),
    docRow(t.join(texts.customer), data.customerName, { style: 'bold' }),
    docRow(t.join(texts.repair), [referenceIn(cycle, data), what].filter(Boolean).join(' · ')),
    amountReceivedBlocks(page, { ...payment, currency: data.currency }, paymentWords(t, payment)),
    isPaidAhead(data, payment, account)
      ? estimateRows(data, -account.balance, page)
      : accountRows(data, page, account, isRefund),
    receivedByName && [
      docDivider(),
      docRow(t.join(isRefund ? refundedBy : texts.collectedBy), receivedByName),
    ],
    docCode(payment.number, { qrSize: 26, barcodeHeight: 9 }),
    docText(settings.footerText ?? t.join(texts.thanks), { style: 'small', align: 'center' }),
  );
}

type Account = ReturnType<typeof accountAt>;

/** The balance of the repair right after a payment. Later payments have their own receipts. */
function accountAt(data: CaseDocumentsData, payment: DocumentedPayment) {
  const until = data.payments.slice(0, data.payments.indexOf(payment) + 1);
  const visits = data.cycles.filter(({ number, openedAt }) => number === 1 || openedAt <= payment.receivedAt);
  const total = sumOf(visits, (cycle) => costOfCycle(cycle, data));
  const sums = sumsOf(until);
  return { ...sums, total, balance: total - sums.paid - sums.givenUp };
}

/** Whether this is a deposit: no price has been agreed yet, and nothing is owed from earlier visits. */
function isPaidAhead(
  data: CaseDocumentsData,
  { receivedAt }: DocumentedPayment,
  { balance }: Account,
): boolean {
  const isOpen =
    currentCycleOf(data).closedAt === null &&
    currentDevices(data).every(({ decision }) => decision === 'pending');
  return isOpen && balance <= 0 && isOfCurrentCycle(data, receivedAt);
}

function accountRows(
  data: CaseDocumentsData,
  { t }: DocumentPage,
  { total, paid, credited, givenUp, balance }: Account,
  isRefund: boolean,
): DocBlock[] {
  const money = (amount: number) => t.money(amount, data.currency);
  return docBlocks(
    docFigure(t.join(repairPrice), money(total)),
    docFigure(t.join(totalPaid), money(paid)),
    credited > 0 && docFigure(t.join(texts.addedToCredit), money(credited)),
    givenUp > 0 && docFigure(t.join(paymentTypes.labels.write_off), money(givenUp)),
    // A refund receipt does not ask for money.
    !isRefund && docFigure(t.join(texts.balanceDue), balance > 0 ? money(balance) : '—', { style: 'title' }),
  );
}
