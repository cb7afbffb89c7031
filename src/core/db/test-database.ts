import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { type Database, openDatabase } from './database.ts';
import type { Sql } from './sql.ts';
import type { NewRow, PartialRow, SyncedTable } from './table.ts';
import { insert } from './write.ts';

/** An empty database in memory, for tests. A call inside a transaction that is not made on `tx` fails within 200 ms. */
export function testDatabase(): Database {
  return openDatabase(openSqlCipher({ file: ':memory:', memorySecurity: false }), { idleLimit: 200 });
}

/**
 * A row of the test shop. Required values that the test does not give are made up:
 *
 *     await db.batch([someRow(customers, { id: 'amel' }), someRow(cases, { id: 'c', customerId: 'amel' })]);
 */
export function someRow<T extends SyncedTable>(table: T, row: PartialRow<T> & { readonly id: string }): Sql {
  const usual = {
    uuid: row.id,
    string: row.id,
    currency: 'DZD',
    timestamp: 1,
    date: '2026-03-31',
    json: '{}',
  };
  const needed = Object.entries(table.columns).filter(
    ([, { kind, nullable, default: usually }]) => kind in usual && !nullable && usually === undefined,
  );
  const madeUp = Object.fromEntries(
    needed.map(([field, { kind }]) => [field, usual[kind as keyof typeof usual]]),
  );
  return insert(table, { ...madeUp, tenantId: 'shop', ...row } as unknown as NewRow<T>);
}
