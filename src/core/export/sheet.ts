import { type Language, textIn } from '#core/l10n/text.ts';
import type { Zone } from '#core/time/zone.ts';
import type { Cell, ExportColumnType, ExportTable } from './export-table.ts';

/** Rows as they go into a file, in the words of its reader. */
export interface Sheet {
  readonly name: string;
  readonly columns: readonly { readonly title: string; readonly type: ExportColumnType }[];
  readonly rows: readonly (readonly Cell[])[];
}

/** For whom a file is written: their language, and the zone whose calendar its dates follow. */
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
