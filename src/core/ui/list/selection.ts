// A selection can contain ids of rows that have since been filtered out, or removed by another device. Actions only concern
// the visible rows.

type Selection = ReadonlySet<string>;

/**
 * The selected rows among the visible ones, in their order, for a bulk action.
 *
 *     openBulkStatusDialog(selectedRows(cases, (row) => row.id, selection));
 */
export function selectedRows<Row>(
  rows: readonly Row[],
  rowId: (row: Row) => string,
  selection: Selection,
): Row[] {
  return rows.filter((row) => selection.has(rowId(row)));
}

export function toggleRow(shown: readonly string[], selection: Selection, id: string): Set<string> {
  const next = new Set(shown.filter((one) => selection.has(one)));
  if (!next.delete(id)) next.add(id);
  return next;
}

/** Selects all rows, or none if all are selected. */
export function toggleAll(shown: readonly string[], selection: Selection): Set<string> {
  return new Set(howMany(shown, selection) === 'all' ? [] : shown);
}

/** `count` is how many rows there are, with those that are not shown yet. */
export function howMany(
  shown: readonly string[],
  selection: Selection,
  count = shown.length,
): 'none' | 'some' | 'all' {
  const selected = shown.filter((id) => selection.has(id)).length;
  if (selected === 0) return 'none';
  return selected === count ? 'all' : 'some';
}
