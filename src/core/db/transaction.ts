import type { SqlEngine } from '#platform/sql-engine.ts';
import { inOneTrip } from './one-trip.ts';
import { tableWritten } from './touched-tables.ts';
import { type Execute, type Writer, writerOver } from './writer.ts';

export interface Transaction extends Writer {
  /** Runs after the commit. For effects that must not happen if the transaction fails, such as notifying others. */
  afterCommit(then: () => void): void;
}

interface Surroundings {
  readonly engine: SqlEngine;
  readonly execute: Execute;
  /** How long a transaction may do nothing while others wait for it. */
  readonly idleLimit: number;
  readonly othersWait: () => boolean;
}

/** Runs `work` between BEGIN and COMMIT. When the promise settles, the transaction is over in any case. */
export async function runTransaction<T>(
  { engine, execute, idleLimit, othersWait }: Surroundings,
  work: (tx: Transaction) => Promise<T>,
): Promise<T> {
  const afterCommit: (() => void)[] = [];
  const idle = new IdleWatch(idleLimit, othersWait);
  let open = true;
  const begun = engine.execute([{ sql: 'BEGIN IMMEDIATE' }]);
  begun.catch(() => {});
  let isFirst = true;
  const writer = writerOver(
    inOneTrip(async (calls, atomic) => {
      if (!open) throw new Error('The transaction is over');
      return idle.pausedDuring(async () => {
        // What is read first is sent along with BEGIN. A write waits for its answer: without a transaction it could not be undone.
        const goesAlong = isFirst && !calls.some(({ sql }) => tableWritten(sql));
        isFirst = false;
        if (!goesAlong) await begun;
        const [results] = await Promise.all([execute(calls, atomic), begun]);
        return results;
      });
    }),
  );
  let result: T;
  try {
    const tx = { ...writer, afterCommit: (then: () => void) => void afterCommit.push(then) };
    result = await Promise.race([work(tx), idle.tooLong]);
    await begun;
    open = false;
    await engine.execute([{ sql: 'COMMIT' }]);
  } catch (error) {
    open = false;
    // After a full disk or a lost host there is nothing left to roll back.
    await engine.execute([{ sql: 'ROLLBACK' }]).catch(() => {});
    throw error;
  } finally {
    idle.end();
  }
  for (const then of afterCommit) then();
  return result;
}

/** Notices a deadlock: a transaction that waits for a call which itself waits for the transaction to end. */
class IdleWatch {
  readonly tooLong: Promise<never>;
  readonly #limit: number;
  readonly #othersWait: () => boolean;
  #giveUp: (reason: Error) => void = () => {};
  #timer?: ReturnType<typeof setTimeout>;
  #busy = 0;

  constructor(limit: number, othersWait: () => boolean) {
    this.#limit = limit;
    this.#othersWait = othersWait;
    this.tooLong = new Promise((_resolve, reject) => {
      this.#giveUp = reject;
    });
    this.tooLong.catch(() => {});
    this.#start();
  }

  async pausedDuring<T>(work: () => Promise<T>): Promise<T> {
    clearTimeout(this.#timer);
    this.#busy++;
    try {
      return await work();
    } finally {
      if (--this.#busy === 0) this.#start();
    }
  }

  end(): void {
    clearTimeout(this.#timer);
    this.#busy = Number.POSITIVE_INFINITY;
  }

  #start(): void {
    this.#timer = setTimeout(() => {
      if (!this.#othersWait()) return this.#start();
      this.#giveUp(
        new Error('A transaction did nothing while others waited. Was a call inside it not made on tx?'),
      );
    }, this.#limit);
  }
}
