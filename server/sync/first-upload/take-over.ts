/*
 * Turns the stored JSON of an upload into rows of the shop. Tables are taken one after another in
 * the order of firstUploadTables, page by page, and rows that are not newer than the server's are
 * skipped. The figures come last, from the ids in shop.touched, when all rows are in place.
 */
import { string, timestamp, uuid } from '#core/db/column.ts';
import { asStored } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedRow, SyncedTable } from '#core/db/table.ts';
import { firstUploadTables } from '#core/sync/first-upload/first-upload-tables.ts';
import { storedFields, type WireRow } from '#core/sync/wire.ts';
import { type Rule, settle } from '../../rules/settle.ts';
import { uploadedRows } from '../../store/server-tables.ts';
import type { DatedRow, ShopWriter } from '../../store/shop-writer.ts';

const ROWS_AT_ONCE = 500;
const FIGURES_AT_ONCE = 5000;

/** Moves the uploaded rows into the shop's tables. Returns the number of rows by table. */
export async function takeOver(
  shop: ShopWriter,
  uploadId: string,
  rules: readonly Rule[],
): Promise<Record<string, number>> {
  const taken: Record<string, number> = {};
  for (const table of firstUploadTables) taken[table.name] = await takeTable(shop, uploadId, table);
  await shop.tx.run(sql`DELETE FROM ${uploadedRows} WHERE upload_id = ${uploadId}`);
  await settleInParts(shop, rules);
  return taken;
}

async function takeTable(shop: ShopWriter, uploadId: string, table: SyncedTable): Promise<number> {
  let count = 0;
  for (let last = ''; ; ) {
    // Each page starts after the last id of the one before, so no row is read twice. With 1,200
    // rows the pages hold 500, 500 and 200, and a fourth, empty one ends the loop.
    const page = await shop.tx.all(
      sql`SELECT * FROM ${uploadedRows}
          WHERE upload_id = ${uploadId} AND table_name = ${table.name} AND row_id > ${last}
          ORDER BY row_id LIMIT ${ROWS_AT_ONCE}`,
      { rowId: string(), row: string() },
    );
    if (page.length === 0) return count;
    last = page.at(-1)!.rowId;
    const rows = page.map(
      ({ row }) => storedFields(table, JSON.parse(row) as WireRow) as unknown as SyncedRow,
    );
    const newer = await withoutOlder(shop, table, rows);
    await shop.createAll(asStored(table), newer as unknown as DatedRow<SyncedTable>[]);
    // Counts the rows written, so a repeated upload without changes gives 0.
    count += newer.length;
  }
}

/** Leaves out rows that are newer on the server: they may come from an earlier upload, and have changed since. */
async function withoutOlder(
  { tx }: ShopWriter,
  table: SyncedTable,
  rows: readonly SyncedRow[],
): Promise<SyncedRow[]> {
  const ids = rows.map(({ id }) => id);
  const here = await tx.all(sql`SELECT id, updated_at FROM ${table} WHERE id IN ${ids}`, {
    id: uuid(),
    updatedAt: timestamp(),
  });
  const changedAt = new Map(here.map(({ id, updatedAt }) => [id, updatedAt]));
  // A row that the server lacks is compared with minus infinity and stays. Equal dates leave it
  // out, so sending the same row again writes nothing.
  return rows.filter(({ id, updatedAt }) => updatedAt > (changedAt.get(id) ?? Number.NEGATIVE_INFINITY));
}

/**
 * Calculates the figures in portions, because one statement cannot name the rows of many years. All rows are stored
 * before that.
 */
async function settleInParts(shop: ShopWriter, rules: readonly Rule[]): Promise<void> {
  // Copied first, because touched is cleared for each portion. If one table has 12,000 ids and
  // another 3,000, the portions hold 5,000 and 3,000, then 5,000, then 2,000 ids.
  const written = [...shop.touched].map(([name, ids]) => ({ name, ids: [...ids] }));
  const most = Math.max(0, ...written.map(({ ids }) => ids.length));
  for (let from = 0; from < most; from += FIGURES_AT_ONCE) {
    shop.touched.clear();
    for (const { name, ids } of written) {
      const part = ids.slice(from, from + FIGURES_AT_ONCE);
      if (part.length > 0) shop.touched.set(name, new Set(part));
    }
    await settle(shop, rules);
  }
}
