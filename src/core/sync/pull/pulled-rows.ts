import { Sql, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { decodeValue, sharedColumns, WireFormatError, type WireRow } from '../wire.ts';

type StoredValues = ReadonlyMap<string, SqlValue>;

/** A row of the server in its stored form, by column name. What the table does not know is left out. */
export function decodeRow(table: SyncedTable, row: WireRow): StoredValues {
  const values = new Map<string, SqlValue>();
  for (const [name, column] of sharedColumns(table)) {
    const value = row[name];
    if (value !== undefined) values.set(name, decodeValue(name, column, value));
  }
  return values;
}

/** Inserts the server's row or takes over its values. Columns it does not carry, and the local marks, stay. */
export function storeRow(table: SyncedTable, row: WireRow): Sql {
  const values = decodeRow(table, row);
  if (!values.has('id')) throw new WireFormatError(`${table.name}: row without id`);
  const names = [...values.keys()];
  const assignments = names.filter((name) => name !== 'id').map((name) => `"${name}" = excluded."${name}"`);
  return new Sql(
    `INSERT INTO "${table.name}" (${names.map((name) => `"${name}"`).join(', ')}) VALUES (${names.map(() => '?').join(', ')})
     ON CONFLICT ("id") DO ${assignments.length > 0 ? `UPDATE SET ${assignments.join(', ')}` : 'NOTHING'}`,
    [...values.values()],
  );
}

/** Takes over some values of the server's, if there are any to take over. */
export function storeColumns(table: SyncedTable, id: string, row: WireRow): Sql | undefined {
  const values = new Map(decodeRow(table, row));
  values.delete('id');
  if (values.size === 0) return undefined;
  const assignments = Array.from(values.keys(), (name) => `"${name}" = ?`).join(', ');
  return new Sql(`UPDATE "${table.name}" SET ${assignments} WHERE id = ?`, [...values.values(), id]);
}

export function storeTombstone(table: SyncedTable, tombstone: WireRow): Sql {
  const values = decodeRow(table, tombstone);
  const [id, version] = [values.get('id'), values.get('sync_version')];
  if (id === undefined || version === undefined)
    throw new WireFormatError(`${table.name}: tombstone without id or version`);
  return sql`UPDATE ${table} SET deleted_at = ${values.get('deleted_at') ?? null}, sync_version = ${version} WHERE id = ${id}`;
}
