import { boolean, uuid } from './column.ts';
import type { Reader, Writer } from './database.ts';
import { every, joined, Sql, sql } from './sql.ts';
import { sqlName, type Table } from './table.ts';
import { cases } from './tables/cases.ts';
import { syncState } from './tables/sync-state.ts';

/**
 * The ids of the sample data that a new shop tries the app with: repairs, customers and parts. They are never sent to the
 * server or written to files.
 */
export const sampleRows: Sql = joined(
  [
    sql`SELECT id FROM ${cases} WHERE is_demo = 1`,
    sql`SELECT atom FROM json_tree((SELECT value FROM ${syncState} WHERE key = 'onboarding.sample_ids')) WHERE type = 'text'`,
  ],
  ' UNION ',
);

/** Whether one of these ids belongs to the sample data. Name the table of each column: ``someAreSample([sql`t.case_id`])``. */
export function someAreSample(ids: readonly Sql[]): Sql {
  const named = joined(ids, ', ');
  return sql`(EXISTS (SELECT 1 FROM ${cases} WHERE is_demo = 1 AND id IN (${named}))
    OR EXISTS (SELECT 1 FROM json_tree((SELECT value FROM ${syncState} WHERE key = 'onboarding.sample_ids'))
      WHERE type = 'text' AND atom IN (${named})))`;
}

const idFields = ['id', 'caseId', 'customerId', 'partId', 'attachableId'];

/**
 * The columns that tell whether a row belongs to the sample data: its own id, and those of its repair, customer and the like.
 */
export function sampleColumnsOf(table: Table): Sql[] {
  return idFields.filter((field) => field in table.columns).map((field) => new Sql(`"${sqlName(field)}"`));
}

/**
 * Leaves the sample data out when whole tables are read in portions. The ids are looked up only once.
 *
 *     const samples = await sampleRowIds(read);
 *     sql`SELECT * FROM ${table} WHERE ${sampleExclusionClause(samples, table)}`
 */
export function sampleExclusionClause(samples: ReadonlySet<string>, table: Table): Sql {
  const ids = [...samples];
  const columns = ids.length > 0 ? sampleColumnsOf(table) : [];
  return every(...columns.map((column) => sql`${column} IS NULL OR ${column} NOT IN ${ids}`));
}

/** Adds a row to the sample data, so that rows that point to it count as sample data, too. */
export async function addToSample(tx: Writer, id: string): Promise<void> {
  await tx.run(sql`UPDATE ${syncState}
    SET value = json_set(value, '$.others', json_insert(coalesce(value -> '$.others', '[]'), '$[#]', ${id}))
    WHERE key = 'onboarding.sample_ids'`);
}

export async function sampleRowIds(read: Reader): Promise<ReadonlySet<string>> {
  return new Set((await read.all(sampleRows, { id: uuid() })).map(({ id }) => id));
}

export const isSampleRow = (read: Reader, id: string): Promise<boolean> => areSample(read, [id]);

/** Whether one of these ids belongs to the sample data. Values that are no ids are ignored. */
export async function areSample(read: Reader, ids: readonly unknown[]): Promise<boolean> {
  const given = ids.filter((id) => typeof id === 'string').map((id) => sql`${id}`);
  if (given.length === 0) return false;
  const answer = sql`SELECT ${someAreSample(given)} AS is_sample`;
  return (await read.first(answer, { isSample: boolean() }))!.isSample;
}
