import type { SqlCall, SqlValue } from '../sql-engine.ts';

/** A call in the form in which it is sent. Rows often share values, such as their shop, and a shared value is sent only once. */
export type PackedCall =
  SqlCall | { readonly sql: string; readonly count: number; readonly columns: Columns };

/** For each column, one value for all runs, or a list with a value for each. */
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
