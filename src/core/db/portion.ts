import type { Reader } from './database.ts';
import { countRows } from './read-rows.ts';
import { type Sql, sql } from './sql.ts';

/** The first rows of a list, and how many it has in all. A screen shows them with `usePortion`. */
export interface Portion<Row> {
  readonly rows: readonly Row[];
  readonly count: number;
}

export const nothing: Portion<never> = { rows: [], count: 0 };

interface Listed {
  /** A query without its order, as counting needs none. */
  readonly all: Sql;
  readonly by: Sql;
  readonly limit: number;
}

/**
 * Reads the first rows that a query finds. Only if there can be others, all of them are counted.
 *
 *     const all = sql`SELECT c.id FROM ${cases} c WHERE c.customer_id = ${id}`;
 *     return readPortion(read, { all, by: sql`c.received_at DESC`, limit }, (first) => readCases(read, first));
 */
export async function readPortion<Row>(
  read: Reader,
  { all, by, limit }: Listed,
  load: (first: Sql) => Promise<readonly Row[]>,
): Promise<Portion<Row>> {
  const rows = await load(sql`${all} ORDER BY ${by} LIMIT ${limit}`);
  return { rows, count: rows.length < limit ? rows.length : await countRows(read, sql`(${all})`) };
}
