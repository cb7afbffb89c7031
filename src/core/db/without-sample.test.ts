/*
 * Runs the same queries with and without the sample filter, on data with one sample customer and
 * one real one, each with a repair and a payment. The plain count of 2 proves that the sample rows
 * are there, so the 1 can only come from the filter.
 */
import { expect, it } from 'vitest';
import { integer } from './column.ts';
import { sql } from './sql.ts';
import { cases } from './tables/cases.ts';
import { customers } from './tables/customers.ts';
import { payments } from './tables/payments.ts';
import { syncState } from './tables/sync-state.ts';
import { someRow, testDatabase } from './test-database.ts';
import { withoutSample } from './without-sample.ts';
import { insert } from './write.ts';

// The last two bring their own WITH, which has to be merged with the one that the filter puts in
// front. In the recursive one, UNION discards ids already found, so it ends.
it.each([
  ['a table', sql`SELECT count(*) AS n FROM ${customers}`],
  ['what belongs to a sample customer', sql`SELECT count(*) AS n FROM ${payments}`],
  [
    'a join',
    sql`SELECT count(*) AS n FROM ${payments} p LEFT JOIN ${cases} c ON c.id = p.case_id WHERE c.id IS NOT NULL`,
  ],
  [
    'a query that names a part of itself',
    sql`WITH paid AS (SELECT * FROM ${payments}) SELECT count(*) AS n FROM paid`,
  ],
  [
    'one that follows itself',
    sql`WITH RECURSIVE own(id) AS (SELECT id FROM ${cases} UNION SELECT c.id FROM ${cases} c JOIN own ON own.id = c.id)
        SELECT count(*) AS n FROM own`,
  ],
])('counts only what is no sample in %s', async (_, query) => {
  const db = testDatabase();
  for (const id of ['tried', 'amel']) {
    await db.run(someRow(customers, { id }));
    await db.run(someRow(cases, { id: `c-${id}`, customerId: id, isDemo: id === 'tried' }));
    await db.run(
      someRow(payments, { id: `p-${id}`, customerId: id, caseId: `c-${id}`, amount: 1, type: 'final' }),
    );
  }
  // Customers have no flag in their row as repairs do with `isDemo`; this entry lists the sample
  // ones.
  await db.run(insert(syncState, { key: 'onboarding.sample_ids', value: '{"customers":["tried"]}' }));
  expect(await db.first(query, { n: integer() })).toEqual({ n: 2 });
  expect(await withoutSample(db).first(query, { n: integer() })).toEqual({ n: 1 });
});
