import { uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { areSample, someAreSample } from '#core/db/sample-rows.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type SyncedTable, sqlName, syncColumns } from '#core/db/table.ts';

// What a new shop tries the app out with stays on its device, and so does what is written for that.

/** Whether a stored row is of the sample, or belongs to a row that is. */
export async function isOfSample(tx: Transaction, table: SyncedTable, id: string): Promise<boolean> {
  const links = linksOf(table).map(([field, column]) => new Sql(`t.${sqlName(field, column)}`));
  const ofSample = someAreSample([sql`t.id`, ...links]);
  const found = sql`SELECT t.id FROM ${table} t WHERE t.id = ${id} AND ${ofSample}`;
  return (await tx.first(found, { id: uuid() })) !== undefined;
}

/** Whether a new row belongs to the sample that a shop tries out, or only names one of its parts. */
export async function standingInSample(
  tx: Transaction,
  table: SyncedTable,
  values: object,
): Promise<'belongs' | 'named' | undefined> {
  const given = values as Readonly<Record<string, unknown>>;
  const links = linksOf(table).map(([field]) => field);
  const areAmong = (fields: readonly string[]) =>
    areSample(
      tx,
      fields.map((field) => given[field]),
    );
  if (!(await areAmong(links))) return undefined;
  const namesPart = table.columns.partId?.nullable === true;
  const isReal = namesPart && !(await areAmong(links.filter((field) => field !== 'partId')));
  return isReal ? 'named' : 'belongs';
}

/** The columns that say to which other rows one belongs. */
function linksOf({ columns }: SyncedTable) {
  return Object.entries(columns).filter(([field, { kind }]) => kind === 'uuid' && !(field in syncColumns));
}
