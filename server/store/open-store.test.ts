/*
 * Checks that opening a store adds missing columns to an existing file without losing its rows.
 */
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { testFolder } from '../../host/test-host.ts';
import { openStore } from './open-store.ts';
import { shops } from './server-tables.ts';

it('opens the file of an older server, which lacks some columns', async () => {
  const file = join(await testFolder(), 'server.db');
  const older = await openStore(file);
  await older.run(sql`INSERT INTO ${shops} (id, name, slug) VALUES ('1', 'Atelier', 'atelier')`);
  // Makes the file look older; the next `openStore` must add `legal` again, with '[]' for the row
  // already there.
  await older.run(sql`ALTER TABLE ${shops} DROP COLUMN legal`);
  await older.close();
  const store = await openStore(file);
  expect(await store.all(sql`SELECT * FROM ${shops}`, shops)).toMatchObject([
    { name: 'Atelier', legal: '[]' },
  ]);
  await store.close();
});
