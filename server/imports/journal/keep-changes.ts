import { createHash } from 'node:crypto';
import { groupBy } from '#core/data/group-by.ts';
import { readObject } from '#core/data/json.ts';
import { sql } from '#core/db/sql.ts';
import { type Row, type SyncedTable, syncColumns } from '#core/db/table.ts';
import { upsertAll } from '#core/db/write.ts';
import { importChanges } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { WrittenRow } from './import-writer.ts';

/** Stores what an import wrote, once the shop's arithmetic is done. */
export async function keepChanges(
  shop: ShopWriter,
  importId: string,
  written: readonly WrittenRow[],
): Promise<void> {
  const known = new Map(
    (
      await shop.tx.all(
        sql`SELECT * FROM ${importChanges} WHERE import_id = ${importId}
              AND record_id IN ${[...new Set(written.map(({ recordId }) => recordId))]}`,
        importChanges,
      )
    ).map((change) => [change.rowId, change]),
  );
  const changes = new Map<string, Row<typeof importChanges>>();
  for (const [name, rows] of groupBy(written, ({ table }) => table.name)) {
    const { table } = rows[0]!;
    const stored = await readRows(
      shop,
      table,
      rows.map(({ rowId }) => rowId),
    );
    for (const { rowId, recordId, before } of rows) {
      const row = stored.get(rowId)!;
      // If a row was changed several times, undoing restores its oldest values.
      const earlier = changes.get(rowId) ?? known.get(rowId);
      const isNew = earlier ? earlier.before === null : before === undefined;
      changes.set(rowId, {
        importId,
        recordId,
        rowId,
        tableName: name,
        before: isNew ? null : JSON.stringify({ ...before, ...readObject(earlier?.before) }),
        rowHash: hashOfRow(table, row),
        version: Number(row.syncVersion),
        isUndone: false,
      });
    }
  }
  await shop.tx.batch(upsertAll(importChanges, [...changes.values()]));
}

/** The table of a record. If the import only added rows to an existing record, that is the import's main table. */
export function tableOfRecord(
  id: string,
  changes: readonly Pick<Row<typeof importChanges>, 'rowId' | 'tableName'>[],
  main: string,
): string {
  return changes.find(({ rowId }) => rowId === id)?.tableName ?? main;
}

type StoredRow = Readonly<Record<string, unknown>>;

/** Rows by their ids, including deleted ones. */
export async function readRows(
  { tx, tenantId }: ShopWriter,
  table: SyncedTable,
  ids: readonly string[],
): Promise<ReadonlyMap<string, StoredRow>> {
  const rows = (await tx.all(
    sql`SELECT * FROM ${table} WHERE id IN ${[...new Set(ids)]} AND +tenant_id = ${tenantId}`,
    table,
  )) as readonly StoredRow[];
  return new Map(rows.map((row) => [String(row.id), row]));
}

/** A hash that changes when somebody edits the row. Figures that the server calculates are left out. */
export function hashOfRow({ columns }: SyncedTable, row: StoredRow): string {
  const own = Object.entries(columns)
    .filter(([field, { policy }]) => policy !== 'serverComputed' && !(field in syncColumns))
    .map(([field]) => row[field]);
  return createHash('sha1')
    .update(JSON.stringify([row.deletedAt, ...own]))
    .digest('base64');
}
