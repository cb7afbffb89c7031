/*
 * Runs the engine against real SQLite databases and checks what comes back through `execute` and
 * `openSnapshot`. Each test opens its own engine, so no rows pass between them. Two use a database
 * in memory; the snapshot test needs a file.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { openSqlCipher } from './sqlcipher-engine.ts';

it('keeps whole numbers whole, and booleans as 0 and 1', async () => {
  const engine = openSqlCipher({ file: ':memory:', memorySecurity: false });
  // The 5 is bound as an integer, so the TEXT column stores '5'; bound as a real, it would become
  // '5.0'.
  const [, , result] = await engine.execute([
    { sql: 'CREATE TABLE t (a TEXT, b INTEGER, c REAL, d INTEGER)' },
    { sql: 'INSERT INTO t VALUES (?, ?, ?, ?)', values: [5, 9_007_199_254_740_991, 12.5, true] },
    { sql: 'SELECT *, typeof(b) AS kind FROM t' },
  ]);
  expect(result).toEqual({
    columns: ['a', 'b', 'c', 'd', 'kind'],
    rows: [['5', 9_007_199_254_740_991, 12.5, 1, 'integer']],
    changes: 0,
  });
});

it('undoes an atomic batch whole, inside a transaction and outside', async () => {
  const engine = openSqlCipher({ file: ':memory:', memorySecurity: false });
  // The third run repeats key 1 and fails after two rows went in, so a count of 0 proves that
  // those were undone too.
  const insert = { sql: 'INSERT INTO t VALUES (?)', runs: [[1], [2], [1]] };
  const count = async () => (await engine.execute([{ sql: 'SELECT count(*) FROM t' }]))[0]?.rows[0]?.[0];
  await engine.execute([{ sql: 'CREATE TABLE t (a INTEGER PRIMARY KEY)' }]);
  await expect(engine.execute([insert], { atomic: true })).rejects.toThrow('UNIQUE');
  expect(await count()).toBe(0);
  await engine.execute([{ sql: 'BEGIN' }, { sql: 'INSERT INTO t VALUES (7)' }]);
  // Only the batch's savepoint is rolled back. The transaction stays open with its 7, which COMMIT
  // then keeps: one row.
  await expect(engine.execute([insert], { atomic: true })).rejects.toThrow('UNIQUE');
  await engine.execute([{ sql: 'COMMIT' }]);
  expect(await count()).toBe(1);
});

it('reads a moment as it was, while others write and wait for nothing', async () => {
  // In memory, a snapshot would share the engine's only connection and see the later insert.
  const folder = mkdtempSync(join(tmpdir(), 'tolvanix-'));
  const engine = openSqlCipher({ file: join(folder, 'app.db'), memorySecurity: false });
  onTestFinished(async () => {
    await engine.close();
    rmSync(folder, { recursive: true });
  });
  await engine.execute([{ sql: 'CREATE TABLE t (a)' }, { sql: 'INSERT INTO t VALUES (1)' }]);
  const snapshot = await engine.openSnapshot();
  await engine.execute([{ sql: 'INSERT INTO t VALUES (2)' }]);
  expect(await snapshot.read([{ sql: 'SELECT a FROM t' }])).toMatchObject([{ rows: [[1]] }]);
  await expect(snapshot.read([{ sql: 'DELETE FROM t' }])).rejects.toThrow('readonly');
  await snapshot.close();
});
