import { type Language, textIn } from '#core/l10n/text.ts';
import type { Zone } from '#core/time/zone.ts';
import type { Cell, ExportColumnType, ExportTable } from './export-table.ts';

/** Rows for a file, with titles in its reader's language. */
export interface Sheet {
  readonly name: string;
  readonly columns: readonly { readonly title: string; readonly type: ExportColumnType }[];
  readonly rows: readonly (readonly Cell[])[];
}

/** The reader's language, and the time zone for dates. */
export interface SheetLocale {
  readonly language: Language;
  readonly zone: Zone;
}

export function sheetOf<Row>(
  { name, columns }: ExportTable<Row>,
  rows: readonly Row[],
  { language }: SheetLocale,
): Sheet {
  const t = textIn(language);
  return {
    name,
    columns: columns.map(({ title, type = 'text' }) => ({ title: t(title), type })),
    rows: rows.map((row) => columns.map(({ value }) => value(row, t))),
  };
}
