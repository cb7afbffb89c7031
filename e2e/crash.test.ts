/*
 * Sends batches of 50 rows to a host process, kills it once 5,000 are acknowledged, and opens the
 * same folder with a new host to compare what is there.
 */
import { expect, it } from 'vitest';
import { openPage, testFolder } from '../host/test-host.ts';
import { runApp, stop } from './run-app.ts';

it('keeps every committed row when the host is killed while it writes', async () => {
  const folder = await testFolder();
  const first = await runApp(folder);
  const { sql } = await openPage(first);
  await sql.execute([{ sql: 'CREATE TABLE t (a INTEGER PRIMARY KEY, b TEXT)' }]);
  let committed = 0;
  const writing = (async () => {
    for (;;) {
      const runs = Array.from({ length: 50 }, (_, index) => [committed + index, 'x'.repeat(500)]);
      // A batch is stored whole or not at all, so the count can only be off by 50.
      await sql.execute([{ sql: 'INSERT INTO t VALUES (?, ?)', runs }], { atomic: true });
      committed += runs.length;
      // Not awaited, so that the next batch is under way when the process dies. Its rejection is
      // what ends the endless loop.
      if (committed === 5000) void stop(first.process, 'SIGKILL');
    }
  })();
  await expect(writing).rejects.toMatchObject({ reason: 'gone' });

  const restarted = await openPage(await runApp(folder));
  const [check, count] = await restarted.sql.execute([
    { sql: 'PRAGMA integrity_check' },
    { sql: 'SELECT count(*) FROM t' },
  ]);
  expect(check?.rows).toEqual([['ok']]);
  // The last batch may have been committed without the page hearing of it.
  expect([committed, committed + 50]).toContain(count?.rows[0]?.[0]);
});
