import { compareTexts } from '#core/data/compare-texts.ts';

/** The value by which a column sorts its rows. Rows without one are put together at one end. */
export type SortValue = string | number | null | undefined;

export interface Sort {
  /** The column's `key`. */
  readonly key: string;
  readonly ascending: boolean;
}

interface SortableColumn<Row> {
  readonly key: string;
  readonly sort?: (row: Row) => SortValue;
}

/**
 * Sorts rows as a list with these columns does, for an export too. Rows without a value come last, or first in descending
 * order. Rows with equal values keep their order.
 *
 *     const shown = sortRows(customers, customerColumns, { key: 'balance', ascending: false });
 */
export function sortRows<Row>(
  rows: readonly Row[],
  columns: readonly SortableColumn<Row>[],
  sort: Sort | undefined,
): readonly Row[] {
  const valueIn = sort && columns.find((column) => column.key === sort.key)?.sort;
  if (!valueIn) return rows;
  const direction = sort.ascending ? 1 : -1;
  return rows
    .map((row) => ({ row, value: valueIn(row) }))
    .sort((a, b) => direction * compare(a.value, b.value))
    .map(({ row }) => row);
}

/** The new sort after a press on a column's header. */
export function nextSort(current: Sort | undefined, key: string): Sort {
  return { key, ascending: current?.key === key ? !current.ascending : true };
}

function compare(a: SortValue, b: SortValue): number {
  if (a == null || b == null) return Number(a == null) - Number(b == null);
  if (typeof a === 'string' && typeof b === 'string') return compareTexts(a, b);
  return Number(a > b) - Number(a < b);
}
