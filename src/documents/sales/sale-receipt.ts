/*
 * Lays out the receipt of a counter sale, with a table and signatures on sheets and stacked rows
 * on rolls. buildSaleReceiptDocument passes the sale to printDocument, and saleReceipt then lists
 * the blocks for the page it gets. The line and total amounts come ready from the sale. Only the
 * sums over the payments and the balance still due are worked out here, in totalRows.
 */
import { type PaymentMethod, paymentMethods, paymentTypes } from '#core/codes/payments.ts';
import { text } from '#core/l10n/text.ts';
import { type BookedMoney, sumsOf } from '#core/money/booked-money.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Zone } from '#core/time/zone.ts';
import {
  docBlocks,
  docCode,
  docDivider,
  docFigure,
  docRow,
  docSignatures,
  docTable,
  docText,
} from '../blocks.ts';
import { customerPhone } from '../customer-phone.ts';
import type { DocBlock, PrintDocument } from '../document.ts';
import { documentHead } from '../document-head.ts';
import { type DocumentPage, type PrintOptions, printDocument } from '../print-document.ts';
import { type DocumentShop, footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';

/**
 * Heads the receipt on sheets, while ticketTitle heads it on rolls.
 */
const pageTitle = text('REÇU DE VENTE', 'SALE RECEIPT', 'وصل بيع');
const ticketTitle = text('TICKET DE VENTE', 'SALES RECEIPT', 'تذكرة بيع');
const voided = text('VENTE ANNULÉE', 'SALE VOIDED', 'بيع ملغى');
const seller = text('Vendeur', 'Seller', 'البائع');
const balanceDue = text('RESTE À PAYER (À CRÉDIT)', 'BALANCE DUE (ON CREDIT)', 'المتبقي للدفع (دين)');
/**
 * Stands in when the shop has no footer text of its own.
 */
const thanks = text('Merci pour votre achat', 'Thank you for your purchase', 'شكرًا على اقتنائكم');
const stampAndSignature = text('Cachet et signature', 'Stamp and signature', 'الختم والتوقيع');

/** A sale at the counter, with its payments. */
export interface SaleReceiptData {
  readonly shop: DocumentShop;
  readonly zone: Zone;
  readonly currency: Currency;
  readonly id: string;
  readonly number: string;
  readonly soldAt: number;
  /**
   * Adds the boxed notice near the top and sets the balance due to zero. Lines, total and payments
   * are still printed.
   */
  readonly isVoided: boolean;
  readonly subtotal: number;
  readonly discountAmount: number;
  /**
   * Null prints the discount without a percentage. Zero is not null and would be printed.
   */
  readonly discountPercentBp: number | null;
  readonly total: number;
  readonly note: string | null;
  readonly sellerName: string | null;
  readonly customerName: string | undefined;
  readonly customerPhone: string | undefined;
  /**
   * Printed in the order given. Sheets number the lines by their position in this list.
   */
  readonly lines: readonly SoldLine[];
  /** Payments and refunds, without payments that were fully reversed. */
  readonly payments: readonly SaleMoney[];
}

/**
 * Adds to the booked money what a payment's line on the receipt shows: the method and the
 * reference.
 */
interface SaleMoney extends BookedMoney {
  readonly method: PaymentMethod | null;
  readonly reference: string | null;
}

interface SoldLine {
  readonly name: string;
  readonly sku: string | null;
  readonly qty: number;
  readonly unitPrice: number;
  readonly lineTotal: number;
}

/** `buildSaleReceiptDocument(await loadSaleReceipt(container, saleId), { settings, printCount })` */
export function buildSaleReceiptDocument(
  sale: SaleReceiptData,
  options: Omit<PrintOptions, 'zone'>,
): PrintDocument {
  // The zone comes from the sale and is written last, so the time of sale is printed in the shop's
  // time.
  return printDocument('sale_receipt', sale.number, { ...options, zone: sale.zone }, (page) =>
    saleReceipt(sale, page),
  );
}

function saleReceipt(sale: SaleReceiptData, page: DocumentPage): DocBlock[] {
  // shows is called without its page object. That works because printDocument supplies an arrow
  // function that does not use this, so it has to stay one.
  const { t, settings, shows, isSheet } = page;
  const { footerText, conditionsText } = settings;
  // Seller and phone need both a value and the shop's consent through shows, whereas the
  // customer's name needs only a value. The phone also passes through customerPhone with the print
  // settings.
  return docBlocks(
    documentHead(page, sale.shop, isSheet ? pageTitle : ticketTitle, sale.number),
    sale.isVoided && docText(t.join(voided), { style: 'bold', align: 'center', boxed: true }),
    docFigure(t.join(texts.date), t.dateTime(sale.soldAt)),
    shows('received_by') && sale.sellerName && docRow(t.join(seller), sale.sellerName),
    sale.customerName && docRow(t.join(texts.customer), sale.customerName, { style: 'bold' }),
    shows('customer_phone') &&
      sale.customerPhone &&
      docFigure(t.join(texts.phone), customerPhone(sale.customerPhone, settings)),
    docDivider(),
    isSheet ? lineTable(sale, page) : sale.lines.flatMap((line) => lineRows(line, sale, page)),
    docDivider(),
    totalRows(sale, page),
    sale.note && docText(sale.note, { style: 'small' }),
    docCode(sale.number, { qrSize: 26 }),
    footerText
      ? footerBlocks(footerText)
      : t.lines(thanks).map((words) => docText(words, { style: 'small', align: 'center' })),
    conditionsText && [docDivider(), docText(conditionsText, { style: 'tiny' })],
    isSheet && docSignatures([t.join(texts.customerSignature), t.join(stampAndSignature)]),
  );
}

/**
 * The sku shares the description cell and is left out with its dot if it is missing. The
 * end-aligned columns are quantity, unit price and total, counted from zero.
 */
function lineTable({ lines, currency }: SaleReceiptData, { t }: DocumentPage): DocBlock {
  const columns = [texts.number, texts.description, texts.quantity, texts.unitPrice, texts.total];
  return docTable({
    header: columns.map((column) => t.join(column)),
    weights: [1, 8, 2, 4, 4],
    endAligned: [2, 3, 4],
    rows: lines.map(({ name, sku, qty, unitPrice, lineTotal }, index) => ({
      cells: [
        String(index + 1),
        [name, sku].filter(Boolean).join(' · '),
        String(qty),
        t.money(unitPrice, currency),
        t.money(lineTotal, currency),
      ],
    })),
  });
}

/**
 * The roll version of a line: the name on its own, then for example 3 × the unit price with the
 * line total opposite. The sku is not printed here.
 */
function lineRows(line: SoldLine, { currency }: SaleReceiptData, { t }: DocumentPage): DocBlock[] {
  const price = `${line.qty} × ${t.money(line.unitPrice, currency)}`;
  return [
    docText(line.name, { style: 'bold' }),
    docFigure(price, t.money(line.lineTotal, currency), { style: 'small' }),
  ];
}

function totalRows(sale: SaleReceiptData, { t }: DocumentPage): DocBlock[] {
  const money = (amount: number) => t.money(amount, sale.currency);
  const { discountAmount, discountPercentBp: percent, payments } = sale;
  // A write-off lowers the balance without counting as paid: a total of 500000 with 300000 paid
  // and 50000 given up leaves 150000 due. Math.max stops the balance at zero if more was paid than
  // the total.
  const { paid, refunded, reversed, givenUp } = sumsOf(payments);
  // Nothing is owed for a voided sale.
  const due = sale.isVoided ? 0 : Math.max(0, sale.total - paid - givenUp);
  // The percentage only labels the discount. The amount printed beside it is discountAmount as
  // stored, not a product of the two.
  const discount = t.join(texts.discount) + (percent === null ? '' : ` (${t.percent(percent)})`);
  // Payments above zero get a line of their own, while refunds, reversals and write-offs appear as
  // one sum per kind. The paid sum is printed only next to an open balance, and only if there are
  // payments. A sale wholly on credit therefore shows just its total and the balance due, and a
  // settled one shows neither sum.
  return docBlocks(
    discountAmount > 0 && [
      docFigure(t.join(texts.subtotal), money(sale.subtotal)),
      docFigure(discount, money(-discountAmount)),
    ],
    docFigure(t.join(texts.total), money(sale.total), { style: 'title' }),
    payments
      .filter(({ type, amount }) => type !== 'write_off' && amount > 0)
      .map(({ method, reference, amount }) => {
        // A payment without a method reads as cash, as in paymentMethodWords. The reference
        // follows after a space if there is one.
        const label = [t.join(paymentMethods.labels[method ?? 'cash']), reference];
        return docFigure(label.filter(Boolean).join(' '), money(amount));
      }),
    refunded > 0 && docFigure(t.join(paymentTypes.labels.refund), money(-refunded)),
    reversed > 0 && docFigure(t.join(paymentTypes.labels.reversal), money(-reversed)),
    givenUp > 0 && docFigure(t.join(paymentTypes.labels.write_off), money(givenUp)),
    due > 0 && payments.length > 0 && docFigure(t.join(texts.paid), money(paid)),
    due > 0 && docFigure(t.join(balanceDue), money(due), { style: 'title' }),
  );
}
