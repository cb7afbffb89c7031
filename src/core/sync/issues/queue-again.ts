import { isJsonObject, readObject } from '#core/data/json.ts';
import { newId } from '#core/data/new-id.ts';
import type { Reader, Transaction } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { update } from '#core/db/write.ts';
import type { OutboxOperation } from '../outbox.ts';
import { releaseDependants } from '../push/block-dependants.ts';
import { readStanding } from '../row-standing.ts';
import type { SyncClock } from '../sync-clock.ts';
import { type WireRow, wireValues } from '../wire.ts';
import { showAgain } from './show-again.ts';

/**
 * Puts a refused action back in the queue as a new one, but in its old place, before what was done later. Returns the new ids
 * of its operations.
 */
export async function queueAgain(
  tx: Transaction,
  clock: SyncClock,
  operations: readonly OutboxOperation[],
): Promise<string[]> {
  const now = clock.now();
  const groupId = (await isBegun(tx, operations[0]!)) ? operations[0]!.groupId : newId(now);
  const ids: string[] = [];
  for (const operation of operations) {
    const { seq, opId: formerId, op, entity, clientTs, attempts } = operation;
    const opId = newId(now);
    const keepsDate = op === 'create' || op === 'delete' || entity === parts.name;
    const { baseVersion, meta } = await asOfNow(tx, operation);
    const renewed = update(
      outboxOps,
      {
        opId,
        groupId,
        baseVersion,
        meta: meta ? JSON.stringify(meta) : null,
        // A repeated change counts from now, so it wins over what others have written since. A row that was added or deleted keeps
        // its date, and so does what a delivery says of its part.
        clientTs: keepsDate ? clientTs : await clock.serverNow(tx),
        state: 'pending',
        attempts: attempts + 1,
        errorCode: null,
        errorDetail: null,
        serverRecord: null,
        serverVersion: null,
        updatedAt: now,
      },
      sql`seq = ${seq}`,
    );
    await tx.batch([
      renewed,
      update(outboxOps, { dependsOn: opId }, sql`depends_on = ${formerId}`),
      update(outboxOpParents, { opId }, sql`op_id = ${formerId}`),
      update(outboxOpParents, { parentOpId: opId }, sql`parent_op_id = ${formerId}`),
    ]);
    await showAgain(tx, operation);
    ids.push(opId);
  }
  await releaseDependants(tx, now);
  return ids;
}

/**
 * Whether the server already has the first part of an action that was too large to send at once. The rest must then keep its
 * group.
 */
async function isBegun(read: Reader, { groupId }: OutboxOperation): Promise<boolean> {
  return (await countRows(read, sql`${outboxOps} WHERE group_id = ${groupId} AND state = 'applied'`)) > 0;
}

interface Standing {
  readonly baseVersion: number | null;
  readonly meta: WireRow | undefined;
}

/** What goes with a change when it is sent again, brought up to date with its row. */
export async function asOfNow(
  read: Reader,
  { op, entity, entityId, errorCode, ...operation }: OutboxOperation,
): Promise<Standing> {
  const table = syncedTableNamed(entity);
  const row = table && (await readStanding(read, table, sql`id = ${entityId}`));
  const told = readObject(operation.meta) as WireRow;
  // Some moves are refused once, so that their author hears of something. Whoever tries again has read it.
  const heard = errorCode && { refused_for: errorCode };
  const from = op === 'transition' && row ? { from: row.status, ...heard } : undefined;
  const seen =
    row && isJsonObject(told.seen) ? { seen: await seenNow(read, table, entityId, told.seen) } : undefined;
  return {
    // New values keep the version that their author knew: what was written since is news to them.
    baseVersion: (op === 'transition' || op === 'delete' ? row?.syncVersion : null) ?? operation.baseVersion,
    meta: operation.meta || from ? { ...told, ...from, ...seen } : undefined,
  };
}

/** Whoever tries again has seen the present values on the page for refused actions. */
async function seenNow(read: Reader, table: SyncedTable, id: string, seen: object): Promise<WireRow> {
  const row = await read.first(sql`SELECT * FROM ${table} WHERE id = ${id}`, asStored(table));
  const standing = wireValues(table, row!);
  return Object.fromEntries(Object.keys(seen).map((name) => [name, standing[name] ?? null]));
}
