import { integer, nullable, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';

/**
 * Where a row stands, as the server is told with each change: the version that the change builds on, and the status before it.
 */
export function readStanding(read: Reader, table: SyncedTable, where: Sql) {
  const status = 'status' in table.columns ? sql`status` : sql`NULL`;
  return read.first(sql`SELECT sync_version, ${status} AS status FROM ${table} WHERE ${where}`, {
    syncVersion: integer(),
    status: nullable(string()),
  });
}
