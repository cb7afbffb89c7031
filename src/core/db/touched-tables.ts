import { tableNamed } from './schema.ts';
import { syncState } from './tables/sync-state.ts';

// Which tables a statement reads or writes, found by their names in its text. A name too many only runs a query without need.
// None can be missed, as a statement has to name its tables.

export function tablesRead(statement: string): string[] {
  const tables = [...new Set(statement.match(/\b[a-z_]+\b/g))].filter((word) => tableNamed(word));
  // Every sync pass writes to this table. Queries that also read others use it only to leave out the sample data, and notice
  // changes of that by its rows.
  return tables.length > 1 ? tables.filter((table) => table !== syncState.name) : tables;
}

const target =
  /^\s*(?:INSERT(?:\s+OR\s+\w+)?\s+INTO|REPLACE\s+INTO|UPDATE(?:\s+OR\s+\w+)?|DELETE\s+FROM)\s+"?(\w+)/i;

export function tableWritten(statement: string): string | undefined {
  return target.exec(statement)?.[1];
}
