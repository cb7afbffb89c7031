import type { Transaction } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { dropWaitingFiles } from '../drop-waiting-files.ts';
import { guessedTables } from '../guessed-tables.ts';
import { buildsOn, isRefused, type OutboxOperation, untakenOfAction } from '../outbox.ts';
import { takeBackExpenses } from '../paid-ahead.ts';
import { addReshapeTables } from '../pull/reshape-tables.ts';
import { markRow, takeServerRow } from '../push/apply-results.ts';
import { releaseDependants } from '../push/block-dependants.ts';
import { readStanding } from '../row-standing.ts';
import type { WireRow } from '../wire.ts';

/** The server's rows, by the operation that changes them. */
type ServerRows = ReadonlyMap<string, WireRow | undefined>;

/**
 * Gives up an action that the server did not take, and what builds on rows that will never exist. The rows that it changed
 * take the server's values again.
 */
export async function dropAction(
  tx: Transaction,
  operations: readonly OutboxOperation[],
  serverRows: ServerRows,
  now: number,
): Promise<void> {
  await endAction(tx, operations, serverRows, now);
  await releaseDependants(tx, now);
}

async function endAction(
  tx: Transaction,
  operations: readonly OutboxOperation[],
  serverRows: ServerRows,
  now: number,
): Promise<void> {
  const states = operations.map((operation) => {
    const state = isRefused(operation) ? 'resolved' : 'discarded';
    return sql`UPDATE ${outboxOps} SET state = ${state}, updated_at = ${now} WHERE op_id = ${operation.opId}`;
  });
  await tx.batch(states);
  const neverMade = operations.filter(({ op, opId }) => op === 'create' && !serverRows.get(opId));
  const gone = new Set(neverMade.map(({ entityId }) => entityId));
  for (const operation of operations) {
    const { opId, entity, entityId } = operation;
    const table = syncedTableNamed(entity);
    const row = serverRows.get(opId);
    if (!table) continue;
    if (gone.has(entityId))
      await tx.run(sql`DELETE FROM ${table} WHERE id = ${entityId} AND sync_version = 0`);
    else if (row) await takeIfNewer(tx, table, row);
    // Without the server's row at hand, the table is fetched again: otherwise the refused values would stay here.
    else await addReshapeTables(tx, [entity]);
  }
  await takeBackExpenses(
    tx,
    operations.map(({ opId }) => opId),
  );
  await tx.batch([
    ...dropWaitingFiles([...gone]),
    ...operations.flatMap(({ entity, entityId }) => markRow(entity, entityId)),
  ]);
  // With a refusal the server also corrected what this device had worked out ahead. For an operation that was never sent
  // nobody did, so those tables are fetched again.
  if (!operations.every(isRefused)) {
    await addReshapeTables(
      tx,
      [...guessedTables, caseItems].map(({ name }) => name),
    );
  }
  const waitsForThem = sql`state IN ('pending', 'blocked') AND ${buildsOn(neverMade.map(({ opId }) => opId))}`;
  for (;;) {
    const waiting = await tx.first(sql`SELECT * FROM ${outboxOps} WHERE ${waitsForThem} LIMIT 1`, outboxOps);
    if (!waiting) return;
    await endAction(tx, await untakenOfAction(tx, waiting), new Map(), now);
  }
}

/** Takes the row that came with a refusal, unless a later pull has brought a newer one. */
async function takeIfNewer(tx: Transaction, table: SyncedTable, row: WireRow): Promise<void> {
  const here = await readStanding(tx, table, sql`id = ${String(row.id)}`);
  const isOutdated = here !== undefined && Number(row.sync_version) < here.syncVersion;
  if (!isOutdated) await takeServerRow(tx, table, row);
}
