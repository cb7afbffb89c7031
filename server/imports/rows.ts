import { groupBy } from '#core/data/group-by.ts';
import type { ImportTable } from './file/table.ts';
import type { ImportKind, ImportRow } from './types/import-kind.ts';
import { decimalMarkOf } from './values/read-values.ts';

/** The rows of a file, by field. Rows that form one record stand next to each other. */
export function rowsOf(
  { header, rows }: ImportTable,
  mapping: Readonly<Record<string, string>>,
  { together, amounts = [] }: ImportKind,
): ImportRow[] {
  const fieldOf = new Map(Object.entries(mapping));
  const fields = header.flatMap((name, place) => {
    const field = fieldOf.get(name);
    return field === undefined ? [] : [{ field, place }];
  });
  const money = fields.filter(({ field }) => amounts.some((amount) => amount === field));
  const decimalMark = decimalMarkOf(
    rows.flatMap(({ cells }) => money.map(({ place }) => cells[place] ?? '')),
  );
  const read = rows.map(({ line, cells }) => ({
    line,
    decimalMark,
    values: Object.fromEntries(fields.map(({ field, place }) => [field, withoutDash(cells[place])])),
  }));
  if (!together) return read;
  return [...groupBy(read, (row) => row.values[together] || `line ${row.line}`).values()].flat();
}

/** Many people type a dash for an empty cell. */
function withoutDash(cell = ''): string {
  return /^[-–—_/.]+$/.test(cell) ? '' : cell;
}

/** The next `count` rows from `start` on. Rows that form one record are not separated. */
export function portionOf(
  rows: readonly ImportRow[],
  start: number,
  count: number,
  { together }: ImportKind,
): readonly ImportRow[] {
  let end = Math.min(start + count, rows.length);
  const keyAt = (place: number) => (together && rows[place]?.values[together]) || undefined;
  while (end < rows.length && keyAt(end) !== undefined && keyAt(end) === keyAt(end - 1)) end++;
  return rows.slice(start, end);
}
