import { type Database, openDatabase } from '#core/db/database.ts';
import { createTable } from '#core/db/ddl.ts';
import { schemaVersion, syncedTables } from '#core/db/schema.ts';
import { Sql } from '#core/db/sql.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { serverTables } from './server-tables.ts';

/** Opens the server's file, or a store in memory. The shops' tables are the devices' own, declared once for both. */
export async function openStore(file = ':memory:'): Promise<Database> {
  const database = openDatabase(openSqlCipher({ file, memorySecurity: false }));
  await database.batch([
    ...serverTables.map((table) => new Sql(createTable(table, schemaVersion))),
    ...syncedTables.map(
      ({ name }) =>
        new Sql(`CREATE INDEX IF NOT EXISTS server_${name}_version_idx ON ${name} (tenant_id, sync_version)`),
    ),
  ]);
  return database;
}
