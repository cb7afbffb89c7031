/*
 * Builds the invoice, the pro forma or the delivery note of one visit, which share the same
 * layout. The invoice number decides between the first two, and also which customer and which
 * reference are shown. Each device becomes one priced line, followed by the totals and then by the
 * payments with what is left to pay. The visit must come from the same data object, because the
 * current cycle is recognised by identity.
 */
import { isGivenUp } from '#core/codes/cases.ts';
import { paymentTypes } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { text } from '#core/l10n/text.ts';
import { sumsOf } from '#core/money/booked-money.ts';
import type { InvoicedCustomer } from '#core/money/visit-bill.ts';
import { docBlocks, docDivider, docFigure, docSignatures, docText } from '../blocks.ts';
import { checkWords, labelled } from '../device-words.ts';
import type { DocBlock } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { paymentMethodWords } from '../payments/payment-words.ts';
import type { DocumentPage } from '../print-document.ts';
import { footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { sumByRate, totalsBlocks } from '../totals.ts';
import { type CaseDocumentsData, type DocumentedDevice, workOn } from './case-documents-data.ts';
import { caseRows, customerRows, referenceTitleBlock } from './case-rows.ts';
import { currentCycleOf, referenceIn } from './cycles.ts';
import { type PricedLine, priceDetails, pricedLineBlocks } from './priced-lines.ts';
import type { Visit } from './visits.ts';

const deliveryNote = text('BON DE LIVRAISON', 'DELIVERY NOTE', 'وصل تسليم');
const invoiceTitle = text('FACTURE', 'INVOICE', 'فاتورة');
const proForma = text('FACTURE PROFORMA', 'PROFORMA INVOICE', 'فاتورة مبدئية');
const paidInFull = text('PAYÉ', 'PAID', 'مدفوع');

/** The invoice of a cycle, or its delivery note. It is marked as pro forma until it has an invoice number. */
export function invoice(
  data: CaseDocumentsData,
  page: DocumentPage,
  visit: Visit,
  type: 'invoice' | 'delivery_note',
): DocBlock[] {
  const { t, settings } = page;
  const { cycle, devices } = visit;
  const isNote = type === 'delivery_note';
  // A delivery note ignores the invoice number, even if the visit has one. Below, a number also
  // means that the customer is shown as recorded on the cycle, if there is such a record. Without
  // a number, the current name and phone of the repair are used.
  const number = isNote ? null : visit.invoiceNumber;
  const title = isNote ? deliveryNote : number ? invoiceTitle : proForma;
  const taxes = devices.map(({ taxRateBp: rateBp, taxAmount: amount }) => ({ rateBp, amount }));
  return docBlocks(
    letterhead(page, data.shop, title),
    referenceTitleBlock(number ?? referenceIn(cycle, data)),
    cycle.closedAt === null
      ? docFigure(t.join(texts.date), t.dateTime(data.now))
      : docFigure(t.join(texts.deliveredOn), t.dateTime(cycle.closedAt)),
    customerRows(number && cycle.invoicedTo ? asInvoiced(cycle.invoicedTo) : data, page),
    // A pro forma already has the repair's reference in its title.
    (isNote || number) && caseRows(data, cycle, page),
    docDivider(),
    pricedLineBlocks(
      devices.map((device) => lineOf(device, visit, page, isNote)),
      page,
      { currency: data.currency, hasWarranty: true },
    ),
    docDivider(),
    totalsBlocks(page, {
      ...visit,
      currency: data.currency,
      pricesIncludeTax: cycle.terms.pricesIncludeTax,
      taxes: cycle.terms.taxEnabled ? sumByRate(taxes) : undefined,
    }),
    paymentBlocks(data, visit, page),
    settings.conditionsText && [docDivider(), docText(settings.conditionsText, { style: 'tiny' })],
    docSignatures([t.join(texts.customerSignature), t.join(texts.shopStamp)]),
    footerBlocks(settings.footerText),
  );
}

/**
 * A missing phone number becomes an empty string, for which `customerRows` leaves out the row.
 */
function asInvoiced({ name, primaryPhone }: InvoicedCustomer) {
  return { customerName: name, customerPhone: primaryPhone ?? '' };
}

function lineOf(device: DocumentedDevice, { cycle }: Visit, page: DocumentPage, isNote: boolean): PricedLine {
  const { t } = page;
  const { itemIndex, label, serialImei: serial, billableAmount: amount, warrantyUntil } = device;
  const note = isNote ? labelled(t, texts.checksAtHandover, checkWords(t, device.checksHandover)) : '';
  const line = { itemIndex, label, serial, amount, warrantyUntil, note };
  // The device was not repaired, so the price is only for its diagnosis.
  if (isGivenUp(device.decision)) return { ...line, description: t.join(texts.diagnosisFee), details: [] };
  // Parts recorded on the cycle take precedence over the device's current ones. Only a missing
  // record falls back to the parts marked as used: if the record exists but has nothing for this
  // device, the list stays empty.
  const billed = cycle.extras?.parts?.filter(({ caseItemId }) => caseItemId === device.id);
  const supplied = { ...device, parts: billed ?? device.parts.filter(({ isUsed }) => isUsed) };
  return {
    ...line,
    description: workOn(device),
    details: priceDetails(supplied, { amount, laborPrice: device.laborPrice }, page),
  };
}

/** The payments, any amount that was written off, and what is left to pay. */
function paymentBlocks(data: CaseDocumentsData, visit: Visit, { t }: DocumentPage): DocBlock[] {
  const money = (amount: number) => t.money(amount, data.currency);
  const less = (amount: number) => t.discount(amount, data.currency);
  // Write-offs and amounts of zero or less get no line of their own here. Refunds, reversals,
  // credit and write-offs are printed below as sums.
  const payments = visit.money.filter(({ type, amount }) => type !== 'write_off' && amount > 0);
  const { refunded, reversed, credited, paid, givenUp } = sumsOf(visit.money);
  const stampDuty = sumOf(payments, ({ stampDutyAmount }) => stampDutyAmount);
  // With a total of 10000, 6000 paid and 1000 written off, 3000 is due for this visit.
  const due = visit.total - paid - givenUp;
  // The customer also has to pay what is still owed from earlier visits.
  const owedBefore = visit.cycle === currentCycleOf(data) ? data.balance - due : 0;
  // Nothing may be left from this visit or from earlier ones. With a balance of 5000 and 3000 due
  // here, 2000 is owed from before, so the repair is not paid. A write-off also prevents the mark,
  // even if nothing is due: the balance is then printed as 0.
  const isPaid = due + owedBefore <= 0 && givenUp === 0;
  return docBlocks(
    payments.map((payment) => {
      // A payment without a number is labelled as coming from another branch, without its date or
      // method.
      const label = payment.number
        ? [payment.number, t.date(payment.receivedAt), paymentMethodWords(t, payment)]
        : [t.join(texts.otherBranch)];
      return docFigure(label.join(' · '), money(payment.amount), { style: 'small' });
    }),
    refunded > 0 && docFigure(t.join(paymentTypes.labels.refund), less(refunded), { style: 'small' }),
    reversed > 0 && docFigure(t.join(paymentTypes.labels.reversal), less(reversed), { style: 'small' }),
    credited > 0 && docFigure(t.join(texts.addedToCredit), less(credited), { style: 'small' }),
    paid !== 0 && docFigure(t.join(texts.paid), money(paid)),
    stampDuty > 0 && docFigure(t.join(texts.stampDuty), money(stampDuty)),
    givenUp > 0 && docFigure(t.join(paymentTypes.labels.write_off), money(givenUp)),
    !isPaid &&
      money(owedBefore) !== money(0) &&
      docFigure(`${t.join(texts.repair)} ${data.reference}`, money(owedBefore)),
    !isPaid && docFigure(t.join(texts.balanceDue), money(Math.max(0, due + owedBefore)), { style: 'title' }),
    // A free repair is not marked as paid.
    isPaid &&
      visit.total > 0 &&
      docText(t.join(paidInFull), { style: 'title', align: 'center', boxed: true }),
  );
}
