import { uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { areSample, someAreSample } from '#core/db/sample-rows.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type SyncedTable, sqlName, syncColumns } from '#core/db/table.ts';

// A new shop gets sample data to try the app with. They stay on the device, and so does everything written for them.

/** Whether a stored row is of the sample, or belongs to a row that is. */
export async function isOfSample(tx: Transaction, table: SyncedTable, id: string): Promise<boolean> {
  const links = linksOf(table).map(([field, column]) => new Sql(`t.${sqlName(field, column)}`));
  const ofSample = someAreSample([sql`t.id`, ...links]);
  const found = sql`SELECT t.id FROM ${table} t WHERE t.id = ${id} AND ${ofSample}`;
  return (await tx.first(found, { id: uuid() })) !== undefined;
}

/** Whether a new row belongs to the sample data, or is a real one that only names a sample part. */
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

/** The rows that these values of a new one point to. */
export function linksIn(table: SyncedTable, values: object): string[] {
  const given = values as Readonly<Record<string, unknown>>;
  return linksOf(table)
    .map(([field]) => given[field])
    .filter((id) => typeof id === 'string');
}

/** The columns that point to other rows. */
function linksOf({ columns }: SyncedTable) {
  return Object.entries(columns).filter(([field, { kind }]) => kind === 'uuid' && !(field in syncColumns));
}
