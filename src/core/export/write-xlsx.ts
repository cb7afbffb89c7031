/*
 * Turns sheets into the bytes of an Excel workbook. Each sheet becomes one worksheet XML string,
 * `workbookFiles` adds the surrounding parts, and the whole set is encoded and zipped. A cell's
 * JavaScript type decides its form first; for numbers, the column type then picks the scaling and
 * the format.
 */
import { offsetAt } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import type { Zone } from '#core/time/zone.ts';
import { writeZip } from '#core/zip/write-zip.ts';
import type { Cell, ExportColumnType } from './export-table.ts';
import type { Sheet, SheetLocale } from './sheet.ts';
import { cellFormats, sheetSchema, workbookFiles } from './workbook-files.ts';

/** An Excel workbook in which amounts and dates are numbers. */
export function writeXlsx(sheets: readonly Sheet[], locale: SheetLocale): Promise<Uint8Array<ArrayBuffer>> {
  // The name is shortened before it is escaped: cutting afterwards could split an entity such as
  // `&amp;`, and the limit is meant for the characters themselves, not their escapes.
  const written = sheets.map((sheet) => ({ name: escaped(sheetName(sheet)), xml: sheetXml(sheet, locale) }));
  const files = Object.entries(workbookFiles(written)).map(([name, xml]) => ({
    name,
    bytes: new TextEncoder().encode(`<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n${xml}`),
  }));
  return writeZip(files);
}

/** Excel allows neither longer names nor these characters. */
function sheetName({ name }: Sheet): string {
  return name.replace(/[[\]:*?/\\]/g, ' ').slice(0, 31);
}

function sheetXml(sheet: Sheet, { language, zone }: SheetLocale): string {
  const { columns, rows } = sheet;
  const direction = language === 'ar' ? 'rightToLeft="1" ' : '';
  const widths = columns.map((_, place) => {
    const column = place + 1;
    return `<col min="${column}" max="${column}" width="${widthOf(sheet, place)}" customWidth="1"/>`;
  });
  const lines = [
    columns.map(({ title }) => textXml(title, cellFormats.heading)),
    ...rows.map((cells) => cells.map((cell, place) => cellXml(cell, columns[place]!.type, zone))),
  ];
  return `<worksheet ${sheetSchema}>
<sheetViews><sheetView ${direction}workbookViewId="0"/></sheetViews>
<cols>${widths.join('')}</cols>
<sheetData>
${lines.map((cells) => `<row>${cells.join('')}</row>`).join('\n')}
</sheetData>
</worksheet>`;
}

/** In characters. A date in a narrower column is shown as a row of #. */
const usualWidths = { integer: 10, number: 10, percent: 10, money: 14, date: 12, datetime: 18, boolean: 8 };

function widthOf({ columns, rows }: Sheet, place: number): number {
  const { title, type } = columns[place]!;
  const longest = (most: number, cells: readonly Cell[]) => Math.max(most, String(cells[place] ?? '').length);
  // The longest text gets two more characters, up to 50 in all: a longest text of 12 gives 14. The
  // title is applied after that limit, so a long one can still widen the column.
  const width = type === 'text' ? Math.min(rows.reduce(longest, 0) + 2, 50) : usualWidths[type];
  return Math.max(width, title.length + 2);
}

function cellXml(cell: Cell, type: ExportColumnType, zone: Zone): string {
  // An empty cell must still be written: cells carry no reference, so their order alone puts them
  // in a column.
  if (cell === null || cell === undefined) return '<c/>';
  if (typeof cell === 'string') return textXml(cell, cellFormats.plain);
  if (typeof cell === 'boolean') return `<c t="b"><v>${Number(cell)}</v></c>`;
  if (type === 'money') return `<c><v>${cell / 100}</v></c>`;
  // A fraction, which the format shows times 100: 1900 is written as 0.19 and shown as 19.0%.
  if (type === 'percent') return `<c s="${cellFormats.percent}"><v>${cell / 10_000}</v></c>`;
  if (type === 'date') return `<c s="${cellFormats.date}"><v>${Math.floor(dayNumber(cell, zone))}</v></c>`;
  if (type === 'datetime') return `<c s="${cellFormats.datetime}"><v>${dayNumber(cell, zone)}</v></c>`;
  return `<c><v>${cell}</v></c>`;
}

function textXml(text: string, format: number): string {
  // Excel takes inline text as text even if it begins with `=`, so no apostrophe is added as in
  // the CSV.
  return `<c t="inlineStr" s="${format}"><is><t xml:space="preserve">${escaped(text)}</t></is></c>`;
}

/** A time in Excel's form: days since the end of 1899, by local time. */
function dayNumber(instant: number, zone: Zone): number {
  // Adding the offset first makes the day change at local midnight. 23:30 UTC on 1 March 2026 is
  // 00:30 on 2 March in Algiers: 20,514 days plus 25,569 plus half an hour gives about 46083.0208.
  return (instant + offsetAt(instant, zone)) / DAY + 25_569;
}

/** XML allows no control characters except for tabs and line breaks. */
function escaped(text: string): string {
  // The ampersand goes first, or it would escape the ones that the later replacements add.
  return text
    .replace(/[^\P{Cc}\t\n\r]|[\ufffe\uffff]/gu, '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('>', '&gt;')
    .replaceAll('"', '&quot;');
}
