import { text } from '#core/l10n/text.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Day } from '#core/time/day.ts';
import { docApart, docBlocks, docFigure, docTable, docText } from '../blocks.ts';
import type { DocBlock, DocTableRow } from '../document.ts';
import type { DocumentPage } from '../print-document.ts';
import * as texts from '../texts.ts';
import type { DocumentedDevice } from './case-documents-data.ts';

/** A device on an invoice or a quote. */
export interface PricedLine {
  readonly itemIndex: number;
  readonly label: string;
  readonly serial: string | null;
  readonly description: string | undefined;
  /** How it was tried when it went back, or when it did. */
  readonly note?: string;
  readonly amount: number;
  /** What the amount is for. */
  readonly details: readonly { readonly label: string; readonly amount: number }[];
  readonly warrantyUntil?: Day | null;
}

interface Options {
  readonly currency: Currency;
  /** Whether each line says until when the shop answers for it. */
  readonly hasWarranty: boolean;
}

const fees = text('Frais', 'Fees', 'الرسوم');
const warranty = text('Garantie', 'Warranty', 'الضمان');

/** The work, the parts and the fees of a device, unless the shop keeps them to itself. */
export function priceDetails(
  { parts, extraFees }: Pick<DocumentedDevice, 'parts' | 'extraFees'>,
  laborPrice: number,
  { t, settings }: DocumentPage,
): PricedLine['details'] {
  if (settings.hidePartsDetail) return [];
  return [
    ...(laborPrice > 0 ? [{ label: t.join(texts.labour), amount: laborPrice }] : []),
    ...parts.map(({ name, qty, amount }) => ({ label: `${name} ×\u00a0${qty}`, amount })),
    ...(extraFees > 0 ? [{ label: t.join(fees), amount: extraFees }] : []),
  ];
}

/** A table on a sheet, rows on a roll. */
export function pricedLineBlocks(
  lines: readonly PricedLine[],
  page: DocumentPage,
  options: Options,
): DocBlock[] {
  return page.isSheet
    ? [lineTable(lines, page, options)]
    : docApart(lines.map((line) => lineRows(line, page, options)));
}

function lineTable(lines: readonly PricedLine[], { t }: DocumentPage, options: Options): DocBlock {
  const { currency, hasWarranty } = options;
  const cells = (index: string, words: string, until: string, amount: string) =>
    hasWarranty ? [index, words, until, amount] : [index, words, amount];
  const [number, description, until, amount] = [texts.number, texts.description, warranty, texts.amount].map(
    (column) => t.join(column),
  ) as [string, string, string, string];
  return docTable({
    header: cells(number, description, until, amount),
    weights: hasWarranty ? [1, 10, 3, 4] : [1, 12, 4],
    endAligned: [hasWarranty ? 3 : 2],
    rows: lines.flatMap((line): DocTableRow[] => {
      const lastDay = line.warrantyUntil ? t.day(line.warrantyUntil) : '—';
      const notes = [line.description, line.serial && `IMEI/SN ${line.serial}`, line.note];
      return [
        {
          cells: cells(String(line.itemIndex), line.label, lastDay, t.money(line.amount, currency)),
          bold: true,
        },
        ...notes.flatMap((words) => (words ? [{ cells: ['', words], small: true }] : [])),
        ...line.details.map((detail) => ({
          cells: cells('', detail.label, '', t.money(detail.amount, currency)),
          small: true,
        })),
      ];
    }),
  });
}

function lineRows(line: PricedLine, { t }: DocumentPage, { currency, hasWarranty }: Options): DocBlock[] {
  const { itemIndex, label, amount, description, note, details, warrantyUntil } = line;
  return docBlocks(
    docFigure(`${itemIndex}. ${label}`, t.money(amount, currency), { style: 'bold' }),
    description && docText(description, { style: 'small' }),
    note && docText(note, { style: 'small' }),
    details.map((detail) =>
      docFigure(detail.label, t.money(detail.amount, currency), { style: 'small', indent: 1 }),
    ),
    hasWarranty &&
      warrantyUntil &&
      docText(`${t.join(texts.warrantyUntil)} ${t.day(warrantyUntil)}`, { style: 'small' }),
  );
}
