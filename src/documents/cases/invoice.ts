import { isGivenUp } from '#core/codes/cases.ts';
import { paymentTypes } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { text } from '#core/l10n/text.ts';
import { docBlocks, docDivider, docFigure, docSignatures, docText } from '../blocks.ts';
import { checkWords, labelled } from '../device-words.ts';
import type { DocBlock } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { paymentMethodWords } from '../payments/payment-words.ts';
import type { DocumentPage } from '../print-document.ts';
import { footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { sumByRate, totalsBlocks } from '../totals.ts';
import { type Account, currentAccount, wholeAccount } from './account.ts';
import {
  type CaseDocumentsData,
  type DocumentedCycle,
  type DocumentedDevice,
  workOn,
} from './case-documents-data.ts';
import { caseRows, customerRows, referenceTitleBlock } from './case-rows.ts';
import { billedCycleOf, currentCycleOf, invoiceNumberOf, referenceIn } from './cycles.ts';
import { type PricedLine, priceDetails, pricedLineBlocks } from './priced-lines.ts';

const deliveryNote = text('BON DE LIVRAISON', 'DELIVERY NOTE', 'وصل تسليم');
const invoiceTitle = text('FACTURE', 'INVOICE', 'فاتورة');
const proForma = text('FACTURE PROFORMA', 'PROFORMA INVOICE', 'فاتورة مبدئية');
const paidInFull = text('PAYÉ', 'PAID', 'مدفوع');
const diagnosisFee = text('Frais de diagnostic', 'Diagnosis fee', 'رسوم التشخيص');

/** The invoice of a repair, pro forma until it has a number, or the note that goes with the devices. */
export function invoice(
  data: CaseDocumentsData,
  page: DocumentPage,
  type: 'invoice' | 'delivery_note',
): DocBlock[] {
  const { t, settings } = page;
  const isNote = type === 'delivery_note';
  const number = isNote ? null : invoiceNumberOf(data);
  const title = isNote ? deliveryNote : number ? invoiceTitle : proForma;
  const cycle = isNote ? currentCycleOf(data) : billedCycleOf(data);
  const account = isNote ? currentAccount(data) : wholeAccount(data);
  const lines = account.devices.map((device) => lineOf(device, cycle, data, page, isNote));
  return docBlocks(
    letterhead(page, data.shop, title),
    referenceTitleBlock(number ?? referenceIn(cycle, data)),
    cycle.closedAt === null
      ? docFigure(t.join(texts.date), t.dateTime(data.now))
      : docFigure(t.join(texts.deliveredOn), t.dateTime(cycle.closedAt)),
    customerRows(data, page),
    // A pro forma is named after the repair already.
    (isNote || number) && caseRows(data, cycle, page),
    docDivider(),
    pricedLineBlocks(lines, page, { currency: data.currency, hasWarranty: true }),
    docDivider(),
    totalsBlocks(page, {
      ...account,
      currency: data.currency,
      taxes: data.taxEnabled ? taxesOf(account) : undefined,
    }),
    paymentBlocks(data, account, page),
    settings.conditionsText && [docDivider(), docText(settings.conditionsText, { style: 'tiny' })],
    docSignatures([t.join(texts.customerSignature), t.join(texts.shopStamp)]),
    footerBlocks(settings.footerText),
  );
}

function lineOf(
  device: DocumentedDevice,
  cycle: DocumentedCycle,
  { cycles }: CaseDocumentsData,
  page: DocumentPage,
  isNote: boolean,
): PricedLine {
  const { t } = page;
  const { itemIndex, label, serialImei: serial, billableAmount: amount, warrantyUntil } = device;
  const before = cycles.find(({ number }) => number === device.cycle && number < cycle.number);
  const checks = isNote ? labelled(t, texts.checksAtHandover, checkWords(t, device.checksHandover)) : '';
  const note = before?.closedAt ? `${t.join(texts.deliveredOn)} ${t.date(before.closedAt)}` : checks;
  const line = { itemIndex, label, serial, amount, warrantyUntil, note };
  // Nothing was done on a device that goes back as it came: its diagnosis is all that is charged.
  if (isGivenUp(device.decision)) return { ...line, description: t.join(diagnosisFee), details: [] };
  return { ...line, description: workOn(device), details: priceDetails(device, device.laborPrice, page) };
}

function taxesOf({ devices }: Account) {
  return sumByRate(devices.map(({ taxRateBp: rateBp, taxAmount: amount }) => ({ rateBp, amount })));
}

/** What was paid, what the shop has given up to be paid, and what is left to pay. */
function paymentBlocks(data: CaseDocumentsData, account: Account, { t }: DocumentPage): DocBlock[] {
  const { total, paidTotal, credited, writtenOff } = account;
  const money = (amount: number) => t.money(amount, data.currency);
  const less = (amount: number) => t.discount(amount, data.currency);
  const payments = account.payments.filter(({ amount }) => amount > 0);
  const refunded = sumOf(payments, ({ amount }) => amount) - sumOf(account.payments, ({ amount }) => amount);
  const stampDuty = sumOf(payments, ({ stampDutyAmount }) => stampDutyAmount);
  const isPaid = data.balance <= 0 && writtenOff === 0;
  // What the devices cost when they were here before, and nobody has paid yet.
  const owedBefore = data.balance - (total - paidTotal - writtenOff);
  return docBlocks(
    payments.map((payment) => {
      const label = [payment.number, t.date(payment.receivedAt), paymentMethodWords(t, payment)];
      return docFigure(label.join(' · '), money(payment.amount), { style: 'small' });
    }),
    refunded > 0 && docFigure(t.join(paymentTypes.labels.refund), less(refunded), { style: 'small' }),
    credited > 0 && docFigure(t.join(texts.addedToCredit), less(credited), { style: 'small' }),
    paidTotal !== 0 && docFigure(t.join(texts.paid), money(paidTotal)),
    stampDuty > 0 && docFigure(t.join(texts.stampDuty), money(stampDuty)),
    writtenOff > 0 && docFigure(t.join(paymentTypes.labels.write_off), money(writtenOff)),
    !isPaid &&
      money(owedBefore) !== money(0) &&
      docFigure(`${t.join(texts.repair)} ${data.reference}`, money(owedBefore)),
    !isPaid && docFigure(t.join(texts.balanceDue), money(Math.max(0, data.balance)), { style: 'title' }),
    // What cost nothing was not paid either.
    isPaid && total > 0 && docText(t.join(paidInFull), { style: 'title', align: 'center', boxed: true }),
  );
}
