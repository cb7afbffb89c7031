import type { SqlCall, SqlResult } from '#platform/sql-engine.ts';
import type { Execute } from './writer.ts';

interface Waiting {
  readonly calls: readonly SqlCall[];
  readonly atomic: boolean | undefined;
  resolve(results: readonly SqlResult[]): void;
  reject(error: unknown): void;
}

/**
 * Sends what is asked for at the same moment in one trip. Where one of the statements fails, none of them has happened.
 *
 *     await Promise.all(lines.map((line) => tx.create(saleLines, line))); // as many trips as for one line
 */
export function inOneTrip(execute: Execute): Execute {
  let waiting: Waiting[] = [];

  async function send(): Promise<void> {
    const together = waiting;
    waiting = [];
    const [first, ...others] = together;
    const isAtomic = others.length > 0 || first?.atomic;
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
      for (const { reject } of together) reject(error);
    }
  }

  return (calls, atomic) =>
    new Promise((resolve, reject) => {
      if (waiting.length === 0) queueMicrotask(send);
      waiting.push({ calls, atomic, resolve, reject });
    });
}
