import { oneByOne } from '#core/data/one-by-one.ts';
import type { Stream } from '#core/providers/index.ts';
import type { SqlCall, SqlEngine, SqlResult } from '#platform/sql-engine.ts';
import { inOneTrip } from './one-trip.ts';
import type { Sql } from './sql.ts';
import { tableWritten } from './touched-tables.ts';
import { runTransaction, type Transaction } from './transaction.ts';
import { Turns } from './turns.ts';
import { prepareSchema } from './upgrade.ts';
import { VisibleFirst } from './visible-first.ts';
import { watchQuery } from './watch-query.ts';
import { type Execute, type Reader, type Writer, writerOver } from './writer.ts';

export type { Reader, Transaction, Writer };

export interface Snapshot extends Reader {
  /** Rows in their stored form, for code that passes them on unread. */
  stored(query: Sql): Promise<SqlResult>;
}

export interface Database extends Writer {
  /**
   * Runs `work` as one transaction: either all that it writes on `tx` is stored, or nothing. Other calls wait meanwhile, so a
   * call on the database itself from inside would wait for ever.
   *
   *     await db.transaction(async (tx) => {
   *       await tx.run(insert(customers, customer));
   *       await tx.run(insert(cases, repair));
   *     });
   */
  transaction<T>(work: (tx: Transaction) => Promise<T>, options?: TransactionOptions): Promise<T>;
  /**
   * Reads rows as they are at this moment, however long that takes. Writes go on meanwhile, but are not seen. Only one
   * snapshot is open at a time: the next call waits for it.
   *
   *     await db.snapshot((read) => everyRow(read, cases));
   */
  snapshot<T>(work: (read: Snapshot) => Promise<T>): Promise<T>;
  /** What `load` reads: at once, and again after each commit that changed the result. */
  watch<T>(load: (read: Reader) => Promise<T>): Stream<T>;
  close(): Promise<void>;
}

interface TransactionOptions {
  /**
   * Says that another part of something large is written right after this one. Live queries then run once for all of it, or
   * each second.
   */
  readonly moreFollows?: boolean;
}

/** After this long, live queries hear of what was written even if more follows. */
const UNTOLD_MS = 1000;

/** A database over an engine. The first call opens the file and brings its schema up to date. */
export function openDatabase(engine: SqlEngine, { idleLimit = 5000 } = {}): Database {
  const turns = new Turns();
  const listeners = new Set<(tables: ReadonlySet<string>) => void>();
  const oneSnapshot = oneByOne();
  const order = new VisibleFirst();
  const untold = new Set<string>();
  let tellLater: ReturnType<typeof setTimeout> | undefined;
  let opening: Promise<void> | undefined;

  function open(): Promise<void> {
    opening ??= prepareSchema(engine);
    return opening;
  }

  function announce(written: ReadonlySet<string>, { moreFollows = false }: TransactionOptions = {}): void {
    if (written.size === 0) return;
    for (const table of written) untold.add(table);
    if (moreFollows) tellLater ??= setTimeout(tell, UNTOLD_MS);
    else tell();
  }

  function tell(): void {
    clearTimeout(tellLater);
    tellLater = undefined;
    const written = new Set(untold);
    untold.clear();
    // In a copy, as a listener may add others, which only hear of later writes. The latest first, as they belong to the page
    // that was opened last.
    const listening = [...listeners].reverse();
    for (const listener of listening) listener(written);
  }

  const run: Execute = async (calls, atomic) => {
    await open();
    const results = await turns.together(() => engine.execute(calls, { atomic }));
    announce(tablesOf(calls));
    return results;
  };
  const writer = writerOver(run);
  const together = writerOver(inOneTrip(run, { areReads: true }));

  return {
    ...writer,
    async transaction(work, options) {
      await open();
      const written = new Set<string>();
      const execute: Execute = (calls, atomic) => {
        for (const table of tablesOf(calls)) written.add(table);
        return engine.execute(calls, { atomic });
      };
      const othersWait = () => turns.waiting > 0;
      const result = await turns.alone(() =>
        runTransaction({ engine, execute, idleLimit, othersWait }, work),
      );
      announce(written, options);
      return result;
    },
    snapshot: (work) =>
      oneSnapshot(async () => {
        await open();
        const snapshot = await turns.together(() => engine.openSnapshot());
        const { all, first } = writerOver((calls) => snapshot.read(calls));
        const stored = async ({ text, values }: Sql) => (await snapshot.read([{ sql: text, values }]))[0]!;
        try {
          return await work({ all, first, stored });
        } finally {
          await snapshot.close();
        }
      }),
    watch: (load) =>
      watchQuery(
        load,
        writer,
        (listener) => {
          listeners.add(listener);
          return () => listeners.delete(listener);
        },
        { order, together },
      ),
    close() {
      clearTimeout(tellLater);
      return turns.alone(() => engine.close());
    },
  };
}

function tablesOf(calls: readonly SqlCall[]): Set<string> {
  return new Set(calls.flatMap(({ sql }) => tableWritten(sql) ?? []));
}
