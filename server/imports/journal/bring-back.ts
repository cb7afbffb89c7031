import { groupBy } from '#core/data/group-by.ts';
import { integer } from '#core/db/column.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import type { PartialRow, SyncedTable } from '#core/db/table.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { update } from '#core/db/write.ts';
import { referencesIn } from '#core/sync/wire.ts';
import { noteShare } from '../../rules/money/known-shares.ts';
import { importChanges, imports } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../../sync/operation.ts';
import { totalsOf } from '../import-jobs.ts';
import { kindOf } from '../kinds.ts';
import { readRows, tableOfRecord } from './keep-changes.ts';

/**
 * Restores records of an undone import that somebody still uses. A device without a connection may have taken in a
 * repair for an imported customer, or sold an imported part, before it heard that the import was undone. What somebody
 * deletes by hand never comes back. Returns whether anything was restored.
 */
export async function bringBackUsed(shop: ShopWriter, operation: PushOperation): Promise<boolean> {
  const { entity, entity_id, op, changes } = operation;
  const table = syncedTableNamed(entity);
  if (!table) return false;
  if (op === 'delete') {
    await shop.tx.run(
      sql`DELETE FROM ${importChanges} WHERE is_undone AND (row_id = ${entity_id} OR record_id = ${entity_id})`,
    );
    return false;
  }
  const rowIds = [entity_id, ...referencesIn(table, changes)];
  const soldOut = await partSoldOut(shop, operation);
  return bringBack(shop, sql`row_id IN ${rowIds} OR (record_id IS ${soldOut} AND table_name = ${entity})`);
}

/**
 * The part, if this movement takes more pieces than the stock has. Then the missing pieces came from the undone import.
 */
async function partSoldOut(
  { tx }: ShopWriter,
  { entity, changes: { part_id: id, qty } }: PushOperation,
): Promise<string | null> {
  if (entity !== stockMovements.name || typeof id !== 'string') return null;
  const stock = sql`SELECT coalesce(sum(qty), 0) AS left FROM ${standingMovements} WHERE part_id = ${id}`;
  const { left } = (await tx.first(stock, { left: integer() }))!;
  return left + Number(qty) < 0 ? id : null;
}

async function bringBack(shop: ShopWriter, used: Sql): Promise<boolean> {
  const undone = await shop.tx.all(
    sql`SELECT * FROM ${importChanges} WHERE is_undone AND before IS NULL AND (import_id, record_id) IN (
          SELECT import_id, record_id FROM ${importChanges} WHERE is_undone AND before IS NULL AND (${used}))`,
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
    const records = groupBy(changes, ({ recordId }) => recordId);
    await shop.tx.run(
      sql`DELETE FROM ${importChanges} WHERE import_id = ${importId} AND record_id IN ${[...records.keys()]}`,
    );
    const job = (await shop.tx.first(sql`SELECT * FROM ${imports} WHERE id = ${importId}`, imports))!;
    const main = kindOf(job.type).table.name;
    const back = [...records].filter(([id, own]) => tableOfRecord(id, own, main) === main).length;
    const { reverted = 0, kept = 0 } = totalsOf(job);
    const totals = { ...totalsOf(job), reverted: reverted - back, kept: kept + back };
    await shop.tx.run(update(imports, { totals: JSON.stringify(totals) }, sql`id = ${importId}`));
  }
  // Also restores what the records belong to, such as the customer of a repair.
  await bringBack(shop, sql`row_id IN ${belongsTo}`);
  return true;
}
