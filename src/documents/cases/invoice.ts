import { isGivenUp } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { text } from '#core/l10n/text.ts';
import { discountOf } from '#core/money/discount.ts';
import { docBlocks, docDivider, docFigure, docSignatures, docText } from '../blocks.ts';
import { checkWords, labelled } from '../device-words.ts';
import type { DocBlock } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { paymentMethodWords } from '../payments/payment-words.ts';
import type { DocumentPage } from '../print-document.ts';
import { footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { sumByRate, totalsBlocks } from '../totals.ts';
import {
  billedDevices,
  type CaseDocumentsData,
  type DocumentedDevice,
  workOn,
} from './case-documents-data.ts';
import { caseRows, customerRows, referenceTitleBlock } from './case-rows.ts';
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
  const number = isNote ? null : data.invoiceNumber;
  const title = isNote ? deliveryNote : number ? invoiceTitle : proForma;
  const lines = billedDevices(data).map((device) => lineOf(device, page, isNote));
  return docBlocks(
    letterhead(page, data.shop, title),
    referenceTitleBlock(number ?? data.reference),
    data.closedAt === null
      ? docFigure(t.join(texts.date), t.dateTime(data.now))
      : docFigure(t.join(texts.deliveredOn), t.dateTime(data.closedAt)),
    customerRows(data, page),
    // A pro forma is named after the repair already.
    (isNote || number) && caseRows(data, page),
    docDivider(),
    pricedLineBlocks(lines, page, { currency: data.currency, hasWarranty: true }),
    docDivider(),
    totalsBlocks(page, {
      currency: data.currency,
      fees: data.fees,
      discount: discountOf(sumOf(lines, ({ amount }) => amount) + data.fees, data),
      taxes: data.taxEnabled ? taxesOf(data) : undefined,
      rounding: data.roundingAdjustment,
      total: data.billedTotal,
    }),
    paymentBlocks(data, page),
    settings.conditionsText && [docDivider(), docText(settings.conditionsText, { style: 'tiny' })],
    docSignatures([t.join(texts.customerSignature), t.join(texts.shopStamp)]),
    footerBlocks(settings.footerText),
  );
}

function lineOf(device: DocumentedDevice, page: DocumentPage, isNote: boolean): PricedLine {
  const { t } = page;
  const { itemIndex, label, serialImei: serial, billableAmount: amount, warrantyUntil } = device;
  const line = { itemIndex, label, serial, amount, warrantyUntil };
  // Nothing was done on a device that goes back as it came: its diagnosis is all that is charged.
  if (isGivenUp(device.decision)) return { ...line, description: t.join(diagnosisFee), details: [] };
  return {
    ...line,
    description: workOn(device),
    checks: isNote ? labelled(t, texts.checksAtHandover, checkWords(t, device.checksHandover)) : '',
    details: priceDetails(device, device.laborPrice, page),
  };
}

function taxesOf(data: CaseDocumentsData) {
  return sumByRate(
    billedDevices(data).map(({ taxRateBp: rateBp, taxAmount: amount }) => ({ rateBp, amount })),
  );
}

/** What was paid, and what is left to pay. */
function paymentBlocks(data: CaseDocumentsData, { t }: DocumentPage): DocBlock[] {
  const money = (amount: number) => t.money(amount, data.currency);
  const payments = data.payments.filter(({ amount }) => amount > 0);
  const stampDuty = sumOf(payments, ({ stampDutyAmount }) => stampDutyAmount);
  return docBlocks(
    payments.map((payment) => {
      const label = [payment.number, t.date(payment.receivedAt), paymentMethodWords(t, payment)];
      return docFigure(label.join(' · '), money(payment.amount), { style: 'small' });
    }),
    data.paidTotal !== 0 && docFigure(t.join(texts.paid), money(data.paidTotal)),
    stampDuty > 0 && docFigure(t.join(texts.stampDuty), money(stampDuty)),
    data.balance > 0
      ? docFigure(t.join(texts.balanceDue), money(data.balance), { style: 'title' })
      : docText(t.join(paidInFull), { style: 'title', align: 'center', boxed: true }),
  );
}
