import { string } from '#core/db/column.ts';
import { type Database, openDatabase } from '#core/db/database.ts';
import { columnSql, createTable } from '#core/db/ddl.ts';
import { schemaVersion, syncedTables } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { sqlName, type Table } from '#core/db/table.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { serverTables } from './server-tables.ts';

/**
 * Opens the server's database file, or one in memory. It contains the same synchronised tables as the devices, from the
 * same declarations.
 */
export async function openStore(file = ':memory:'): Promise<Database> {
  const database = openDatabase(openSqlCipher({ file, memorySecurity: false }));
  const added = await Promise.all(serverTables.map((table) => missingColumns(database, table)));
  await database.batch([
    ...added.flat(),
    ...serverTables.map((table) => new Sql(createTable(table, schemaVersion))),
    // These indexes must not begin with the shop: SQLite would also use them to find, say, a customer's repairs, and go
    // through the whole shop.
    ...syncedTables.flatMap(({ name }) => [
      new Sql(`DROP INDEX IF EXISTS server_${name}_version_idx`),
      new Sql(`CREATE INDEX IF NOT EXISTS server_${name}_news_idx ON ${name} (sync_version)`),
    ]),
    // The totals of a cash session are calculated after every payment.
    sql`CREATE INDEX IF NOT EXISTS server_payments_session_idx ON payments (cash_session_id)`,
    // The declaration of the payments has such an index by now.
    sql`DROP INDEX IF EXISTS server_payments_received_idx`,
    sql`DROP INDEX IF EXISTS server_payments_time_idx`,
    // Each new payment is compared with those that have a number already.
    sql`CREATE INDEX IF NOT EXISTS server_payments_number_idx ON payments (number)`,
    // The history of a repair is found among everything that devices ever changed or printed.
    sql`CREATE INDEX IF NOT EXISTS server_operations_entity_idx ON server_operations (operation ->> 'entity_id')`,
    sql`CREATE INDEX IF NOT EXISTS server_prints_case_idx ON server_prints (case_id)`,
    ...keepFormerPrices,
    // Each change from a device is compared with undone imports.
    sql`CREATE INDEX IF NOT EXISTS server_import_changes_undone_idx ON server_import_changes (row_id) WHERE is_undone`,
  ]);
  return database;
}

/** Prices change in many ways: by hand, by imports, and with each delivery. */
const keepFormerPrices = [
  new Sql(`CREATE TRIGGER IF NOT EXISTS server_part_price AFTER UPDATE ON parts
    WHEN (old.price_mode, old.sell_price, old.sell_price_semi_wholesale, old.sell_price_wholesale)
      IS NOT (new.price_mode, new.sell_price, new.sell_price_semi_wholesale, new.sell_price_wholesale)
    BEGIN
      INSERT OR REPLACE INTO server_former_prices (row_id, sell_price, sell_price_semi_wholesale, sell_price_wholesale, until)
      VALUES (old.id, iif(old.price_mode = 'open', 0, old.sell_price), old.sell_price_semi_wholesale,
        old.sell_price_wholesale, new.updated_at);
    END`),
  new Sql(`CREATE TRIGGER IF NOT EXISTS server_used_device_price AFTER UPDATE ON used_devices
    WHEN old.asking_price IS NOT new.asking_price
    BEGIN
      INSERT OR REPLACE INTO server_former_prices (row_id, sell_price, until)
      VALUES (old.id, coalesce(old.asking_price, 0), new.updated_at);
    END`),
];

/** Adds columns that were declared after the file was created. */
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
