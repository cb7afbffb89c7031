import { paymentTypes } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { deviceCount } from '#core/l10n/counts/repairs.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { shareOut, sumsOf } from '#core/money/booked-money.ts';
import { docBlocks, docCode, docDivider, docFigure, docRow, docText } from '../blocks.ts';
import type { DocBlock } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { amountReceivedBlocks } from '../payments/amount-received.ts';
import { paymentWords } from '../payments/payment-words.ts';
import type { DocumentPage } from '../print-document.ts';
import * as texts from '../texts.ts';
import {
  type CaseDocumentsData,
  type DocumentedCycle,
  type DocumentedPayment,
  receiptedPayments,
} from './case-documents-data.ts';
import { costOfCycle, referenceIn } from './cycles.ts';
import { estimateRows } from './estimate.ts';
import { asItWas } from './payment-as-it-was.ts';
import { offeredTotal } from './quote.ts';

const repairPrice = text('Prix de la réparation', 'Repair price', 'سعر الإصلاح');
const totalPaid = words.totalPaid;
const refundReceipt = text('REÇU DE REMBOURSEMENT', 'REFUND RECEIPT', 'وصل ردّ مبلغ');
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

/** The receipt for a payment or refund, with the balance of its visit at that time. */
export function paymentReceipt(
  data: CaseDocumentsData,
  page: DocumentPage,
  payment: DocumentedPayment,
): DocBlock[] {
  const { t, settings } = page;
  const { receivedByName, amount, wholeAmount = amount } = payment;
  const { currency } = data;
  const isRefund = amount < 0;
  const account = accountAt(data, payment);
  // The estimate in the repair's row is that of the present visit.
  const estimate = account.cycle.number === data.currentCycle ? data.estimatedPrice : null;
  const estimatedPrice = offeredTotal(data, account.cycle, payment.receivedAt) ?? estimate;
  const reference = referenceIn(account.cycle, data);
  const devices = data.devices.filter((device) => device.cycle === account.cycle.number);
  const what = devices.length > 1 ? t.join(deviceCount, { count: devices.length }) : devices[0]?.label;
  return docBlocks(
    letterhead(page, data.shop, isRefund ? refundReceipt : texts.paymentReceipt),
    docFigure(payment.number, t.dateTime(payment.receivedAt), { style: 'bold' }),
    docRow(t.join(texts.customer), data.customerName, { style: 'bold' }),
    docRow(t.join(texts.repair), [reference, what].filter(Boolean).join(' · ')),
    amountReceivedBlocks(page, { ...payment, amount: wholeAmount, currency }, paymentWords(t, payment)),
    wholeAmount !== amount && docFigure(`${t.join(texts.repair)} ${reference}`, t.money(amount, currency)),
    account.isPaidAhead
      ? estimateRows({ currency, estimatedPrice }, account.paid, page)
      : accountRows(data, page, account, payment),
    receivedByName && [
      docDivider(),
      docRow(t.join(isRefund ? refundedBy : texts.collectedBy), receivedByName),
    ],
    docCode(payment.number, { qrSize: 26, barcodeHeight: 9 }),
    docText(settings.footerText ?? t.join(texts.thanks), { style: 'small', align: 'center' }),
  );
}

type Account = ReturnType<typeof accountAt>;

/**
 * The balance right after a payment: of the visit that it paid for, and of other visits that were unpaid. Whatever happened
 * later is left out, so a receipt that is printed again says the same.
 */
function accountAt(data: CaseDocumentsData, payment: DocumentedPayment) {
  const { id, receivedAt } = payment;
  const cycles = data.cycles.filter(({ number, openedAt }) => number === 1 || openedAt <= receivedAt);
  const costs = cycles.map((cycle) => (hadPrice(cycle, data, receivedAt) ? costOfCycle(cycle, data) : 0));
  const until = data.payments.slice(0, data.payments.indexOf(payment) + 1);
  const money = shareOut(
    until.map((one) => asItWas(one, receivedAt)),
    costs,
  );
  const isPart = (shares: readonly DocumentedPayment[]) => shares.some((share) => share.id === id);
  // If all of the payment became credit, none is found, and only the last visit counts.
  const first = money.findIndex((shares, index) => {
    const { paid, givenUp } = sumsOf(shares);
    return isPart(shares) || paid + givenUp < costs[index]!;
  });
  const last = cycles.at(-1)!;
  const sums = sumsOf(money.slice(first).flat());
  const total = sumOf(costs.slice(first));
  const owed = total - sums.paid;
  // A payment for a debt that was written off takes the place of the write-off.
  const givenUp = Math.min(sums.givenUp, Math.max(0, owed));
  return {
    total,
    paid: sums.paid,
    givenUp,
    balance: owed - givenUp,
    cycle: cycles[money.findLastIndex(isPart)] ?? last,
    isPaidAhead: cycles.slice(first)[0] === last && !hadPrice(last, data, receivedAt),
  };
}

/**
 * Whether a visit had a price at a moment: the customer had accepted one or had nothing left to answer, or the visit was over.
 */
function hadPrice(
  { number, closedAt }: DocumentedCycle,
  { devices }: Pick<CaseDocumentsData, 'devices'>,
  at: number,
): boolean {
  const answers = devices
    .filter(({ cycle }) => cycle === number)
    .map(({ decision, decisionAt }) => ((decisionAt ?? 0) <= at ? decision : 'pending'));
  const isAnswered = answers.length > 0 && !answers.includes('pending');
  return (closedAt !== null && closedAt <= at) || answers.includes('accepted') || isAnswered;
}

function accountRows(
  data: CaseDocumentsData,
  { t }: DocumentPage,
  { total, paid, givenUp, balance }: Account,
  { amount, credited }: DocumentedPayment,
): DocBlock[] {
  const money = (centimes: number) => t.money(centimes, data.currency);
  return docBlocks(
    docFigure(t.join(repairPrice), money(total)),
    docFigure(t.join(totalPaid), money(paid)),
    credited > 0 && docFigure(t.join(texts.addedToCredit), money(credited)),
    givenUp > 0 && docFigure(t.join(paymentTypes.labels.write_off), money(givenUp)),
    // A refund receipt does not ask for money.
    amount > 0 && docFigure(t.join(texts.balanceDue), balance > 0 ? money(balance) : '—', { style: 'title' }),
  );
}
