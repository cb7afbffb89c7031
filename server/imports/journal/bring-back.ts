import { groupBy } from '#core/data/group-by.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow, SyncedTable } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { update } from '#core/db/write.ts';
import { referencesIn } from '#core/sync/wire.ts';
import { noteShare } from '../../rules/money/known-shares.ts';
import { importChanges, imports } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../../sync/operation.ts';
import { totalsOf } from '../import-jobs.ts';
import { kindOf } from '../kinds.ts';
import { readRows } from './keep-changes.ts';

/**
 * A device without a connection goes on with what an import brought, and hears only later that it was undone. What it did
 * counts: a customer who has a repair by then, or a part that was sold, comes back. Returns whether anything did.
 */
export async function bringBackUsed(
  shop: ShopWriter,
  { entity, entity_id, op, changes }: PushOperation,
): Promise<boolean> {
  const table = syncedTableNamed(entity);
  return (
    table !== undefined && op !== 'delete' && bringBack(shop, [entity_id, ...referencesIn(table, changes)])
  );
}

async function bringBack(shop: ShopWriter, rowIds: readonly string[]): Promise<boolean> {
  const undone = await shop.tx.all(
    sql`SELECT * FROM ${importChanges} WHERE is_undone AND before IS NULL AND (import_id, record_id) IN (
          SELECT import_id, record_id FROM ${importChanges} WHERE is_undone AND before IS NULL AND row_id IN ${rowIds})`,
    importChanges,
  );
  if (undone.length === 0) return false;
  const belongsTo: string[] = [];
  for (const [name, changes] of groupBy(undone, ({ tableName }) => tableName)) {
    const table = syncedTableNamed(name)!;
    const ids = changes.map(({ rowId }) => rowId);
    for (const id of ids) {
      await shop.update(table, id, { deletedAt: null } as PartialRow<SyncedTable>);
      if (table === paymentAllocations) await noteShare(shop, id);
    }
    for (const row of (await readRows(shop, table, ids)).values()) {
      for (const [field, { kind }] of Object.entries(table.columns)) {
        if (kind === 'uuid' && row[field]) belongsTo.push(String(row[field]));
      }
    }
  }
  for (const [importId, changes] of groupBy(undone, (change) => change.importId)) {
    const records = new Set(changes.map(({ recordId }) => recordId));
    await shop.tx.run(
      sql`DELETE FROM ${importChanges} WHERE import_id = ${importId} AND record_id IN ${[...records]}`,
    );
    const job = (await shop.tx.first(sql`SELECT * FROM ${imports} WHERE id = ${importId}`, imports))!;
    const main = kindOf(job.type).table.name;
    const count = changes.filter(
      ({ rowId, recordId, tableName }) => rowId === recordId && tableName === main,
    );
    const { reverted = 0, kept = 0 } = totalsOf(job);
    const totals = { ...totalsOf(job), reverted: reverted - count.length, kept: kept + count.length };
    await shop.tx.run(update(imports, { totals: JSON.stringify(totals) }, sql`id = ${importId}`));
  }
  // A repair comes back with its customer.
  await bringBack(shop, belongsTo);
  return true;
}
