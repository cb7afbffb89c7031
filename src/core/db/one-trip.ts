import type { SqlCall, SqlResult } from '#platform/sql-engine.ts';
import type { Execute } from './writer.ts';

interface Waiting {
  readonly calls: readonly SqlCall[];
  readonly atomic: boolean | undefined;
  resolve(results: readonly SqlResult[]): void;
  reject(error: unknown): void;
}

/** Live queries ask a few promises after the change that they follow, not all after the same number. */
const STEPS = 3;

/**
 * Sends what is asked for at the same moment in one trip. Where one of the statements fails, none of them has happened.
 *
 *     await Promise.all(lines.map((line) => tx.create(saleLines, line))); // as many trips as for one line
 *
 * With `areReads`, a statement that fails only fails whoever asked for it.
 */
export function inOneTrip(execute: Execute, { areReads = false } = {}): Execute {
  let waiting: Waiting[] = [];

  async function send(): Promise<void> {
    for (let step = 0; areReads && step < STEPS; step++) await undefined;
    const together = waiting;
    waiting = [];
    const [first, ...others] = together;
    const isAtomic = (others.length > 0 && !areReads) || first?.atomic;
    try {
      const results = await execute(
        together.flatMap(({ calls }) => calls),
        isAtomic,
      );
      let from = 0;
      for (const { calls, resolve } of together) {
        const to = from + calls.length;
        resolve(results.slice(from, to));
        from = to;
      }
    } catch (error) {
      if (areReads && others.length > 0)
        for (const { calls, resolve, reject } of together) execute(calls).then(resolve, reject);
      else for (const { reject } of together) reject(error);
    }
  }

  return (calls, atomic) =>
    new Promise((resolve, reject) => {
      if (waiting.length === 0) queueMicrotask(send);
      waiting.push({ calls, atomic, resolve, reject });
    });
}
