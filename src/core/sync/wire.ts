import type { Column } from '#core/db/column.ts';
import { type Columns, type SyncedTable, sqlName } from '#core/db/table.ts';
import type { SqlValue } from '#platform/sql-engine.ts';

// Rows travel as JSON objects by column name: times as ISO-8601 texts, booleans as such, JSON columns as their values.

export type Json = null | boolean | number | string | readonly Json[] | { readonly [key: string]: Json };
/** A row, or some of its values, as the server sends and takes them: `{ customer_id: '…', is_vip: true }`. */
export type WireRow = Readonly<Record<string, Json>>;

/** The columns that the server's table has too, by name. */
export function sharedColumns(table: SyncedTable): Map<string, Column> {
  const names = Object.entries(table.columns).map(
    ([field, column]) => [sqlName(field, column), column] as const,
  );
  return new Map(
    names.filter(([name]) => !name.startsWith('_') && !(table.sync.branchless && name === 'branch_id')),
  );
}

/** The values that the server is told: not what it works out itself, nor what it has not told this device. */
export function changesForServer(table: SyncedTable, values: object): Record<string, Json> {
  const given = values as Record<string, SqlValue | undefined>;
  const changes: Record<string, Json> = {};
  for (const [field, column] of Object.entries(table.columns as Columns)) {
    const value = given[field];
    if (value === undefined || isUntold(column, value)) continue;
    if ((column.policy ?? table.sync.policy) === 'serverComputed') continue;
    changes[sqlName(field, column)] = encodeValue(column, value);
  }
  return changes;
}

/** Whether the value is one that this device does not know. The server knows it, so it must never replace that. */
export function isUntold({ isNullIfHidden }: Column, value: unknown): boolean {
  return value === null && isNullIfHidden === true;
}

/** Some values of a row in the form in which they travel, including those that the server works out. */
export function wireValues(table: SyncedTable, values: object): WireRow {
  const columns = Object.entries(table.columns as Columns);
  const given = values as Record<string, SqlValue | undefined>;
  return Object.fromEntries(
    columns.flatMap(([field, column]) =>
      given[field] === undefined ? [] : [[sqlName(field, column), encodeValue(column, given[field])]],
    ),
  );
}

export function encodeValue({ kind }: Column, value: SqlValue): Json {
  if (value === null) return null;
  if (kind === 'timestamp') return new Date(Number(value)).toISOString();
  if (kind === 'json' && typeof value === 'string') return JSON.parse(value) as Json;
  return kind === 'boolean' ? Boolean(value) : value;
}

/** The server sent a value that does not fit its column. */
export class WireFormatError extends Error {
  override name = 'WireFormatError';
}

/** The stored form of a value from the server. Whole shops pass through here, so it creates no temporary objects. */
export function decodeValue(name: string, { kind, nullable }: Column, value: Json): SqlValue {
  if (value === null) return nullable ? null : refuse(name, ' is not nullable');
  switch (kind) {
    case 'money':
    case 'integer': {
      const whole = typeof value === 'string' && /^-?\d+$/.test(value) ? Number(value) : value;
      return Number.isSafeInteger(whole) ? (whole as number) : refuse(name, ': expected an integer');
    }
    case 'real': {
      const number = typeof value === 'string' && value.trim() ? Number(value) : value;
      return typeof number === 'number' && !Number.isNaN(number)
        ? number
        : refuse(name, ': expected a number');
    }
    case 'boolean':
      if (value === true || value === 1) return true;
      return value === false || value === 0 ? false : refuse(name, ': expected a boolean');
    case 'json':
      return JSON.stringify(value);
  }
  if (typeof value !== 'string') return refuse(name, ': expected a string');
  if (kind === 'timestamp') return instant(value) ?? refuse(name, ': expected ISO-8601 UTC');
  if (kind !== 'date' || /^\d{4}-\d{2}-\d{2}$/.test(value)) return value;
  return new Date(instant(value) ?? refuse(name, ': expected ISO-8601 UTC')).toISOString().slice(0, 10);
}

function refuse(name: string, what: string): never {
  throw new WireFormatError(name + what);
}

/** The fields of a row that changes tell of, with their values as they are stored. */
export function storedFields(table: SyncedTable, changes: WireRow): Record<string, SqlValue> {
  const fields: Record<string, SqlValue> = {};
  for (const [field, column] of Object.entries(table.columns)) {
    const name = sqlName(field, column);
    const value = changes[name];
    if (value === undefined || isUntold(column, value)) continue;
    fields[field] = decodeValue(name, column, value);
  }
  return fields;
}

/** The milliseconds of an ISO-8601 time. A time without a zone is refused, as it could mean any hour of the day. */
export function instant(text: string): number | undefined {
  if (!/^\d{4}-\d{2}-\d{2}T\d{2}:\d{2}.*(Z|[+-]\d{2}:?\d{2})$/i.test(text)) return undefined;
  const time = Date.parse(text);
  return Number.isNaN(time) ? undefined : time;
}

/** The rows that these changes point to, or only those that every row of the table `needs`. */
export function referencesIn(
  table: SyncedTable,
  changes: WireRow,
  { needs = false }: { readonly needs?: boolean } = {},
): string[] {
  const references = Object.entries(table.columns).map(([field, column]) =>
    column.kind === 'uuid' && !(needs && column.nullable) ? changes[sqlName(field, column)] : undefined,
  );
  return references.filter((value): value is string => typeof value === 'string');
}

/**
 * The rows without which a change would mean nothing. Cash was taken whatever becomes of the opening of the cash register: the
 * server finds its session.
 */
export function foundationsIn(table: SyncedTable, changes: WireRow): string[] {
  return referencesIn(table, { ...changes, cash_session_id: null });
}
