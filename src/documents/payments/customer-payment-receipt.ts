/*
 * Turns one customer payment into a printable receipt. printDocument supplies the language and the
 * settings, and the callback lists the blocks from top to bottom: the shop, the customer, the
 * amount, what it paid for, and the credit. Amounts are centimes and are taken as given, except
 * for the part that went to credit, which is worked out here.
 */
import { type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { text } from '#core/l10n/text.ts';
import { sale } from '#core/l10n/words.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Zone } from '#core/time/zone.ts';
import { docBlocks, docCode, docDivider, docFigure, docRow, docText } from '../blocks.ts';
import { customerPhone } from '../customer-phone.ts';
import type { PrintDocument } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { type PrintOptions, printDocument } from '../print-document.ts';
import type { DocumentShop } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { amountReceivedBlocks } from './amount-received.ts';

const paidTowards = text('Réglé sur les réparations', 'Paid towards repairs', 'سُدّد على الإصلاحات');
const creditLeft = text('Avoir client disponible', 'Customer credit available', 'رصيد الزبون المتاح');

/** A payment for several repairs, or one that only adds to the customer's credit. */
export interface CustomerPayment {
  readonly shop: DocumentShop;
  readonly zone: Zone;
  readonly currency: Currency;
  readonly number: string;
  readonly receivedAt: number;
  readonly customerName: string | null;
  readonly customerPhone: string | null;
  readonly amount: number;
  /**
   * Printed on top of amount by amountReceivedBlocks. It plays no part in the split between
   * repairs, sales and credit.
   */
  readonly stampDutyAmount: number;
  /**
   * Null leaves out the whole line on how it was paid, the reference included.
   */
  readonly method: PaymentMethod | null;
  readonly reference: string | null;
  readonly allocations: readonly {
    /** Null for a repair of a branch whose repairs this device does not have. */
    readonly caseReference: string | null;
    readonly amount: number;
  }[];
  /** The unpaid sales that it settled. */
  readonly settledSales: readonly { readonly number: string | null; readonly amount: number }[];
  /** The customer's credit after this payment. */
  readonly credit: number;
  readonly receivedByName: string | null;
  readonly note: string | null;
}

/** The receipt for such a payment: what it paid for, and what became credit. */
export function customerPaymentReceipt(
  payment: CustomerPayment,
  options: Omit<PrintOptions, 'zone'>,
): PrintDocument {
  const { number, amount, method, allocations, settledSales, credit, currency } = payment;
  const { customerPhone: phone, receivedByName } = payment;
  // What repairs and sales leave over: 500000 less 300000 for a repair and 150000 for a sale gives
  // 50000. It is printed only above zero. The credit printed after it is the customer's whole
  // balance, so the two figures can differ.
  const unallocated = amount - sumOf([...allocations, ...settledSales], (one) => one.amount);
  return printDocument('customer_payment_receipt', number, { ...options, zone: payment.zone }, (page) => {
    const { t, settings } = page;
    // An empty or missing reference is filtered out before the join below, so no stray dot follows
    // the method.
    const paidHow = method && [t.join(paymentMethods.labels[method]), payment.reference];
    const money = (centimes: number) => t.money(centimes, currency);
    // Entries that come out false, null or empty are left out, so the heading for repairs sits in
    // the same condition as its rows. Settled sales need no heading, because their rows start with
    // the word for a sale.
    return docBlocks(
      letterhead(page, payment.shop, texts.paymentReceipt),
      docFigure(number, t.dateTime(payment.receivedAt), { style: 'bold' }),
      docDivider(),
      docRow(t.join(texts.customer), payment.customerName ?? '—', { style: 'bold' }),
      phone && docFigure(t.join(texts.phone), customerPhone(phone, settings)),
      docDivider(),
      amountReceivedBlocks(page, payment, paidHow ? paidHow.filter(Boolean).join(' · ') : ''),
      docDivider(),
      allocations.length > 0 && [
        docText(t.join(paidTowards), { style: 'bold' }),
        ...allocations.map((one) =>
          docFigure(one.caseReference ?? t.join(texts.otherBranch), money(one.amount)),
        ),
      ],
      settledSales.map((one) =>
        docFigure(
          one.number ? `${t.join(sale)} ${one.number}` : `${t.join(sale)} · ${t.join(texts.otherBranch)}`,
          money(one.amount),
        ),
      ),
      unallocated > 0 && docFigure(t.join(texts.addedToCredit), money(unallocated)),
      credit > 0 && docFigure(t.join(creditLeft), money(credit), { style: 'title' }),
      payment.note && docText(payment.note, { style: 'small' }),
      receivedByName && [docDivider(), docRow(t.join(texts.collectedBy), receivedByName)],
      docCode(number, { qrSize: 26, barcodeHeight: 9 }),
      docText(settings.footerText ?? t.join(texts.thanks), { style: 'small', align: 'center' }),
    );
  });
}
