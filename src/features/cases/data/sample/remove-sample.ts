import { uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { sampleRowIds } from '#core/db/sample-rows.ts';
import { syncedTables, tables } from '#core/db/schema.ts';
import { joined, Sql, sql } from '#core/db/sql.ts';
import { sqlName, type Table } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { writeState } from '#core/sync/sync-state.ts';

/** The columns that say what a row belongs to. It goes with that. */
const owners = [
  'id',
  'caseId',
  'caseItemId',
  'customerId',
  'saleId',
  'quoteId',
  'paymentId',
  'attachableId',
  'attachmentId',
];

/**
 * Takes the sample off this device, with all that somebody did to it while trying things out. The server never knew of it,
 * so it is not told. Returns the ids of its photos and signatures, whose files can go.
 */
export async function removeSample(tx: Transaction): Promise<string[]> {
  const ids = await allThatBelongs(tx);
  const ofSample = (table: Table) => rowsOf(table, [...ids]);
  const files = await tx.all(sql`SELECT id FROM ${attachments} WHERE ${ofSample(attachments)!}`, {
    id: uuid(),
  });
  await tx.batch(
    tables.flatMap((table) => {
      const doomed = ofSample(table);
      const { partId } = table.columns;
      // A line of a real sale stays, though what it sold was never there.
      const named = partId?.nullable
        ? sql`UPDATE ${table} SET part_id = NULL WHERE part_id IN ${[...ids]}`
        : undefined;
      return [doomed && sql`DELETE FROM ${table} WHERE ${doomed}`, named].filter(
        (statement) => statement instanceof Sql,
      );
    }),
  );
  await writeState(tx, 'onboarding.sample_ids', undefined);
  return files.map(({ id }) => id);
}

/** The sample's rows, with what belongs to them, and what belongs to that. */
async function allThatBelongs(tx: Transaction): Promise<ReadonlySet<string>> {
  const ids = new Set(await sampleRowIds(tx));
  for (let known = -1; known < ids.size; ) {
    known = ids.size;
    const found = syncedTables.map((table) => sql`SELECT id FROM ${table} WHERE ${rowsOf(table, [...ids])!}`);
    for (const { id } of await tx.all(joined(found, ' UNION '), { id: uuid() })) ids.add(id);
  }
  return ids;
}

/** Which rows of a table are among these, or belong to one of them; nothing for a table where none could. */
function rowsOf({ columns }: Table, ids: readonly string[]): Sql | undefined {
  const links = owners.filter((field) => columns[field]?.kind === 'uuid');
  // What moved in the stock, or was counted, is nothing without its part.
  if (columns.partId && !columns.partId.nullable) links.push('partId');
  const conditions = links.map((field) => sql`${new Sql(sqlName(field, columns[field]))} IN ${ids}`);
  return conditions.length > 0 ? joined(conditions, ' OR ') : undefined;
}
