/*
 * Pairs each spreadsheet format with its writer and each file extension with its MIME type; `pdf`
 * has a type here, yet `writeSheet` does not take it as a format.
 */
import type { Sheet, SheetLocale } from './sheet.ts';
import { writeCsv } from './write-csv.ts';
import { writeXlsx } from './write-xlsx.ts';

export type ExportFormat = 'xlsx' | 'csv';

export const mimeTypes: Readonly<Record<ExportFormat | 'pdf', string>> = {
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  csv: 'text/csv',
  pdf: 'application/pdf',
};

/** A file that spreadsheet programs open. */
export async function writeSheet(sheet: Sheet, format: ExportFormat, locale: SheetLocale) {
  return format === 'xlsx' ? writeXlsx([sheet], locale) : writeCsv(sheet, locale);
}
