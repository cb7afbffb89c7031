import { compareTexts } from '#core/data/compare-texts.ts';

/** What a column sorts its rows by; a row without a value is ordered apart from the others. */
export type SortValue = string | number | null | undefined;

export interface Sort {
  /** The key of the column. */
  readonly key: string;
  readonly ascending: boolean;
}

interface SortableColumn<Row> {
  readonly key: string;
  readonly sort?: (row: Row) => SortValue;
}

/**
 * The rows as a list with these columns shows them, for an export too. Rows without a value come last, and first when
 * descending; rows of equal value keep their order.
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

/** What a press on a column's header makes of the sort. */
export function nextSort(current: Sort | undefined, key: string): Sort {
  return { key, ascending: current?.key === key ? !current.ascending : true };
}

function compare(a: SortValue, b: SortValue): number {
  if (a == null || b == null) return Number(a == null) - Number(b == null);
  if (typeof a === 'string' && typeof b === 'string') return compareTexts(a, b);
  return Number(a > b) - Number(a < b);
}
