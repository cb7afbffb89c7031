import type { SqlCall, SqlResult } from '#platform/sql-engine.ts';
import { type Shape, type Shaped, shapeRows } from './rows.ts';
import type { Sql } from './sql.ts';

/** What queries are asked of: the database, and any transaction. Functions that only read take one as `read`. */
export interface Reader {
  /** All rows, each as the second argument says: ``read.all(sql`SELECT * FROM ${cases}`, cases)``. */
  all<S extends Shape>(query: Sql, shape: S): Promise<Shaped<S>[]>;
  /** The first row; nothing where there is none. */
  first<S extends Shape>(query: Sql, shape: S): Promise<Shaped<S> | undefined>;
}

export interface Writer extends Reader {
  /** Returns how many rows changed. */
  run(statement: Sql): Promise<number>;
  /** Runs all statements in one trip, or none of them. */
  batch(statements: readonly Sql[]): Promise<void>;
}

export type Execute = (calls: readonly SqlCall[], atomic?: boolean) => Promise<readonly SqlResult[]>;

export function writerOver(execute: Execute): Writer {
  async function answer({ text, values }: Sql): Promise<SqlResult> {
    const [result] = await execute([{ sql: text, values }]);
    return result!;
  }
  return {
    all: async (query, shape) => shapeRows(shape, await answer(query)),
    first: async (query, shape) => shapeRows(shape, await answer(query))[0],
    run: async (statement) => (await answer(statement)).changes,
    batch: async (statements) => {
      if (statements.length > 0) await execute(together(statements), true);
    },
  };
}

/** Statements of the same text travel as one with several sets of values. */
function together(statements: readonly Sql[]): SqlCall[] {
  const calls: { sql: string; runs: Sql['values'][] }[] = [];
  for (const { text, values } of statements) {
    const last = calls.at(-1);
    if (last?.sql === text) last.runs.push(values);
    else calls.push({ sql: text, runs: [values] });
  }
  return calls;
}
