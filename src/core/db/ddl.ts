/*
 * Writes CREATE statements as text and runs none of them. Tables and columns carry the version
 * that brought them, and those newer than the version asked for are left out, so one declaration
 * serves old and new schemas alike.
 */
import { type Column, sqlTypes } from './column.ts';
import { tables } from './schema.ts';
import { type Index, sqlName, type Table } from './table.ts';

// The SQL that creates the schema of any version, derived from the table declarations.

export function tablesAt(version: number): Table[] {
  return tables.filter((table) => table.since <= version);
}

/**
 * Another `name` creates the same columns and key under that name.
 */
export function createTable(table: Table, version: number, name = table.name): string {
  const columns = Object.entries(table.columns).filter(([, column]) => existsAt(column, version));
  const parts = columns.map(([field, column]) => columnSql(field, column, version));
  // Such a column already declares the key in its own definition, and SQLite accepts only one
  // primary key per table.
  if (!columns.some(([, { constraint }]) => constraint === 'PRIMARY KEY AUTOINCREMENT')) {
    parts.push(`PRIMARY KEY (${table.key.map((field) => `"${sqlName(field)}"`).join(', ')})`);
  }
  return `CREATE TABLE IF NOT EXISTS "${name}" (${parts.join(', ')});`;
}

/** `"is_active" INTEGER NOT NULL DEFAULT 1 CHECK ("is_active" IN (0, 1))` */
export function columnSql(field: string, column: Column, version: number): string {
  const name = `"${sqlName(field, column)}"`;
  // A column with `nullableSince` 5 is still NOT NULL at version 4. Without it, a nullable column
  // is so at every version.
  const nullable = column.nullable && version >= (column.nullableSince ?? 0);
  return [
    name,
    sqlTypes[column.kind],
    nullable ? 'NULL' : 'NOT NULL',
    column.default !== undefined && `DEFAULT ${literal(column.default)}`,
    column.kind === 'boolean' && `CHECK (${name} IN (0, 1))`,
    column.constraint,
  ]
    .filter(Boolean)
    .join(' ');
}

export function existsAt(column: Column, version: number): boolean {
  return (column.since ?? 0) <= version;
}

/**
 * Takes no version, so the caller must pass only indexes whose columns exist in the table by then.
 */
export function createIndex(table: Table, index: Index): string {
  const columns = index.columns.map((field) => sqlName(field));
  return `CREATE INDEX ${index.name ?? `${table.name}_${columns.join('_')}_idx`} ON ${table.name} (${columns.join(', ')})${index.where ? ` WHERE ${index.where}` : ''}`;
}

function literal(value: string | number | boolean): string {
  // Quotes inside a text are doubled, and a boolean becomes 1 or 0, as its column's CHECK demands.
  return typeof value === 'string' ? `'${value.replaceAll("'", "''")}'` : String(Number(value));
}
