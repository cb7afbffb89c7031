import { type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { text } from '#core/l10n/text.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Zone } from '#core/time/zone.ts';
import { docBlocks, docCode, docDivider, docFigure, docRow, docText } from '../blocks.ts';
import { customerPhone } from '../customer-phone.ts';
import type { DocBlock, PrintDocument } from '../document.ts';
import { type DocumentPage, type PrintOptions, printDocument } from '../print-document.ts';
import { type DocumentShop, documentHeaderBlocks, documentTitleBlock } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { amountReceivedBlocks } from './amount-received.ts';

const paidForRepairs = text('Réglé sur les réparations', 'Paid towards repairs', 'سُدّد على الإصلاحات');
const addedToCredit = text('Mis en crédit client', 'Added to customer credit', 'أُضيف إلى رصيد الزبون');
const creditAvailable = text('Crédit client disponible', 'Customer credit available', 'رصيد الزبون المتاح');

/** Money that a customer paid on their account, and where it went. */
export interface CustomerPaymentReceiptData {
  readonly shop: DocumentShop;
  readonly zone: Zone;
  readonly currency: Currency;
  readonly number: string;
  readonly receivedAt: number;
  readonly amount: number;
  readonly stampDutyAmount: number;
  readonly method: PaymentMethod | null;
  readonly reference: string | null;
  readonly note: string | null;
  readonly customerName: string | null;
  readonly customerPhone: string | null;
  readonly receivedByName: string | null;
  /** By the references of the repairs that it paid for. */
  readonly allocations: readonly { readonly label: string; readonly amount: number }[];
  /** What the shop holds for the customer now. */
  readonly customerCredit: number;
}

export function buildCustomerPaymentReceiptDocument(
  data: CustomerPaymentReceiptData,
  options: Omit<PrintOptions, 'zone'>,
): PrintDocument {
  return printDocument('customer_payment_receipt', data.number, { ...options, zone: data.zone }, (page) =>
    customerPaymentReceipt(data, page),
  );
}

function customerPaymentReceipt(data: CustomerPaymentReceiptData, page: DocumentPage): DocBlock[] {
  const { t, settings, isDuplicate } = page;
  const money = (amount: number) => t.money(amount, data.currency);
  const { allocations, method, reference } = data;
  const added = data.amount - sumOf(allocations, ({ amount }) => amount);
  const paidHow = method
    ? [t.join(paymentMethods.labels[method]), reference].filter(Boolean).join(' · ')
    : '';
  return docBlocks(
    documentHeaderBlocks(data.shop, t, { showLogo: settings.showLogo, isDuplicate }),
    documentTitleBlock(t.join(texts.paymentReceipt)),
    docFigure(data.number, t.dateTime(data.receivedAt), { style: 'bold' }),
    docDivider(),
    docRow(t.join(texts.customer), data.customerName ?? '—', { style: 'bold' }),
    data.customerPhone && docFigure(t.join(texts.phone), customerPhone(data.customerPhone, settings)),
    docDivider(),
    amountReceivedBlocks(page, data, paidHow),
    docDivider(),
    allocations.length > 0 && docText(t.join(paidForRepairs), { style: 'bold' }),
    allocations.map(({ label, amount }) => docFigure(label, money(amount))),
    added > 0 && docFigure(t.join(addedToCredit), money(added)),
    data.customerCredit > 0 &&
      docFigure(t.join(creditAvailable), money(data.customerCredit), { style: 'title' }),
    data.note && docText(data.note, { style: 'small' }),
    data.receivedByName && [docDivider(), docRow(t.join(texts.collectedBy), data.receivedByName)],
    docCode(data.number, { qrSize: 26, barcodeHeight: 9 }),
    docText(settings.footerText ?? t.join(texts.thanks), { style: 'small', align: 'center' }),
  );
}
