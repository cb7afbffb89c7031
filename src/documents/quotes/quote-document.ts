/*
 * Lays out a quote as a list of blocks, with tables on sheets and stacked rows on rolls.
 * buildQuoteDocument hands the data to printDocument, and the page that comes back tells quote
 * which layout to use. Both layouts share captionOf, notesOn and discountOn, so new wording there
 * reaches both, whereas a new detail row has to be added to deviceTable and deviceRows alike.
 * Amounts are centimes, and the totals are adjusted to the prices as they are shown.
 */
import { sumOf } from '#core/data/group-by.ts';
import { type Text, text } from '#core/l10n/text.ts';
import type { Currency } from '#core/money/currency.ts';
import { shownDiscount } from '#core/money/discount.ts';
import { shownAmount } from '#core/money/format-money.ts';
import type { Day } from '#core/time/day.ts';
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
import { wholePhone } from '../customer-phone.ts';
import { deviceLabel, labelled } from '../device-words.ts';
import type { DocBlock, DocTableRow, PrintDocument } from '../document.ts';
import { letterhead } from '../document-head.ts';
import { type DocumentPage, type PrintOptions, printDocument } from '../print-document.ts';
import { conditionsBlocks, type DocumentShop, footerBlocks } from '../shared-blocks.ts';
import * as texts from '../texts.ts';
import { type RateSum, totalsBlocks } from '../totals.ts';

const revision = text('Rév. {revision}', 'Rev. {revision}', 'المراجعة {revision}');
const proposedRepair = text('Réparation proposée', 'Proposed repair', 'الإصلاح المقترح');
const deviceDiscount = text('Remise appareil', 'Device discount', 'تخفيض الجهاز');
const items = text('Articles', 'Items', 'المواد');
const note = text('Remarque', 'Note', 'ملاحظة');

/** A quote for devices that are not in the shop yet, and for products. */
export interface QuoteDocumentData {
  readonly shop: DocumentShop;
  readonly zone: Zone;
  readonly currency: Currency;
  readonly number: string;
  /**
   * Printed from 2 on, so a first quote carries no revision line.
   */
  readonly revision: number;
  readonly issuedAt: number;
  readonly validUntil: Day;
  readonly customerName: string | null;
  readonly customerPhone: string | null;
  readonly devices: readonly QuotedDevice[];
  readonly counterLines: readonly QuotedLine[];
  /**
   * Reaches the totals only together with a discount above zero.
   */
  readonly subtotal: number;
  readonly discountAmount: number;
  readonly pricesIncludeTax: boolean;
  /** The tax by rate, the highest rate first. Undefined if the shop charges no tax. */
  readonly taxes: readonly RateSum[] | undefined;
  readonly roundingAdjustment: number;
  readonly total: number;
  readonly note: string | null;
}

interface QuotedDevice {
  /**
   * Printed as it is, without adding one, so it has to be the number that the customer reads.
   */
  readonly itemIndex: number;
  readonly category: Text | null;
  readonly brand: string | null;
  readonly model: string | null;
  readonly reportedProblem: string;
  readonly proposedRepair: string | null;
  readonly laborPrice: number;
  readonly discountAmount: number;
  /**
   * The price on the device's main line. It is taken as given, not summed from labour, lines and
   * discount, and it also counts in the rounding of the totals.
   */
  readonly subtotal: number;
  readonly lines: readonly QuotedLine[];
}

/**
 * Serves both the parts of a device and the products that are quoted on their own.
 */
interface QuotedLine {
  readonly name: string;
  readonly qty: number;
  readonly unitPrice: number;
  readonly lineTotal: number;
}

/** `2 × 900 DA · Remise −100 DA`: explains why a line costs less than its pieces. */
function discountOn({ qty, unitPrice, lineTotal }: QuotedLine, currency: Currency, { t }: DocumentPage) {
  // In centimes, 2 pieces at 90000 with a line total of 170000 give 10000. If the line costs as
  // much as its pieces or more, the result is false, which facts leaves out.
  const discount = qty * unitPrice - lineTotal;
  return discount > 0 && `${t.join(texts.discount)} ${t.discount(discount, currency)}`;
}

export function buildQuoteDocument(
  data: QuoteDocumentData,
  options: Omit<PrintOptions, 'zone'>,
): PrintDocument {
  // The zone is written after the options, so the dates follow the zone in the quote's own data.
  return printDocument('quote', data.number, { ...options, zone: data.zone }, (page) => quote(data, page));
}

function quote(data: QuoteDocumentData, page: DocumentPage): DocBlock[] {
  const { t, settings, isSheet } = page;
  const { devices, counterLines } = data;
  // These are the prices on the main lines, one per device and one per product. If showing them
  // turns 100050 into 100100, added is 50: the subtotal rises by 50 and the rounding falls by 50,
  // so the total stays what was agreed. Leaving out one of the two adjustments would make the
  // printed column add up wrongly.
  const prices = [
    ...devices.map(({ subtotal }) => subtotal),
    ...counterLines.map(({ lineTotal }) => lineTotal),
  ];
  // Percentages leave centimes, which nobody reads. The totals follow from the prices as they are printed.
  const added = sumOf(prices, (price) => shownAmount(price, data.currency) - price);
  // The length checks keep a table from printing its header above no rows. Rolls need no such
  // check for their rows, since flatMap over an empty list adds nothing. The phone is formatted
  // without the print settings, so the setting that masks numbers is not consulted here.
  return docBlocks(
    letterhead(page, data.shop, texts.quote),
    docText(data.number, { style: 'title', align: 'center', ltr: true }),
    data.revision > 1 && docText(t.join(revision, { revision: data.revision }), { align: 'center' }),
    docFigure(t.join(texts.date), t.date(data.issuedAt)),
    docFigure(t.join(texts.validUntil), t.day(data.validUntil)),
    data.customerName && docRow(t.join(texts.customer), data.customerName, { style: 'bold' }),
    data.customerPhone && docFigure(t.join(texts.phone), wholePhone(data.customerPhone)),
    docDivider(),
    isSheet
      ? devices.length > 0 && deviceTable(data, page)
      : devices.flatMap((device) => deviceRows(device, data.currency, page)),
    counterLines.length > 0 && docText(t.join(items), { style: 'bold' }),
    isSheet
      ? counterLines.length > 0 && counterLineTable(data, page)
      : counterLines.flatMap((line) => counterLineRows(line, data.currency, page)),
    docDivider(),
    totalsBlocks(page, {
      currency: data.currency,
      pricesIncludeTax: data.pricesIncludeTax,
      ...(data.discountAmount > 0 && { subtotal: data.subtotal + added, discount: data.discountAmount }),
      taxes: data.taxes,
      rounding: data.roundingAdjustment - added,
      total: data.total,
    }),
    data.note && docText(labelled(t, note, data.note), { style: 'small' }),
    docCode(data.number, { qrSize: 26 }),
    docDivider(),
    conditionsBlocks(settings.conditionsText, t, texts.quoteConditions),
    docSignatures([t.join(texts.quoteApproval), t.join(texts.shopStamp)]),
    footerBlocks(settings.footerText),
  );
}

/**
 * Drops false and empty words before joining, so callers can pass a condition directly and no
 * separator is left hanging.
 */
const facts = (...words: (string | false)[]) => words.filter(Boolean).join(' · ');

/** The device's brand and model with its kind, or only the kind if the others are unknown. */
function captionOf({ brand, model, category }: QuotedDevice, { t }: DocumentPage) {
  const make = deviceLabel({ brand, model, color: null }, null);
  // If brand and model give no label, the kind moves up into the caption and the returned kind is
  // null, so it is not printed twice. Without a category either, the caption is an empty string.
  const kind = category && t.join(category);
  return { caption: make || (kind ?? ''), kind: make ? kind : null };
}

function notesOn({ reportedProblem, proposedRepair: repair }: QuotedDevice, { t }: DocumentPage): string[] {
  // The no-break space keeps the colon on the same line as its label. The filter below drops the
  // proposed repair if labelled gives nothing for it.
  const problem = `${t.join(texts.reportedProblem)}\u00a0: ${reportedProblem}`;
  return [problem, labelled(t, proposedRepair, repair)].filter(Boolean);
}

function deviceTable({ devices, currency }: QuoteDocumentData, page: DocumentPage): DocBlock {
  const { t, settings } = page;
  const money = (amount: number) => t.money(amount, currency);
  const columns = [texts.number, texts.description, texts.quantity, texts.unitPrice, texts.amount];
  // The empty first cell keeps details out of the number column. A note passes one cell and fills
  // only the description, while priced details pass four to reach the amount column.
  const detail = (...cells: string[]): DocTableRow => ({ cells: ['', ...cells], small: true });
  const nameOf = (line: QuotedLine) => facts(line.name, discountOn(line, currency, page));
  return docTable({
    header: columns.map((column) => t.join(column)),
    weights: [1, 10, 2, 4, 4],
    endAligned: [2, 3, 4],
    rows: devices.flatMap((device): DocTableRow[] => {
      const { caption, kind } = captionOf(device, page);
      // A sheet has room for caption and kind in one cell, whereas deviceRows prints the kind on a
      // line of its own.
      const name = [caption, kind].filter(Boolean).join(' · ');
      const { laborPrice, discountAmount, lines } = device;
      const discount = t.discount(shownDiscount(device, currency), currency);
      // The main row and the notes are printed in any case. hidePartsDetail removes labour, lines
      // and device discount together, so no partial sum is left that fails to explain the
      // subtotal.
      return [
        { cells: [String(device.itemIndex), name, '', '', money(device.subtotal)], bold: true },
        ...notesOn(device, page).map((words) => detail(words)),
        ...(settings.hidePartsDetail
          ? []
          : [
              ...(laborPrice > 0 ? [detail(t.join(texts.labour), '', '', money(laborPrice))] : []),
              ...lines.map((line) =>
                detail(nameOf(line), String(line.qty), money(line.unitPrice), money(line.lineTotal)),
              ),
              ...(discountAmount > 0 ? [detail(t.join(deviceDiscount), '', '', discount)] : []),
            ]),
      ];
    }),
  });
}

/**
 * The roll counterpart of deviceTable, with the same order and the same conditions for labour,
 * lines and discount.
 */
function deviceRows(device: QuotedDevice, currency: Currency, page: DocumentPage): DocBlock[] {
  const { t, settings } = page;
  const money = (amount: number) => t.money(amount, currency);
  const { caption, kind } = captionOf(device, page);
  const { laborPrice, discountAmount } = device;
  const discount = t.discount(shownDiscount(device, currency), currency);
  // as const keeps the style a literal type instead of a plain string, so that the object fits the
  // options of docFigure.
  const detail = { style: 'small', indent: 1 } as const;
  return docBlocks(
    docFigure(`${device.itemIndex}. ${caption}`, money(device.subtotal), { style: 'bold' }),
    kind && docText(kind, { style: 'small' }),
    notesOn(device, page).map((words) => docText(words, { style: 'small' })),
    !settings.hidePartsDetail && [
      ...(laborPrice > 0 ? [docFigure(t.join(texts.labour), money(laborPrice), detail)] : []),
      ...device.lines.map((line) => {
        const { name, qty, unitPrice, lineTotal } = line;
        const pieces = `${name} ${qty} × ${money(unitPrice)}`;
        // The left side grows from left to right: name, pieces and unit price, then the discount
        // if the line has one. The right side is the line total with that discount already taken
        // off.
        return docFigure(facts(pieces, discountOn(line, currency, page)), money(lineTotal), detail);
      }),
      ...(discountAmount > 0 ? [docFigure(t.join(deviceDiscount), discount, detail)] : []),
    ],
  );
}

/**
 * Has no number column, so the end-aligned columns are 1 to 3, counted from zero, and not 2 to 4
 * as in deviceTable. Products are listed even if hidePartsDetail is set.
 */
function counterLineTable({ counterLines, currency }: QuoteDocumentData, page: DocumentPage): DocBlock {
  const { t } = page;
  const columns = [texts.description, texts.quantity, texts.unitPrice, texts.amount];
  return docTable({
    header: columns.map((column) => t.join(column)),
    weights: [11, 2, 4, 4],
    endAligned: [1, 2, 3],
    rows: counterLines.map((line) => ({
      cells: [
        facts(line.name, discountOn(line, currency, page)),
        String(line.qty),
        t.money(line.unitPrice, currency),
        t.money(line.lineTotal, currency),
      ],
    })),
  });
}

function counterLineRows(line: QuotedLine, currency: Currency, page: DocumentPage): DocBlock[] {
  const { t } = page;
  const pieces = `${line.qty} × ${t.money(line.unitPrice, currency)}`;
  // The name has its own line on a roll, so this line holds only the calculation and, if there is
  // one, the discount that explains the total.
  const price = facts(pieces, discountOn(line, currency, page));
  return [docText(line.name), docFigure(price, t.money(line.lineTotal, currency), { style: 'small' })];
}
