import type { Text } from '#core/l10n/text.ts';
import { integer } from './column.ts';
import { liveRowsOf } from './conditions.ts';
import type { Reader } from './database.ts';
import { RowMissing } from './row-missing.ts';
import { type Sql, sql } from './sql.ts';
import type { Row, SyncedTable } from './table.ts';

/** A row of a shop, unless it is deleted: `await readRow(tx, customers, tenantId, id)`. The id can be a query that finds it. */
export async function readRow<T extends SyncedTable>(
  read: Reader,
  table: T,
  tenantId: string,
  id: string | Sql,
): Promise<Row<T> | undefined> {
  return read.first(sql`SELECT * FROM ${table} WHERE id = ${id} AND ${liveRowsOf(tenantId)}`, table);
}

/** Like `readRow`, but throws a `RowMissing` if the row is gone, which tells the user. */
export async function requireRow<T extends SyncedTable>(
  read: Reader,
  table: T,
  tenantId: string,
  id: string,
  words?: Text,
): Promise<Row<T>> {
  const row = await readRow(read, table, tenantId, id);
  if (!row) throw new RowMissing(table, id, words);
  return row;
}

/** How many rows there are: ``await countRows(read, sql`${cases} c WHERE ${where}`)``. */
export async function countRows(read: Reader, rows: Sql): Promise<number> {
  return (await read.first(sql`SELECT count(*) AS n FROM ${rows}`, { n: integer() }))?.n ?? 0;
}
