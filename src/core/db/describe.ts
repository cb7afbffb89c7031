import type { Table } from './table.ts';

/** Row names that do not follow from the table's name. */
const rowNames: Record<string, string> = {
  branches: 'BranchRow',
  labor_price_list: 'LaborPriceRow',
  upload_queue: 'UploadJobRow',
  download_cache: 'CachedFileRow',
};

/** A row as text for developers: `BranchRow(id: …, tenantId: …)`. Secrets stay hidden. */
export function describeRow(table: Table, row: object): string {
  const singular = pascalCase(table.name).replace(/ies$/, 'y').replace(/s$/, '');
  return `${rowNames[table.name] ?? `${singular}Row`}(${fieldsOf(table, row, String).join(', ')})`;
}

/** Values to write, as text for developers: `PartsCompanion(id: Value(…), sku: Value.absent(), …)`. */
export function describeValues(table: Table, row: object): string {
  const name = table.name === 'sync_state' ? 'SyncStateEntries' : pascalCase(table.name);
  const fields = fieldsOf(table, row, (value) =>
    value === undefined ? 'Value.absent()' : `Value(${value})`,
  );
  if (table.name !== 'outbox_ops') fields.push('rowid: Value.absent()');
  return `${name}Companion(${fields.join(', ')})`;
}

function fieldsOf(table: Table, row: object, print: (value: unknown) => string): string[] {
  const given = row as Record<string, unknown>;
  return Object.keys(table.columns).map((field) => `${field}: ${print(given[field])}`);
}

function pascalCase(name: string): string {
  return name.replace(/(^|_)(\w)/g, (_match, _start, letter: string) => letter.toUpperCase());
}
