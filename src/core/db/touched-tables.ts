import { tableNamed } from './schema.ts';
import { syncState } from './tables/sync-state.ts';

// Which tables a statement reads or writes, found by their names in its text. Naming one too many costs a query that
// need not have run; none is ever missed, since a statement cannot use a table without naming it.

export function tablesRead(statement: string): string[] {
  const tables = [...new Set(statement.match(/\b[a-z_]+\b/g))].filter((word) => tableNamed(word));
  // The sync writes there with every pass. What reads other tables too leaves the sample out, whose ids come and go with
  // its rows.
  return tables.length > 1 ? tables.filter((table) => table !== syncState.name) : tables;
}

const target =
  /^\s*(?:INSERT(?:\s+OR\s+\w+)?\s+INTO|REPLACE\s+INTO|UPDATE(?:\s+OR\s+\w+)?|DELETE\s+FROM)\s+"?(\w+)/i;

export function tableWritten(statement: string): string | undefined {
  return target.exec(statement)?.[1];
}
