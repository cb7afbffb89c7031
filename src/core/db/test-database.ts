import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { type Database, openDatabase } from './database.ts';

/** An empty database in memory, for tests. A call inside a transaction that is not made on `tx` fails within 200 ms. */
export function testDatabase(): Database {
  return openDatabase(openSqlCipher({ file: ':memory:', memorySecurity: false }), { idleLimit: 200 });
}
