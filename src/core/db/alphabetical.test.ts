/*
 * Sorts names in a test database with the SQL that `alphabetical` builds, and compares the result
 * with the expected order.
 */
import { expect, it } from 'vitest';
import { alphabetical } from './alphabetical.ts';
import { string } from './column.ts';
import { sql } from './sql.ts';
import { testDatabase } from './test-database.ts';

it('orders names as a dictionary does, whatever their accents and case', async () => {
  const ordered = [
    'Câble',
    'carte',
    'CLÉ',
    'clef',
    'Écran',
    'Écran 2',
    'ecran 3',
    'Étui',
    'Vis',
    'آيفون 1',
    'ايفون 2',
  ];
  // Reversed, so that rows left in the order of their input fail the test.
  const names = JSON.stringify(ordered.toReversed());
  const rows = await testDatabase().all(
    sql`SELECT value AS name FROM json_each(${names}) ORDER BY ${alphabetical(sql`value`)}`,
    { name: string() },
  );
  expect(rows.map(({ name }) => name)).toEqual(ordered);
});
