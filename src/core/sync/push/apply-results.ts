import { integer } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { tableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable, Table } from '#core/db/table.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { OutboxOperation } from '../outbox.ts';
import { pendingLocalFields } from '../pending-fields.ts';
import { storeColumns, storeRow } from '../pull/pulled-rows.ts';
import type { PushAnswer, PushResult } from '../sync-api.ts';
import type { WireRow } from '../wire.ts';

/** How long accepted operations are kept. */
const RETENTION_MS = 7 * 24 * 60 * 60 * 1000;

/** Notes what became of each operation, and brings its row to what the server holds. Answers how many were settled. */
export async function applyPushResults(
  tx: Transaction,
  batch: readonly OutboxOperation[],
  { results }: PushAnswer,
  now: number,
): Promise<number> {
  const byId = new Map(results.map((result) => [result.opId, result]));
  const unanswered = batch.filter(({ opId }) => !byId.has(opId));
  for (const operation of batch) {
    const result = byId.get(operation.opId);
    if (result) await applyPushResult(tx, operation, result, now);
  }
  await putBack(tx, unanswered, now);
  await tx.batch([
    sql`DELETE FROM ${outboxOps} WHERE state = 'applied' AND updated_at < ${now - RETENTION_MS}`,
    sql`DELETE FROM ${outboxOpParents} WHERE op_id NOT IN (SELECT op_id FROM ${outboxOps})`,
  ]);
  return batch.length - unanswered.length;
}

export async function applyPushResult(
  tx: Transaction,
  { opId, op, entity, entityId }: Pick<OutboxOperation, 'opId' | 'op' | 'entity' | 'entityId'>,
  result: PushResult,
  now: number,
): Promise<void> {
  const { state, code, detail, serverRow, serverValues, syncVersion } = result;
  const record = serverRow ?? serverValues;
  await tx.run(
    sql`UPDATE ${outboxOps} SET state = ${state}, error_code = ${code ?? null}, error_detail = ${detail ?? null},
          server_record = ${record ? JSON.stringify(record) : null}, server_version = ${syncVersion ?? null}, updated_at = ${now}
        WHERE op_id = ${opId}`,
  );
  const table = tableNamed(entity);
  if (!isSynced(table)) return;
  await takeServerValues(
    tx,
    table,
    entityId,
    serverRow?.id === entityId ? serverRow : undefined,
    serverValues,
  );
  if (state === 'rejected' && op === 'create' && !serverRow) {
    // The server never had it, and never will.
    await tx.run(sql`DELETE FROM ${table} WHERE id = ${entityId}`);
  } else {
    await refreshRowMarks(tx, table, entityId, state === 'applied' ? syncVersion : undefined);
  }
}

/** Shows on the row whether changes of it wait or were refused. */
export async function refreshRowMarks(
  tx: Transaction,
  table: SyncedTable,
  id: string,
  acceptedVersion?: number,
): Promise<void> {
  const counts = await tx.first(
    sql`SELECT COALESCE(SUM(state IN ('pending', 'in_flight', 'blocked')), 0) AS open,
               COALESCE(SUM(state IN ('rejected', 'conflict', 'blocked')), 0) AS refused
        FROM ${outboxOps} WHERE entity_id = ${id}`,
    { open: integer(), refused: integer() },
  );
  const dirty = (counts?.open ?? 0) > 0;
  const rejected = (counts?.refused ?? 0) > 0;
  const version = dirty ? 0 : (acceptedVersion ?? 0);
  await tx.run(
    sql`UPDATE ${table} SET _local_dirty = ${dirty}, _local_rejected = ${rejected},
          sync_version = MAX(sync_version, ${version}) WHERE id = ${id}`,
  );
}

/** Returns operations whose answer never came to the queue, in their old places. */
export async function putBack(
  tx: Transaction,
  batch: readonly OutboxOperation[],
  now: number,
): Promise<void> {
  await tx.batch(
    batch.map(
      ({ opId, attempts }) =>
        sql`UPDATE ${outboxOps} SET state = 'pending', attempts = ${attempts + 1}, updated_at = ${now}
            WHERE op_id = ${opId} AND state = 'in_flight'`,
    ),
  );
}

async function takeServerValues(
  tx: Transaction,
  table: SyncedTable,
  id: string,
  row: WireRow | undefined,
  values: WireRow | undefined,
): Promise<void> {
  const given = row ?? values;
  if (!given) return;
  const pending = (await pendingLocalFields(tx, id)).get(id) ?? new Set();
  if (row && pending.size === 0) {
    await tx.run(storeRow(table, row));
    return;
  }
  const statement = storeColumns(
    table,
    id,
    Object.fromEntries(Object.entries(given).filter(([name]) => !pending.has(name))),
  );
  const changed = statement ? await tx.run(statement) : 1;
  if (row && changed === 0) await tx.run(storeRow(table, row));
}

function isSynced(table: Table | undefined): table is SyncedTable {
  return table?.sync !== undefined;
}
