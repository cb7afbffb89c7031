import type { PartialRow, Row, Table } from './table.ts';

/** The values that differ from the row as it was read. */
export function changedValues<T extends Table>(
  row: Row<T> | Readonly<Record<string, unknown>>,
  values: PartialRow<T>,
): PartialRow<T> {
  const stored = row as Readonly<Record<string, unknown>>;
  const changes = Object.entries(values).filter(([field, value]) => stored[field] !== value);
  return Object.fromEntries(changes) as PartialRow<T>;
}
