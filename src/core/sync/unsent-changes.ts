import { integer } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { update } from '#core/db/write.ts';
import { dropWaitingFiles } from './drop-waiting-files.ts';
import { buildsOn, openCreatesOf, openOperationsOf, openStates } from './outbox.ts';
import type { SyncClock } from './sync-clock.ts';
import { referencesIn, type WireRow } from './wire.ts';

// Changes that were never sent can still be merged with later ones, or withdrawn.

interface Edit {
  readonly table: SyncedTable;
  readonly id: string;
  readonly changes: WireRow;
  readonly userId: string;
  readonly meta: WireRow | undefined;
  /** The version of the row that the author saw. */
  readonly baseVersion: number;
}

/** Merges an update into the row's last operation, if that was never sent. */
export async function joinUnsent(tx: Transaction, clock: SyncClock, edit: Edit): Promise<boolean> {
  const { table, id, changes, userId, meta, baseVersion } = edit;
  if (['appendOnly', 'createOnly', 'createDelete'].includes(table.sync.policy)) return false;
  const last = (await openOperationsOf(tx, id)).at(-1);
  const untouched =
    last?.state === 'pending' &&
    last.attempts === 0 &&
    last.userId === userId &&
    last.groupId === null &&
    last.meta === (meta ? JSON.stringify(meta) : null) &&
    // Otherwise somebody else has changed the row in between, and only the author of the later change saw that.
    (last.op === 'create' || (last.op === 'update' && last.baseVersion === baseVersion));
  if (!untouched) return false;
  // Merged, the change would be sent before the creation of a row that it points to.
  const created = await openCreatesOf(tx, referencesIn(table, changes));
  if (created.some(({ seq }) => seq > last.seq)) return false;
  const merged = { ...(JSON.parse(last.changes) as WireRow), ...changes };
  const joined = {
    changes: JSON.stringify(merged),
    clientTs: await clock.serverNow(tx),
    updatedAt: clock.now(),
  };
  await tx.run(update(outboxOps, joined, sql`seq = ${last.seq}`));
  return true;
}

/** Deletes a row that never left this device, together with its operations, unless other unsent changes build on it. */
export async function withdrawUnsent(tx: Transaction, table: SyncedTable, id: string): Promise<boolean> {
  const operations = await openOperationsOf(tx, id);
  if (operations[0]?.op !== 'create') return false;
  if (operations.some(({ state, attempts }) => state !== 'pending' || attempts > 0)) return false;
  const opIds = operations.map(({ opId }) => opId);
  const dependant = await tx.first(
    sql`SELECT seq FROM ${outboxOps}
        WHERE state IN ${openStates} AND op_id NOT IN ${opIds} AND ${buildsOn(opIds)}`,
    { seq: integer() },
  );
  if (dependant) return false;
  await tx.batch([
    sql`DELETE FROM ${outboxOps} WHERE op_id IN ${opIds}`,
    sql`DELETE FROM ${outboxOpParents} WHERE op_id IN ${opIds}`,
    sql`DELETE FROM ${table} WHERE id = ${id}`,
    ...dropWaitingFiles([id]),
  ]);
  return true;
}
