/*
 * Turns priced devices into the blocks of an invoice or quote. A caller first gets the breakdown
 * of a price from priceDetails, puts it into a PricedLine, and then passes all lines to
 * pricedLineBlocks, which picks a table or rows by the kind of page. Both layouts print the
 * amounts they are given and add nothing up, so a breakdown has to match its price before it gets
 * here.
 */
import { sumOf } from '#core/data/group-by.ts';
import { text } from '#core/l10n/text.ts';
import type { Currency } from '#core/money/currency.ts';
import type { BilledPart } from '#core/money/visit-bill.ts';
import type { Day } from '#core/time/day.ts';
import { docApart, docBlocks, docFigure, docTable, docText } from '../blocks.ts';
import type { DocBlock, DocTableRow } from '../document.ts';
import type { DocumentPage } from '../print-document.ts';
import * as texts from '../texts.ts';
import type { DocumentedDevice } from './case-documents-data.ts';

/** A device on an invoice or quote. */
export interface PricedLine {
  /**
   * Printed as the number of the line. It is the device's own index, not the position in the list,
   * so numbers can be skipped when a device is left out.
   */
  readonly itemIndex: number;
  readonly label: string;
  readonly serial: string | null;
  readonly description: string | undefined;
  /** Printed below the line, such as the result of the tests when the device was returned. */
  readonly note?: string;
  readonly amount: number;
  /** What the price consists of. The amounts add up to the price, or are missing. */
  readonly details: readonly { readonly label: string; readonly amount?: number }[];
  /**
   * Without a date, a sheet with a warranty column prints a dash, while a roll leaves the row out.
   */
  readonly warrantyUntil?: Day | null;
}

interface Options {
  readonly currency: Currency;
  /** Whether each line shows the end of its warranty. */
  readonly hasWarranty: boolean;
}

const fees = text('Frais', 'Fees', 'الرسوم');
const warranty = text('Garantie', 'Warranty', 'الضمان');

/**
 * The parts carry no caseItemId, so the caller must have picked those of this device already.
 */
interface PricedDevice extends Pick<DocumentedDevice, 'extraFees' | 'discountAmount'> {
  readonly parts: readonly Omit<BilledPart, 'caseItemId'>[];
}

/**
 * The labour, parts and fees of a device, unless the shop hides them. If they do not add up to the agreed price, they
 * are listed without amounts.
 */
export function priceDetails(
  { parts, extraFees, discountAmount }: PricedDevice,
  { amount, laborPrice }: { readonly amount: number; readonly laborPrice: number },
  { t, settings }: DocumentPage,
): PricedLine['details'] {
  // The line then shows only its total price.
  if (settings.hidePartsDetail) return [];
  // Labour and fees of 0 are left out, but a part that costs nothing stays listed with its amount
  // of 0.
  const details = [
    ...(laborPrice > 0 ? [{ label: t.join(texts.labour), amount: laborPrice }] : []),
    ...parts.map((part) => ({ label: `${part.name} ×\u00a0${part.qty}`, amount: part.amount })),
    ...(extraFees > 0 ? [{ label: t.join(fees), amount: extraFees }] : []),
  ];
  // Labour 2000, parts 300 and fees 500 give a gross of 2800. A price of 2800 keeps the amounts as
  // they are; 2500 with a discount of 300 gets a discount line; 2600 with that discount matches
  // neither, so only the labels remain.
  const gross = sumOf(details, (detail) => detail.amount);
  if (gross === amount) return details;
  const isDiscounted = discountAmount > 0 && gross - discountAmount === amount;
  // The discount is negative so that the details still add up to the price: 2800 - 300 = 2500.
  if (isDiscounted) return [...details, { label: t.join(texts.discount), amount: -discountAmount }];
  return details.map(({ label }) => ({ label }));
}

/** A table on a sheet, or rows on a roll. */
export function pricedLineBlocks(
  lines: readonly PricedLine[],
  page: DocumentPage,
  options: Options,
): DocBlock[] {
  return page.isSheet
    ? [lineTable(lines, page, options)]
    : docApart(lines.map((line) => lineRows(line, page, options)));
}

/** Writes negative amounts as a discount. */
function written({ t }: DocumentPage, amount: number, currency: Currency): string {
  // The sign is removed first, so -300 reaches t.discount as 300.
  return amount < 0 ? t.discount(-amount, currency) : t.money(amount, currency);
}

function lineTable(lines: readonly PricedLine[], page: DocumentPage, options: Options): DocBlock {
  const { t } = page;
  const { currency, hasWarranty } = options;
  // Header and rows both go through this function, so the warranty column appears or disappears in
  // all of them together.
  const cells = (index: string, words: string, until: string, amount: string) =>
    hasWarranty ? [index, words, until, amount] : [index, words, amount];
  // The names must stay in the order of the array. The cast is needed because map returns a plain
  // string[], without its length.
  const [number, description, until, amount] = [texts.number, texts.description, warranty, texts.amount].map(
    (column) => t.join(column),
  ) as [string, string, string, string];
  // Weights and endAligned follow the columns that cells leaves: the amount is at index 3 with a
  // warranty column and at index 2 without.
  return docTable({
    header: cells(number, description, until, amount),
    weights: hasWarranty ? [1, 10, 3, 4] : [1, 12, 4],
    endAligned: [hasWarranty ? 3 : 2],
    rows: lines.flatMap((line): DocTableRow[] => {
      const lastDay = line.warrantyUntil ? t.day(line.warrantyUntil) : '—';
      // Missing or empty notes are dropped below, so they leave no blank rows.
      const notes = [line.description, line.serial && `IMEI/SN ${line.serial}`, line.note];
      return [
        {
          cells: cells(String(line.itemIndex), line.label, lastDay, t.money(line.amount, currency)),
          bold: true,
        },
        ...notes.flatMap((words) => (words ? [{ cells: ['', words], small: true }] : [])),
        ...line.details.map(({ label, amount }) => ({
          cells: amount === undefined ? ['', label] : cells('', label, '', written(page, amount, currency)),
          small: true,
        })),
      ];
    }),
  });
}

function lineRows(line: PricedLine, page: DocumentPage, { currency, hasWarranty }: Options): DocBlock[] {
  const { t } = page;
  const { itemIndex, label, amount, description, note, details, warrantyUntil } = line;
  // Entries that come out as false, null, undefined or empty text stand for rows that are not
  // wanted, so each optional row is written as a condition.
  return docBlocks(
    docFigure(`${itemIndex}. ${label}`, t.money(amount, currency), { style: 'bold' }),
    description && docText(description, { style: 'small' }),
    note && docText(note, { style: 'small' }),
    details.map((detail) =>
      detail.amount === undefined
        ? docText(detail.label, { style: 'small' })
        : docFigure(detail.label, written(page, detail.amount, currency), { style: 'small', indent: 1 }),
    ),
    hasWarranty &&
      warrantyUntil &&
      docText(`${t.join(texts.warrantyUntil)} ${t.day(warrantyUntil)}`, { style: 'small' }),
  );
}
