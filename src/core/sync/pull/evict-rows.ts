/*
 * Deletes evicted rows and, table by table, the rows below them, which it finds through the parent
 * that a table's sync scope names. Chunks of ids wait in a list; handling one may add chunks of
 * its children, and the work ends when the list is empty.
 */
import { uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { syncedTableNamed, syncedTables } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type SyncedTable, sqlName } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';

const CHUNK = 500;

/** Removes rows that this device may no longer have, with everything that belongs to them. */
export async function evictRows(
  tx: Transaction,
  idsByTable: Readonly<Record<string, readonly string[]>>,
  protectedIds: ReadonlySet<string>,
): Promise<void> {
  const waiting: { table: SyncedTable; ids: string[] }[] = [];
  const add = (table: SyncedTable, ids: readonly string[]) => {
    // Applies to children as well: a protected row stays even if its parent goes, and nothing is
    // looked up beneath it.
    const leaving = ids.filter((id) => !protectedIds.has(id));
    // Keeps the id lists of the statements short: 1200 ids become chunks of 500, 500 and 200.
    for (let start = 0; start < leaving.length; start += CHUNK) {
      waiting.push({ table, ids: leaving.slice(start, start + CHUNK) });
    }
  };
  for (const [name, ids] of Object.entries(idsByTable)) {
    const table = syncedTableNamed(name);
    if (table) add(table, ids);
  }

  for (let next = waiting.pop(); next; next = waiting.pop()) {
    const { table, ids } = next;
    for (const child of syncedTables) {
      const { scope } = child.sync;
      if (typeof scope !== 'object' || scope.parent !== table.name) continue;
      const parentColumn = new Sql(`"${sqlName(scope.via)}"`);
      const children = await tx.all(sql`SELECT id FROM ${child} WHERE ${parentColumn} IN ${ids}`, {
        id: uuid(),
      });
      add(
        child,
        children.map(({ id }) => id),
      );
    }
    await tx.run(sql`DELETE FROM ${table} WHERE id IN ${ids}`);
    // Operations in other states stay in the outbox, even though their row is gone.
    await tx.run(sql`DELETE FROM ${outboxOps} WHERE state = 'applied' AND entity_id IN ${ids}`);
  }
}
