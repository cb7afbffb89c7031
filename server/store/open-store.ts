import { string } from '#core/db/column.ts';
import { type Database, openDatabase } from '#core/db/database.ts';
import { columnSql, createTable } from '#core/db/ddl.ts';
import { schemaVersion, syncedTables } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { sqlName, type Table } from '#core/db/table.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { serverTables } from './server-tables.ts';

/** Opens the server's file, or a store in memory. The shops' tables are the devices' own, declared once for both. */
export async function openStore(file = ':memory:'): Promise<Database> {
  const database = openDatabase(openSqlCipher({ file, memorySecurity: false }));
  const added = await Promise.all(serverTables.map((table) => missingColumns(database, table)));
  await database.batch([
    ...added.flat(),
    ...serverTables.map((table) => new Sql(createTable(table, schemaVersion))),
    // With the shop in front, they would be taken to find a customer's repairs as well, among all of the shop.
    ...syncedTables.flatMap(({ name }) => [
      new Sql(`DROP INDEX IF EXISTS server_${name}_version_idx`),
      new Sql(`CREATE INDEX IF NOT EXISTS server_${name}_news_idx ON ${name} (sync_version)`),
    ]),
    // The totals of cash sessions follow every payment.
    sql`CREATE INDEX IF NOT EXISTS server_payments_session_idx ON payments (cash_session_id)`,
    sql`DROP INDEX IF EXISTS server_payments_received_idx`,
    sql`CREATE INDEX IF NOT EXISTS server_payments_time_idx ON payments (received_at)`,
    // The history of a repair is looked for among all that devices ever changed and printed.
    sql`CREATE INDEX IF NOT EXISTS server_operations_entity_idx ON server_operations (operation ->> 'entity_id')`,
    sql`CREATE INDEX IF NOT EXISTS server_prints_case_idx ON server_prints (case_id)`,
    // Each change that comes from a device is held against them.
    sql`CREATE INDEX IF NOT EXISTS server_import_changes_undone_idx ON server_import_changes (row_id) WHERE is_undone`,
  ]);
  return database;
}

/** What was declared since the file was made. */
async function missingColumns(database: Database, table: Table): Promise<Sql[]> {
  const present = await database.all(sql`SELECT name FROM pragma_table_info(${table.name})`, {
    name: string(),
  });
  if (present.length === 0) return [];
  return Object.entries(table.columns)
    .filter(([field, column]) => !present.some(({ name }) => name === sqlName(field, column)))
    .map(
      ([field, column]) =>
        new Sql(`ALTER TABLE ${table.name} ADD COLUMN ${columnSql(field, column, schemaVersion)}`),
    );
}
