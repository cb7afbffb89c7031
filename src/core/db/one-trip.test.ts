/*
 * Puts a counter between the writer and a real engine, to show that calls made together share a
 * trip and still get separate answers.
 */
import { expect, it } from 'vitest';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { inOneTrip } from './one-trip.ts';
import { sql } from './sql.ts';
import { writerOver } from './writer.ts';

it('gives everybody their own answer, and undoes all when one statement fails', async () => {
  const engine = openSqlCipher({ file: ':memory:', memorySecurity: false });
  let trips = 0;
  const db = writerOver(
    inOneTrip((calls, atomic = false) => {
      trips++;
      return engine.execute(calls, { atomic });
    }),
  );
  await db.run(sql`CREATE TABLE t (id UNIQUE)`);
  const add = (id: number) => db.run(sql`INSERT INTO t VALUES (${id})`);
  const count = () => db.all(sql`SELECT id FROM t`, {}).then((rows) => rows.length);

  expect(await Promise.all([add(1), count(), add(2), count()])).toEqual([1, 1, 1, 2]);
  // The repeated 1 breaks UNIQUE, so the 3 sent along with it is undone and rejected too.
  const failed = await Promise.allSettled([add(3), add(1)]);
  expect(failed.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  // The count comes first, so `trips` includes it: the table, the four calls, the failed pair and
  // this one.
  expect([await count(), trips]).toEqual([2, 4]);
  await engine.close();
});
