import { expect, it } from 'vitest';
import { integer } from './column.ts';
import { contains } from './search.ts';
import { sql } from './sql.ts';
import { testDatabase } from './test-database.ts';

it.each([
  ['écran', 'Écran iPhone 13', true],
  ['ECRAN', 'Écran iPhone 13', true],
  [' iphone ', 'Écran iPhone 13', true],
  ['شاشه ايفون', 'شاشة آيفون', true],
  ['٤٢', 'MNT-000042', true],
  ['50%_a', 'Remise 50%_A', true],
  ['50%_a', 'Remise 50xya', false],
  ['a*b', 'axxb', false],
  ['[x]?', 'case [X]? 2', true],
  ['[x]?', 'case x 2', false],
])('looking for %s in %s: %s', async (search, text, found) => {
  const row = await testDatabase().first(sql`SELECT ${contains(sql`${text}`, search)} AS found`, {
    found: integer(),
  });
  expect(row?.found).toBe(Number(found));
});
