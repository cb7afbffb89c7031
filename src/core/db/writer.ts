import type { SqlCall, SqlResult } from '#platform/sql-engine.ts';
import { type Shape, type Shaped, shapeRows } from './rows.ts';
import type { Sql } from './sql.ts';

/** Runs queries: the database, or an open transaction. Functions that only read take it as `read`. */
export interface Reader {
  /** All rows, in the shape that the second argument gives: ``read.all(sql`SELECT * FROM ${cases}`, cases)``. */
  all<S extends Shape>(query: Sql, shape: S): Promise<Shaped<S>[]>;
  /** The first row, or undefined. */
  first<S extends Shape>(query: Sql, shape: S): Promise<Shaped<S> | undefined>;
}

export interface Writer extends Reader {
  /** Returns how many rows changed. */
  run(statement: Sql): Promise<number>;
  /** Runs all statements in one call, or none of them. */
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

/** Statements with the same text are sent once, with several sets of values. */
function together(statements: readonly Sql[]): SqlCall[] {
  const calls: { sql: string; runs: Sql['values'][] }[] = [];
  for (const { text, values } of statements) {
    const last = calls.at(-1);
    if (last?.sql === text) last.runs.push(values);
    else calls.push({ sql: text, runs: [values] });
  }
  return calls;
}
