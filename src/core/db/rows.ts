import { LockSecretValue } from '#core/data/lock-secret-value.ts';
import type { SqlResult, SqlValue } from '#platform/sql-engine.ts';
import { type Column, type ColumnKind, sqlTypes } from './column.ts';
import { type Columns, type Row, type SyncedTable, sqlName, type Table } from './table.ts';

/** A joined table that may have no matching row. The field is null then. */
export interface Outer<T extends Table> {
  readonly outer: T;
}

export function outer<T extends Table>(table: T): Outer<T> {
  return { outer: table };
}

/**
 * What the rows of a query look like: a table, or fields of one's own. A field can hold a whole joined table, whose columns
 * are then selected with `columnsOf(table, field)`.
 *
 *     { customer: outer(customers), photoCount: integer() }   // reads "customer.id", …, photo_count
 */
export type Shape = Table | Readonly<Record<string, Column | Table | Outer<Table>>>;

export type Shaped<S extends Shape> = S extends Table
  ? Row<S>
  : {
      [Field in keyof S]: S[Field] extends Column<infer V>
        ? V
        : S[Field] extends Table
          ? Row<S[Field]>
          : S[Field] extends Outer<infer T>
            ? Row<T> | null
            : never;
    };

/**
 * The table with its codes read in their stored form, including those that this version does not know. For code that passes
 * rows on instead of showing them.
 */
export function asStored(table: SyncedTable): SyncedTable {
  const known = storedTables.get(table);
  if (known) return known;
  const columns = Object.entries(table.columns).map(([field, { readCode: _, ...column }]) => [field, column]);
  const stored = { ...table, columns: Object.fromEntries(columns) };
  storedTables.set(table, stored);
  return stored;
}

const storedTables = new WeakMap<SyncedTable, SyncedTable>();

type Read = (row: readonly SqlValue[]) => unknown;

/** Turns the engine's answer into plain objects. Columns that the shape does not name are left out. */
export function shapeRows<S extends Shape>(shape: S, { columns, rows }: SqlResult): Shaped<S>[] {
  if (rows.length === 0) return [];
  const positions = new Map(columns.map((name, index) => [name, index]));
  const read = isTable(shape) ? tableReader(shape.columns, positions, '') : fieldsReader(shape, positions);
  return rows.map((row) => read(row) as Shaped<S>);
}

function isTable(shape: object): shape is Table {
  return 'columns' in shape && 'indexes' in shape;
}

function fieldsReader(shape: Exclude<Shape, Table>, positions: ReadonlyMap<string, number>): Read {
  const readers = Object.entries(shape).map(([field, part]): [string, Read] => {
    if (isTable(part)) return [field, tableReader(part.columns, positions, `${field}.`)];
    if ('outer' in part) return [field, outerReader(part.outer, positions, `${field}.`)];
    return [field, columnReader(sqlName(field, part), part, positions)];
  });
  return objectReader(readers);
}

function tableReader(columns: Columns, positions: ReadonlyMap<string, number>, prefix: string): Read {
  return objectReader(
    Object.entries(columns).map(([field, column]) => [
      field,
      columnReader(prefix + sqlName(field, column), column, positions),
    ]),
  );
}

function outerReader(table: Table, positions: ReadonlyMap<string, number>, prefix: string): Read {
  const own = [...positions].filter(([name]) => name.startsWith(prefix)).map(([, index]) => index);
  const read = tableReader(table.columns, positions, prefix);
  return (row) => (own.every((index) => row[index] === null) ? null : read(row));
}

function objectReader(readers: readonly (readonly [string, Read])[]): Read {
  return (row) => {
    const values: Record<string, unknown> = {};
    for (const [field, read] of readers) values[field] = read(row);
    return values;
  };
}

function columnReader(name: string, column: Column, positions: ReadonlyMap<string, number>): Read {
  const position = positions.get(name);
  const { readCode } = column;
  const convert = readCode ? (value: SqlValue) => readCode(String(value)) ?? null : converterOf(column.kind);
  return (row) => {
    const value = position === undefined ? null : (row[position] ?? null);
    if (value !== null) return convert(value, name);
    if (column.nullable) return null;
    throw new TypeError(`${name} is NULL or missing in a row`);
  };
}

function converterOf(kind: ColumnKind): (value: SqlValue, name: string) => unknown {
  if (kind === 'boolean') return (value) => value !== 0 && value !== false;
  if (kind === 'secret') return (value) => new LockSecretValue(String(value));
  if (sqlTypes[kind] === 'TEXT') return (value) => (typeof value === 'string' ? value : String(value));
  if (kind === 'real') return Number;
  return (value, name) => {
    const whole = Math.trunc(typeof value === 'string' && value.trim() === '' ? Number.NaN : Number(value));
    if (Number.isNaN(whole)) throw new TypeError(`${name} holds a text where a number belongs`);
    return whole;
  };
}
