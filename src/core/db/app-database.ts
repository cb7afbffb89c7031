import { sqlEngineProvider } from '#core/device/capabilities.ts';
import { type Stream, service } from '#core/providers/index.ts';
import { integer } from './column.ts';
import { type Database, openDatabase } from './database.ts';
import { tableNamed } from './schema.ts';
import { sql } from './sql.ts';

/** The one database of the app. Asking for it opens nothing: its first statement does. */
export const appDatabaseProvider = service('appDatabase', (ref): Database => {
  const database = openDatabase(ref.watch(sqlEngineProvider));
  ref.onDispose(() => database.close());
  return database;
});

/** How many rows a table holds, live. */
export function countRows(database: Database, tableName: string): Stream<number> {
  const table = tableNamed(tableName);
  if (!table) throw new RangeError(`No table is named ${tableName}`);
  return database.watch(async (read) => {
    const row = await read.first(sql`SELECT count(*) AS rows FROM ${table}`, { rows: integer() });
    return row?.rows ?? 0;
  });
}
