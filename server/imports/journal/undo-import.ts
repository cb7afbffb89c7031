import { setImmediate as rest } from 'node:timers/promises';
import { groupBy } from '#core/data/group-by.ts';
import { readObject } from '#core/data/json.ts';
import { uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { syncedTableNamed, syncedTables } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type PartialRow, pick, type Row, type SyncedTable, sqlName } from '#core/db/table.ts';
import { messages } from '#core/db/tables/messages.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { update } from '#core/db/write.ts';
import type { ServerContext } from '../../context.ts';
import { inShop } from '../../in-shop.ts';
import { noteShare } from '../../rules/money/known-shares.ts';
import { importChanges, imports } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { type Import, moveOn, totalsOf } from '../import-jobs.ts';
import { kindOf } from '../kinds.ts';
import { tellDevices } from '../tell-devices.ts';
import { hashOfRow, readRows, tableOfRecord } from './keep-changes.ts';

type Change = Row<typeof importChanges>;

interface ImportedRecord {
  readonly id: string;
  readonly changes: readonly Change[];
  /** Whether the import created the record or only changed it. */
  readonly isNew: boolean;
}

const PORTION = 100;

/**
 * Undoes an import, starting with its last records. Records that somebody has changed or used since are kept. The
 * progress is saved, so that an interrupted undo continues where it stopped.
 */
export async function undoImport(context: ServerContext, job: Import): Promise<void> {
  try {
    const recordIds = await standingRecords(context, job);
    for (let start = 0; start < recordIds.length; start += PORTION) {
      if (context.background.isEnding) return;
      const portion = recordIds.slice(start, start + PORTION);
      await inShop(context, job.tenantId, (shop) => undoRecords(shop, job, portion));
      await rest();
    }
    await moveOn(context, job, ['completed', 'failed'], { status: 'undone' });
    await tellDevices(context, job.tenantId);
  } catch (error) {
    console.error(error);
    // The user can try again to undo the rest.
    await moveOn(context, job, ['completed', 'failed'], { status: 'failed', undoneAt: null });
  }
}

/**
 * The records that are still to be undone, the last ones first. Records that came along with others, such as
 * categories, come at the end.
 */
async function standingRecords({ database }: ServerContext, { id, type }: Import): Promise<string[]> {
  const records = await database.all(
    sql`SELECT record_id FROM ${importChanges} WHERE import_id = ${id} AND NOT is_undone GROUP BY record_id
        ORDER BY max(row_id = record_id AND table_name = ${kindOf(type).table.name}) DESC, max(rowid) DESC`,
    pick(importChanges, 'recordId'),
  );
  return records.map(({ recordId }) => recordId);
}

async function undoRecords(shop: ShopWriter, job: Import, recordIds: readonly string[]): Promise<void> {
  const changes = await shop.tx.all(
    sql`SELECT * FROM ${importChanges} WHERE import_id = ${job.id} AND record_id IN ${recordIds} ORDER BY rowid DESC`,
    importChanges,
  );
  const main = kindOf(job.type).table.name;
  const records = [...groupBy(changes, ({ recordId }) => recordId)].map(([id, own]) => ({
    id,
    changes: own,
    isNew: own.some(({ rowId, before }) => rowId === id && before === null),
  }));
  const counts = { reverted: 0, kept: 0 };
  const left: string[] = [];
  const placeOf = (name: string) => syncedTableNamed(name)!.sync.order;
  // Repairs are removed before their customers, because a customer with repairs is kept.
  const byTable = [...groupBy(records, ({ id, changes: own }) => tableOfRecord(id, own, main))].sort(
    ([a], [b]) => placeOf(b) - placeOf(a),
  );
  for (const [table, alike] of byTable) {
    const stays = await changedSince(shop, alike);
    for (const id of await usedSince(shop, job.id, table, alike)) stays.add(id);
    left.push(...stays);
    for (const record of alike) {
      if (!stays.has(record.id)) await revert(shop, job, record);
      if (table === main) counts[stays.has(record.id) ? 'kept' : 'reverted']++;
    }
  }
  const totals = totalsOf(
    (await shop.tx.first(sql`SELECT * FROM ${imports} WHERE id = ${job.id}`, imports))!,
  );
  const { reverted = 0, kept = 0 } = totals;
  const done = { ...totals, reverted: reverted + counts.reverted, kept: kept + counts.kept };
  await shop.tx.batch([
    sql`DELETE FROM ${importChanges} WHERE import_id = ${job.id} AND record_id IN ${left}`,
    update(importChanges, { isUndone: true }, sql`import_id = ${job.id} AND record_id IN ${recordIds}`),
    update(imports, { totals: JSON.stringify(done) }, sql`id = ${job.id}`),
  ]);
}

/** The records that somebody has changed or deleted since the import. */
async function changedSince(shop: ShopWriter, records: readonly ImportedRecord[]): Promise<Set<string>> {
  const changed = new Set<string>();
  const changes = records.flatMap((record) => record.changes);
  for (const [name, alike] of groupBy(changes, ({ tableName }) => tableName)) {
    const table = syncedTableNamed(name)!;
    const rows = await readRows(
      shop,
      table,
      alike.map(({ rowId }) => rowId),
    );
    for (const { recordId, rowId, rowHash } of alike) {
      const row = rows.get(rowId);
      if (!row || hashOfRow(table, row) !== rowHash) changed.add(recordId);
    }
  }
  return changed;
}

/** The columns that refer to the records of each table. */
const references: Readonly<Record<string, readonly string[]>> = {
  customers: ['customerId', 'mergedIntoId'],
  parts: ['partId'],
  part_categories: ['partCategoryId', 'parentId'],
  suppliers: ['supplierId'],
  device_categories: ['deviceCategoryId'],
  cases: ['caseId', 'relatedCaseId'],
};

/**
 * The records that somebody has used since. For a record that existed before the import, only uses of what the import
 * added count: imported pieces that were sold cannot be undone.
 */
async function usedSince(
  shop: ShopWriter,
  importId: string,
  rootName: string,
  records: readonly ImportedRecord[],
): Promise<string[]> {
  const used: string[] = [];
  for (const table of syncedTables) {
    for (const field of references[rootName] ?? []) {
      const column = table.columns[field];
      const asked = records.filter(({ isNew, changes }) => isNew || changes.some(isIn(table)));
      if (!column || asked.length === 0) continue;
      const owner = new Sql(`other.${sqlName(field, column)}`);
      const ids = asked.map(({ id }) => id);
      const made = asked.filter(({ isNew }) => isNew).map(({ id }) => id);
      // Reminders that the server queued by itself do not count as use.
      const counts = table === messages ? sql`other.status <> 'queued'` : sql`1`;
      const found = await shop.tx.all(
        sql`SELECT DISTINCT ${owner} AS id FROM ${table} other
            WHERE ${owner} IN ${ids} AND ${liveRowsOf(shop.tenantId, 'other')} AND ${counts}
              AND (${owner} IN ${made} OR other.sync_version > (
                SELECT max(version) FROM ${importChanges} WHERE import_id = ${importId} AND record_id = ${owner}))
              AND NOT EXISTS (
                SELECT 1 FROM ${importChanges}
                WHERE import_id = ${importId} AND record_id = ${owner} AND row_id = other.id)`,
        { id: uuid() },
      );
      used.push(...found.map(({ id }) => id));
    }
  }
  return used;
}

function isIn({ name }: SyncedTable): (change: Change) => boolean {
  return ({ tableName, before }) => tableName === name && before === null;
}

async function revert(
  shop: ShopWriter,
  { deviceId }: Import,
  { id, changes }: ImportedRecord,
): Promise<void> {
  for (const { tableName, rowId, before } of changes) {
    const table = syncedTableNamed(tableName)!;
    if (before !== null) await shop.update(table, rowId, readObject(before) as PartialRow<SyncedTable>);
    else await shop.delete(table, rowId);
    if (table === paymentAllocations) await noteShare(shop, rowId, deviceId);
  }
  for (const reminder of await shop.find(messages, sql`case_id = ${id} AND status = 'queued'`)) {
    await shop.delete(messages, reminder.id);
  }
}
