import type { ApiError } from '#core/api/api-error.ts';
import type { Transaction } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { DAY } from '#core/time/durations.ts';
import { guessedTables } from '../guessed-tables.ts';
import { endedStates, type OutboxOperation, openStates, troubledStates } from '../outbox.ts';
import { takeBackExpenses } from '../paid-ahead.ts';
import { pendingLocalFields } from '../pending-fields.ts';
import { readHidden } from '../pull/hidden-values.ts';
import { PulledRows } from '../pull/pulled-rows.ts';
import { addReshapeTables } from '../pull/reshape-tables.ts';
import type { PushAnswer, PushResult } from '../sync-messages.ts';
import type { WireRow } from '../wire.ts';

/** How long finished operations are kept. They can hold customers' personal data. */
const RETENTION_MS = 7 * DAY;

type Sent = Pick<OutboxOperation, 'opId' | 'op' | 'entity' | 'entityId'>;

/** Notes what became of each operation, and brings its row in line with the server. */
export async function applyPushResults(
  tx: Transaction,
  batch: readonly OutboxOperation[],
  { results }: PushAnswer,
  now: number,
): Promise<void> {
  const byId = new Map(results.map((result) => [result.opId, result]));
  const answered = batch.flatMap((operation) => {
    const result = byId.get(operation.opId);
    return result ? [{ operation, result }] : [];
  });
  const statements: Sql[] = [];
  for (const { operation, result } of answered) {
    statements.push(settled(operation, result, now));
    if (!result.serverRow && !result.serverValues) continue;
    // Written before the server's row is taken over, so that only values of operations still waiting are protected from it.
    await tx.batch(statements.splice(0));
    await takeServerData(tx, operation, result);
  }
  statements.push(...answered.flatMap(({ operation, result }) => rowAfter(operation, result)));
  await tx.batch(statements);
  // One that was settled elsewhere may have been taken after all. Then the next pull brings its expense.
  const untaken = answered.filter(({ result }) => result.state !== 'applied');
  await takeBackExpenses(
    tx,
    untaken.map(({ operation }) => operation.opId),
  );
  await fetchSettledRows(tx, answered);
  await putBack(tx, batch, now);
  await tx.batch([
    sql`DELETE FROM ${outboxOps} WHERE state IN ${endedStates} AND updated_at < ${now - RETENTION_MS}`,
    sql`DELETE FROM ${outboxOpParents} WHERE op_id NOT IN (SELECT op_id FROM ${outboxOps})`,
  ]);
}

/**
 * These operations came with a backup, and were settled on the device that made it. The server does not say what it has
 * instead, so the tables are fetched again.
 */
async function fetchSettledRows(
  tx: Transaction,
  answered: readonly { operation: OutboxOperation; result: PushResult }[],
): Promise<void> {
  const settled = answered.filter(({ result }) => result.state === 'resolved');
  if (settled.length === 0) return;
  const names = settled.map(({ operation }) => operation.entity);
  await addReshapeTables(tx, [...names, ...[...guessedTables, caseItems].map(({ name }) => name)]);
}

/** Returns operations that got no answer to their old places in the queue. */
export function putBack(tx: Transaction, batch: readonly OutboxOperation[], now: number): Promise<void> {
  return tx.batch(
    batch.map(
      ({ opId }) =>
        sql`UPDATE ${outboxOps} SET state = 'pending', attempts = attempts + 1, updated_at = ${now}
            WHERE op_id = ${opId} AND state = 'in_flight'`,
    ),
  );
}

/** Notes that the server refused a whole batch. The rows keep their values until somebody decides. */
export function refuse(
  tx: Transaction,
  batch: readonly OutboxOperation[],
  { code, body }: ApiError,
  now: number,
): Promise<void> {
  const statements = batch.map((operation) =>
    settled(operation, { opId: operation.opId, state: 'rejected', code, detail: body?.detail }, now),
  );
  return tx.batch([...statements, ...batch.flatMap(({ entity, entityId }) => markRow(entity, entityId))]);
}

function settled({ opId }: Sent, result: PushResult, now: number): Sql {
  const { state, code = null, detail = null, serverRow, serverValues, syncVersion = null } = result;
  const record = serverRow ?? serverValues;
  return sql`UPDATE ${outboxOps} SET state = ${state}, error_code = ${code}, error_detail = ${detail},
               server_record = ${record ? JSON.stringify(record) : null}, server_version = ${syncVersion}, updated_at = ${now}
             WHERE op_id = ${opId}`;
}

async function takeServerData(
  tx: Transaction,
  { entity, entityId }: Sent,
  { serverRow, serverValues }: PushResult,
): Promise<void> {
  const table = syncedTableNamed(entity);
  if (!table) return;
  if (serverRow?.id === entityId) await takeServerRow(tx, table, serverRow);
  else if (serverValues) await takeServerValues(tx, table, entityId, serverValues);
}

/** Brings a row in line with the server, except for values that wait to be sent. */
export async function takeServerRow(tx: Transaction, table: SyncedTable, row: WireRow): Promise<void> {
  const isHere = await takeServerValues(tx, table, String(row.id), row);
  if (!isHere) await tx.run(new PulledRows(table, await readHidden(tx)).store(row));
}

/** Returns whether the row is on this device. */
async function takeServerValues(
  tx: Transaction,
  table: SyncedTable,
  id: string,
  values: WireRow,
): Promise<boolean> {
  const [pending, isHidden] = await Promise.all([pendingLocalFields(tx, id), readHidden(tx)]);
  const free = Object.entries(values).filter(([name]) => !pending.get(id)?.has(name));
  const change = new PulledRows(table, isHidden).change(id, Object.fromEntries(free));
  return !change || (await tx.run(change)) > 0;
}

function rowAfter({ op, entity, entityId }: Sent, { state, serverRow, syncVersion }: PushResult): Sql[] {
  const table = syncedTableNamed(entity);
  // The server refused to create the row, so it exists nowhere else.
  if (table && state === 'rejected' && op === 'create' && !serverRow) {
    return [sql`DELETE FROM ${table} WHERE id = ${entityId}`];
  }
  // Only a new row takes the version in the answer. An older one may also have changes by others, which the next pull brings
  // with the version.
  const marked = markRow(entity, entityId, state === 'applied' && op === 'create' ? syncVersion : undefined);
  if (!table || state !== 'applied' || op !== 'delete' || !syncVersion) return marked;
  // One that is gone has nothing more to learn, and no answer from before may bring it back.
  return [
    ...marked,
    sql`UPDATE ${table} SET sync_version = MAX(sync_version, ${syncVersion})
        WHERE id = ${entityId} AND deleted_at IS NOT NULL`,
  ];
}

/** Marks whether the row has waiting or refused changes. Entities without a table have no row to mark. */
export function markRow(entity: string, id: string, acceptedVersion = 0): Sql[] {
  const table = syncedTableNamed(entity);
  if (!table) return [];
  const some = (states: readonly string[]) =>
    sql`EXISTS (SELECT 1 FROM ${outboxOps} WHERE entity_id = ${id} AND state IN ${states})`;
  const waits = some(openStates);
  return [
    sql`UPDATE ${table} SET _local_dirty = ${waits}, _local_rejected = ${some(troubledStates)},
          sync_version = CASE WHEN ${waits} THEN sync_version ELSE MAX(sync_version, ${acceptedVersion}) END
        WHERE id = ${id}`,
  ];
}
