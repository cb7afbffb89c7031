import { uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { sampleRowIds } from '#core/db/sample-rows.ts';
import { syncedTables, tables } from '#core/db/schema.ts';
import { joined, Sql, sql } from '#core/db/sql.ts';
import { sqlName, type Table } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { writeState } from '#core/sync/sync-state.ts';

/** The columns that say what a row belongs to. A row is removed together with its owner. */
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
 * Removes the sample from this device, with everything that was written for it. The server never knew of it and is not
 * told. Returns the ids of its photos and signatures, so that their files can be deleted.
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
      // A real sale may hold a line that sold a sample part. The line stays, without the part.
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

/** The ids of the sample's rows and of all rows that belong to them, directly or through other rows. */
async function allThatBelongs(tx: Transaction): Promise<ReadonlySet<string>> {
  const ids = new Set(await sampleRowIds(tx));
  for (let known = -1; known < ids.size; ) {
    known = ids.size;
    const found = syncedTables.map((table) => sql`SELECT id FROM ${table} WHERE ${rowsOf(table, [...ids])!}`);
    for (const { id } of await tx.all(joined(found, ' UNION '), { id: uuid() })) ids.add(id);
  }
  return ids;
}

/**
 * A condition: rows that are among these ids or belong to one of them. Undefined for a table without any such column.
 */
function rowsOf({ columns }: Table, ids: readonly string[]): Sql | undefined {
  const links = owners.filter((field) => columns[field]?.kind === 'uuid');
  // Stock movements and counts always name a part, and make no sense without it.
  if (columns.partId && !columns.partId.nullable) links.push('partId');
  const conditions = links.map((field) => sql`${new Sql(sqlName(field, columns[field]))} IN ${ids}`);
  return conditions.length > 0 ? joined(conditions, ' OR ') : undefined;
}
