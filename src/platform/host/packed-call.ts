import type { SqlCall, SqlValue } from '../sql-engine.ts';

/** A call as it travels. Rows have much in common, such as their shop: what all of them have is sent once. */
export type PackedCall =
  SqlCall | { readonly sql: string; readonly count: number; readonly columns: Columns };

/** By column, the one value of all runs, or that of each. */
type Columns = readonly (SqlValue | readonly SqlValue[])[];

export function packCall(call: SqlCall): PackedCall {
  const { sql, runs = [] } = call;
  const [first] = runs;
  if (!first || runs.length === 1) return call;
  const columns = first.map((value, index) =>
    runs.every((run) => run[index] === value) ? value : runs.map((run) => run[index]!),
  );
  return { sql, count: runs.length, columns };
}

export function unpackCall(call: PackedCall): SqlCall {
  if (!('columns' in call)) return call;
  const { sql, count, columns } = call;
  const runs = Array.from({ length: count }, (_, run) =>
    columns.map((column) => (Array.isArray(column) ? column[run] : column)),
  );
  return { sql, runs };
}
