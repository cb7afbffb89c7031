/*
 * Writes the two files that a member can download around an import: a template to fill in, and the
 * refused rows with what is wrong in them. Both take their column titles from the labels of the
 * import's fields or from the uploaded header, and end in `writeSheet`. The errors file joins two
 * sources by line number: the table kept from the upload, and the refusals in the database.
 */
import { type ImportType, importFields, importRowErrors, importTypes } from '#core/codes/imports.ts';
import { readObject } from '#core/data/json.ts';
import { sql } from '#core/db/sql.ts';
import { type ExportFormat, writeSheet } from '#core/export/export-format.ts';
import type { Sheet, SheetLocale } from '#core/export/sheet.ts';
import { type Text, textIn } from '#core/l10n/text.ts';
import type { ServerContext } from '../context.ts';
import { importRefusals } from '../store/server-tables.ts';
import { type Import, readTable } from './import-jobs.ts';
import { errorsColumn, wrongCell } from './texts.ts';

/** An empty file with the columns that an import knows. */
export function writeTemplate(
  type: ImportType,
  fields: readonly string[],
  format: ExportFormat,
  locale: SheetLocale,
): Promise<Uint8Array<ArrayBuffer>> {
  const t = textIn(locale.language);
  const labels = labelsOf(type);
  // The fields are chosen by the caller, which leaves out those that the member may not fill in.
  // They have to be fields of this type, as each needs a label.
  const columns = fields.map((field) => ({ title: t(labels[field]!), type: 'text' as const }));
  return writeSheet({ name: t(importTypes.labels[type]), columns, rows: [] }, format, locale);
}

/** A file with the refused rows and their errors. It can be corrected and imported again. */
export async function writeErrors(
  context: ServerContext,
  job: Import,
  locale: SheetLocale,
): Promise<Uint8Array<ArrayBuffer>> {
  const t = textIn(locale.language);
  const labels = labelsOf(job.type);
  // Throws a 404 if the kept table has been deleted, so an old import gives no errors file.
  const { header, rows } = await readTable(context, job);
  const refusals = await context.database.all(
    sql`SELECT * FROM ${importRefusals} WHERE import_id = ${job.id}`,
    importRefusals,
  );
  // Maps a line to its texts. Errors such as `{ sell_price: ['money'], location: ['max'] }` become
  // two texts, one for each code, and they end up in one cell, joined by a dot.
  const problems = new Map(
    refusals.map(({ line, errors }) => [
      line,
      Object.entries(readObject(errors)).flatMap(([field, codes]) =>
        (codes as string[]).map((code) => {
          const error = t(importRowErrors.labels[importRowErrors.read(code)]);
          // A field without a label is named by its key.
          return t(wrongCell, { field: labels[field] ?? field, error });
        }),
      ),
    ]),
  );
  // The column of errors is left out if the file is itself a corrected one.
  const kept = header.flatMap((name, place) => (Object.values(errorsColumn).includes(name) ? [] : [place]));
  // If the third of three columns has the title of the errors column in one of the languages,
  // `kept` is `[0, 1]`, and the new column of errors takes its place at the end.
  const titles = [...kept.map((place) => header[place]!), t(errorsColumn)];
  // Rows stay in the order of the uploaded file. The filter guarantees that `problems` has an
  // entry for each row that is written.
  const sheet: Sheet = {
    name: t(importTypes.labels[job.type]),
    columns: titles.map((title) => ({ title, type: 'text' })),
    rows: rows
      .filter(({ line }) => problems.has(line))
      .map(({ line, cells }) => [...kept.map((place) => cells[place]), problems.get(line)!.join(' · ')]),
  };
  return writeSheet(sheet, 'xlsx', locale);
}

function labelsOf(type: ImportType): Readonly<Record<string, Text>> {
  return importFields[type].labels;
}
