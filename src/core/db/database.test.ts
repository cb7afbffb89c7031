/*
 * Drives the database through its own calls: transactions, batches, watched queries and a failed
 * opening. The cases that write mostly put small rows into the sync state table, whose unique key
 * makes a clash easy to provoke, then compare what a read or a watcher got. Watchers push their
 * values into an array, so comparing the whole array shows what was told and also how often.
 * Polling waits for something that must come, while a fixed pause stands before a check that
 * nothing came.
 */
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { beginsTransaction, SqlError } from '#platform/sql-engine.ts';
import { integer } from './column.ts';
import { type Database, openDatabase, type Reader } from './database.ts';
import { countRows } from './read-rows.ts';
import { sql } from './sql.ts';
import { customers } from './tables/customers.ts';
import { syncState } from './tables/sync-state.ts';
import { someRow, testDatabase } from './test-database.ts';
import { watchQuery } from './watch-query.ts';
import { withoutSample } from './without-sample.ts';
import { insert, update, upsertAll } from './write.ts';

/**
 * Needs no more than `all`, so it reads through the database from outside as well as through `tx`
 * from inside a transaction.
 */
const entries = (db: Pick<Database, 'all'>) =>
  db.all(sql`SELECT * FROM ${syncState} ORDER BY key`, syncState);
const entry = (key: string, value = '') => insert(syncState, { key, value });
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

describe('a transaction', () => {
  it('happens whole or not at all', async () => {
    const db = testDatabase();
    const committed = vi.fn();
    const failing = db.transaction(async (tx) => {
      tx.afterCommit(committed);
      await tx.run(entry('a'));
      throw new Error('no power');
    });
    await expect(failing).rejects.toThrow('no power');
    expect(await entries(db)).toEqual([]);
    expect(committed).not.toHaveBeenCalled();
  });

  it('has the database for itself, and the others take their turns in order', async () => {
    const db = testDatabase();
    const order: string[] = [];
    const step = (name: string) =>
      db.transaction(async (tx) => {
        await tx.run(entry(name));
        // Keeps the transaction open for a while, so that the reader or the other step would get
        // in between if turns did not hold them back.
        await pause(5);
        order.push(`${name} sees ${(await entries(tx)).length}`);
      });
    const first = step('a');
    const read = entries(db).then((all) => order.push(`reader sees ${all.length}`));
    const second = step('b');
    await Promise.all([first, read, second]);
    // The reader was asked for between the two transactions and gets its turn there: it sees the
    // row of a, but not yet that of b.
    expect(order).toEqual(['a sees 1', 'reader sees 1', 'b sees 2']);
  });

  it('is rolled back when a call inside it waits for its end', async () => {
    const db = testDatabase();
    const stuck = db.transaction(async (tx) => {
      await tx.run(entry('a'));
      // Asked of `db` and not of `tx`, this write waits for a turn that the open transaction
      // holds, while the transaction waits for this write.
      await db.run(entry('b'));
    });
    await expect(stuck).rejects.toThrow('not made on tx');
    // The end of the transaction takes a with it and frees the turn, so the write of b that was
    // still waiting goes through by itself. Nothing here holds its promise any more, hence the
    // polling.
    await expect.poll(() => entries(db)).toMatchObject([{ key: 'b' }]);
  });

  it('writes nothing where it cannot begin', async () => {
    const engine = openSqlCipher({ file: ':memory:', memorySecurity: false });
    let isBusy = false;
    const db = openDatabase({
      ...engine,
      async execute(calls, options) {
        // Makes a refusal arrive later than the call, so that both calls made together on `tx` are
        // under way before either can know of it.
        await pause(1);
        // Refuses only what begins a transaction. An insert sent on its own after that would still
        // reach the engine and be stored outside any transaction, which the empty table at the end
        // rules out.
        if (isBusy && beginsTransaction(calls)) throw new SqlError('database is locked');
        return engine.execute(calls, options);
      },
    });
    onTestFinished(() => db.close());
    // The first call prepares the schema. Doing that before `isBusy` is set leaves the refusal to
    // the transaction under test.
    await entries(db);
    isBusy = true;
    const locked = db.transaction(async (tx) => {
      await Promise.all([tx.run(entry('a')), entries(tx)]);
      await tx.run(entry('b'));
    });
    await expect(locked).rejects.toThrow('locked');
    expect(await entries(db)).toEqual([]);
  });

  it('takes no more calls once it is over', async () => {
    const db = testDatabase();
    // Hands `tx` out of the work, which is the way to hold one whose transaction has already
    // ended.
    const tx = await db.transaction(async (tx) => tx);
    await expect(tx.run(entry('late'))).rejects.toThrow('over');
  });
});

it('runs a batch whole or not at all', async () => {
  const db = testDatabase();
  // The third insert repeats the key of the first, so the two that had succeeded must go as well.
  await expect(db.batch([entry('a'), entry('b'), entry('a')])).rejects.toThrow('UNIQUE');
  expect(await entries(db)).toEqual([]);
  // An upsert may name the same key twice in one batch: the later value wins, and no UNIQUE error
  // comes.
  await db.batch(
    upsertAll(syncState, [
      { key: 'a', value: '1' },
      { key: 'a', value: '2' },
    ]),
  );
  expect(await entries(db)).toEqual([{ key: 'a', value: '2' }]);
});

describe('a watched query', () => {
  const count = (db: Database) =>
    db.watch(
      async (read) => (await read.first(sql`SELECT count(*) AS n FROM ${syncState}`, { n: integer() }))?.n,
    );

  it('tells what it reads, and again when a commit changed that', async () => {
    const db = testDatabase();
    const seen: unknown[] = [];
    const stop = count(db)((value) => seen.push(value), seen.push);
    await expect.poll(() => seen).toEqual([0]);
    // Two inserts in one transaction are announced once, after the commit, so the count goes from
    // 0 to 2 and 1 is never seen.
    await db.transaction(async (tx) => {
      await tx.run(entry('a'));
      await tx.run(entry('b'));
    });
    await expect.poll(() => seen).toEqual([0, 2]);
    // Writes to the watched table but leaves the count at 2. A result equal to the last one is not
    // told again.
    await db.run(update(syncState, { value: 'x' }, sql`key = 'a'`));
    await pause(20);
    expect(seen).toEqual([0, 2]);
    stop();
    await db.run(entry('c'));
    await pause(20);
    expect(seen).toEqual([0, 2]);
  });

  it('goes on where another one that reads at the same moment fails', async () => {
    const db = testDatabase();
    const seen: unknown[] = [];
    const failed = vi.fn();
    const read = db.watch(async (read) => {
      const count = (await read.first(sql`SELECT count(*) AS n FROM ${syncState}`, { n: integer() }))?.n;
      // With no rows the count is 0 and this query is skipped, so the first reading succeeds. Once
      // a row exists, it asks for a column that the table lacks and fails, while the other watcher
      // must still get its 1.
      return count && (await read.all(sql`SELECT lost FROM ${syncState}`, {}));
    });
    const ends = [read(() => {}, failed), count(db)((value) => seen.push(value), seen.push)];
    onTestFinished(() => ends.forEach((end) => void end?.()));
    await expect.poll(() => seen).toEqual([0]);
    await db.run(entry('a'));
    await expect.poll(() => seen).toEqual([0, 1]);
    await expect.poll(() => failed).toHaveBeenCalled();
  });

  it('is left alone by what the sync notes, where it only leaves the sample out', async () => {
    const db = testDatabase();
    let reads = 0;
    const figure = db.watch((read) => {
      reads++;
      return countRows(withoutSample(read), sql`${customers}`);
    });
    const seen: unknown[] = [];
    const stop = figure((value) => seen.push(value), seen.push);
    await expect.poll(() => seen).toEqual([0]);
    await db.run(entry('last_pull_at'));
    await pause(20);
    // Counts runs of the load itself. The figure would be 0 again either way, so `seen` alone
    // could not tell whether the note in the sync state had caused another reading.
    expect(reads).toBe(1);
    await db.run(someRow(customers, { id: 'karim' }));
    await expect.poll(() => seen).toEqual([0, 1]);
    stop();
  });

  it('reads once for what is written in parts, and soon also where the rest stays away', async () => {
    const db = testDatabase();
    const seen: unknown[] = [];
    const stop = count(db)((value) => seen.push(value), seen.push);
    await expect.poll(() => seen).toEqual([0]);
    // With `moreFollows`, the written tables are only collected, and watchers hear of them at the
    // next ordinary write or when the timer of one second runs out.
    const writePart = (key: string) => db.transaction((tx) => tx.run(entry(key)), { moreFollows: true });
    await writePart('a');
    await writePart('b');
    await entries(db);
    await pause(20);
    expect(seen).toEqual([0]);
    // An ordinary write tells at once, and takes the two held parts along: the count goes from 0
    // straight to 3.
    await db.run(entry('c'));
    await expect.poll(() => seen).toEqual([0, 3]);
    // Nothing follows this part, so only the timer can tell of it. The poll gets 5000 ms, well
    // more than the second that this takes.
    await writePart('d');
    await expect.poll(() => seen, { timeout: 5000 }).toEqual([0, 3, 4]);
    stop();
  });

  it('reads what people see before what hidden pages show', async () => {
    const db = testDatabase();
    const read: string[] = [];
    const watch = (page: string) => {
      const count = db.watch((reader) => {
        read.push(page);
        return countRows(reader, sql`${syncState}`);
      });
      return count(
        () => {},
        () => {},
        () => page === 'hidden',
      );
    };
    const stops = ['hidden', 'shown'].map(watch);
    await expect.poll(() => read).toEqual(['hidden', 'shown']);
    await db.run(entry('a'));
    // The first readings come in the order of subscribing. After the commit, the page that reports
    // itself as hidden reads last.
    await expect.poll(() => read).toEqual(['hidden', 'shown', 'shown', 'hidden']);
    for (const stop of stops) stop();
  });

  it('misses no commit that comes while it reads', async () => {
    const db = testDatabase();
    const seen: unknown[] = [];
    const stop = count(db)((value) => seen.push(value), seen.push);
    await Promise.all(Array.from({ length: 30 }, (_, index) => db.run(entry(`k${index}`))));
    // The commits overlap with readings, so a change that lands during one must lead to another
    // reading, or the last value would stay below 30. Fewer than 30 values show that one reading
    // can cover several commits.
    await expect.poll(() => seen.at(-1)).toBe(30);
    expect(seen.length).toBeLessThan(30);
    stop();
  });

  it('shows a change soon, however long the first reading had to wait', async () => {
    vi.useFakeTimers();
    onTestFinished(() => void vi.useRealTimers());
    let [stock, wait] = [3, 20_000];
    let commit = (_tables: ReadonlySet<string>) => {};
    const reader: Reader = {
      all: () => new Promise((resolve) => setTimeout(resolve, wait, [])),
      first: async () => undefined,
    };
    const load = async (read: Reader) => {
      // Ties the watcher to the sync state table, while the value told comes from `stock`. The
      // time this read takes is set by `wait`.
      await read.all(sql`SELECT * FROM ${syncState}`, syncState);
      return stock;
    };
    const seen: unknown[] = [];
    const stop = watchQuery(load, reader, (listener) => {
      commit = listener;
      return () => {};
    })((value) => seen.push(value), seen.push);
    await vi.advanceTimersByTimeAsync(20_000);
    [stock, wait] = [2, 0];
    commit(new Set(['sync_state']));
    // The first reading took 20 seconds, but the delay before the next one must not grow with
    // that: 1100 ms have to be enough.
    await vi.advanceTimersByTimeAsync(1100);
    expect(seen).toEqual([3, 2]);
    stop();
  });
});

it('answers every call with the error of a failed opening', async () => {
  const execute = vi.fn(() => Promise.reject(new Error('wrong key')));
  const db = openDatabase({ execute, openSnapshot: vi.fn(), close: async () => {} });
  await expect(entries(db)).rejects.toThrow('wrong key');
  await expect(db.transaction(async () => {})).rejects.toThrow('wrong key');
  // The promise of the opening is kept even when it is rejected, so the second call gets the same
  // error without asking the engine again.
  expect(execute).toHaveBeenCalledTimes(1);
});
