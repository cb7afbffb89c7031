// A selection may hold ids of rows that a filter or another device has taken away since. Whatever is done with it
// concerns only the rows that are shown.

type Selection = ReadonlySet<string>;

/**
 * The selected rows among those shown, in their order: what a bulk action works on.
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

/** Selects all rows, or none when all are selected already. */
export function toggleAll(shown: readonly string[], selection: Selection): Set<string> {
  return new Set(howMany(shown, selection) === 'all' ? [] : shown);
}

export function howMany(shown: readonly string[], selection: Selection): 'none' | 'some' | 'all' {
  const count = shown.filter((id) => selection.has(id)).length;
  if (count === 0) return 'none';
  return count === shown.length ? 'all' : 'some';
}
