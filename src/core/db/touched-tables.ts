import { tableNamed } from './schema.ts';

// Which tables a statement reads or writes, found by their names in its text. Naming one too many costs a query that
// need not have run; none is ever missed, since a statement cannot use a table without naming it.

export function tablesRead(statement: string): string[] {
  return [...new Set(statement.match(/\b[a-z_]+\b/g))].filter((word) => tableNamed(word));
}

const target =
  /^\s*(?:INSERT(?:\s+OR\s+\w+)?\s+INTO|REPLACE\s+INTO|UPDATE(?:\s+OR\s+\w+)?|DELETE\s+FROM)\s+"?(\w+)/i;

export function tableWritten(statement: string): string | undefined {
  return target.exec(statement)?.[1];
}
