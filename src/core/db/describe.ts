import type { Table } from './table.ts';

/** Values to write as text, told apart where one is absent: `PartsCompanion(id: Value(…), sku: Value.absent(), …)`. */
export function describeValues(table: Table, row: object): string {
  const name = table.name === 'sync_state' ? 'SyncStateEntries' : pascalCase(table.name);
  const given = row as Record<string, unknown>;
  const fields = Object.keys(table.columns).map((field) => {
    const value = given[field] === undefined ? 'Value.absent()' : `Value(${given[field]})`;
    return `${field}: ${value}`;
  });
  if (table.name !== 'outbox_ops') fields.push('rowid: Value.absent()');
  return `${name}Companion(${fields.join(', ')})`;
}

function pascalCase(name: string): string {
  return name.replace(/(^|_)(\w)/g, (_match, _start, letter: string) => letter.toUpperCase());
}
