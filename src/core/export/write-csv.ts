import { dayOf } from '#core/time/day.ts';
import { zonedParts } from '#core/time/zoned-parts.ts';
import type { Cell, ExportColumnType } from './export-table.ts';
import type { Sheet, SheetLocale } from './sheet.ts';

/** A sheet as CSV text, with the separator that spreadsheet programs expect in this language. */
export function writeCsv({ columns, rows }: Sheet, locale: SheetLocale): Uint8Array<ArrayBuffer> {
  const separator = locale.language === 'fr' ? ';' : ',';
  const lineOf = (cells: readonly string[]) =>
    `${cells.map((cell) => quoted(cell, separator)).join(separator)}\r\n`;
  const lines = [
    lineOf(columns.map(({ title }) => title)),
    ...rows.map((cells) => lineOf(cells.map((cell, place) => textOf(cell, columns[place]!.type, locale)))),
  ];
  // The byte order mark tells Excel that this is UTF-8.
  return new TextEncoder().encode(`\ufeff${lines.join('')}`);
}

function textOf(cell: Cell, type: ExportColumnType, { language, zone }: SheetLocale): string {
  if (cell === null || cell === undefined) return '';
  if (typeof cell === 'string') return harmless(cell);
  if (typeof cell === 'boolean') return cell ? '1' : '0';
  const decimalMark = language === 'fr' ? ',' : '.';
  if (type === 'money') return (cell / 100).toFixed(2).replace('.', decimalMark);
  if (type === 'percent') return String(cell / 100).replace('.', decimalMark);
  if (type === 'number') return String(cell).replace('.', decimalMark);
  if (type === 'date') return dayOf(cell, zone);
  if (type === 'datetime') {
    const { hour, minute } = zonedParts(cell, zone);
    return `${dayOf(cell, zone)} ${hour}:${minute}`;
  }
  return String(cell);
}

/**
 * Spreadsheet programs run texts that begin like a formula, even a customer's name. Phone numbers keep their plus. Where
 * the other separator is usual, `a;=b` would be two cells: quotes do not hold them together there.
 */
function harmless(text: string): string {
  return text.replace(/^(?=[\t\r])|(?<=^|[;,\r\n])(?=[=@]|[+-](?![\d\s().-]*(?:$|[;,])))/g, "'");
}

function quoted(text: string, separator: string): string {
  const needsQuotes = [separator, '"', '\n', '\r'].some((mark) => text.includes(mark));
  return needsQuotes ? `"${text.replaceAll('"', '""')}"` : text;
}
