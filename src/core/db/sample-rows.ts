import { uuid } from './column.ts';
import type { Reader } from './database.ts';
import { joined, type Sql, sql } from './sql.ts';
import { cases } from './tables/cases.ts';
import { syncState } from './tables/sync-state.ts';

/** The ids of what a new shop tries the app out with: repairs, customers and parts. No file or server gets them. */
export const sampleRows: Sql = joined(
  [
    sql`SELECT id FROM ${cases} WHERE is_demo = 1`,
    sql`SELECT atom FROM json_tree((SELECT value FROM ${syncState} WHERE key = 'onboarding.sample_ids')) WHERE type = 'text'`,
  ],
  ' UNION ',
);

export async function sampleRowIds(read: Reader): Promise<ReadonlySet<string>> {
  return new Set((await read.all(sampleRows, { id: uuid() })).map(({ id }) => id));
}

export async function isSampleRow(read: Reader, id: string): Promise<boolean> {
  return (
    (await read.first(sql`SELECT id FROM (${sampleRows}) WHERE id = ${id}`, { id: uuid() })) !== undefined
  );
}
