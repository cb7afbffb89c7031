import { readObject } from '#core/data/json.ts';
import type { Database, Transaction } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { buildsOn, type OutboxOperation, troubledStates } from '../outbox.ts';
import { addReshapeTables } from '../pull/reshape-tables.ts';
import { applyPushResults, markRow, takeServerRow } from '../push/apply-results.ts';
import { readStanding } from '../row-standing.ts';
import { nothingIfUnknown, type SyncApi } from '../sync-api.ts';
import type { WireRow } from '../wire.ts';
import type { IssueAction } from './issue-actions.ts';

interface IssueContext {
  readonly database: Database;
  readonly api: SyncApi;
  readonly now: () => number;
  /** Sends what may travel now, and fetches what the server has. */
  readonly sync: () => Promise<void>;
}

/** The server took the answer to a refused change, and did not say what became of it. */
export class RetryNotApplied extends Error {
  override name = 'RetryNotApplied';
  constructor() {
    super('the server returned no retry_result');
  }
}

/**
 * Settles a change that the server did not take. The server is told first: without an answer nothing changes here.
 * Returns whether it is settled: what is tried again can be refused again.
 *
 *     const isSettled = await resolveIssue(context, operation, 'retry');
 */
export async function resolveIssue(
  context: IssueContext,
  operation: OutboxOperation,
  action: IssueAction,
): Promise<boolean> {
  const { database, now, sync } = context;
  if (operation.state === 'blocked') {
    await database.transaction((tx) => settle(tx, operation, 'discarded', now()));
    return true;
  }
  if (action === 'retry') await retry(context, operation);
  else await takeServerVersion(context, operation, action);
  await sync();
  const refused = sql`${outboxOps} WHERE op_id = ${operation.opId} AND state IN ${troubledStates}`;
  return (await countRows(database, refused)) === 0;
}

async function takeServerVersion(
  { database, api, now }: IssueContext,
  operation: OutboxOperation,
  action: 'keepServer' | 'discard',
): Promise<void> {
  const { opId, op, entity, entityId } = operation;
  const record = readObject(operation.serverRecord) as WireRow;
  const mayBeListed = op === 'update' || op === 'transition';
  const row =
    record.id === entityId ? record : mayBeListed ? await api.findIssueServerRow(opId, entity) : undefined;
  const resolution = action === 'discard' ? 'discard' : 'keep_server';
  const answer = await api.resolveIssue(opId, { resolution }).catch(nothingIfUnknown);
  const table = syncedTableNamed(entity);
  await database.transaction(async (tx) => {
    if (table && row) {
      // What was pulled since the refusal is newer than what came with it.
      const here = await readStanding(tx, table, sql`id = ${entityId}`);
      const isOutdated = here !== undefined && Number(row.sync_version) < here.syncVersion;
      if (!isOutdated) await takeServerRow(tx, table, row);
    } else if (table && op === 'create' && !answer)
      await tx.run(sql`DELETE FROM ${table} WHERE id = ${entityId}`);
    // What the server has instead is not known here: the values that it refused must not pass for its own.
    else if (table && op !== 'create') await addReshapeTables(tx, [entity]);
    await settle(tx, operation, 'resolved', now());
  });
}

async function retry({ database, api, now }: IssueContext, operation: OutboxOperation): Promise<void> {
  const { opId, op, entity, entityId } = operation;
  const table = syncedTableNamed(entity);
  const row = table && (await readStanding(database, table, sql`id = ${entityId}`));
  const from = op === 'transition' && row ? { from: row.status } : undefined;
  const meta = operation.meta || from ? { ...readObject(operation.meta), ...from } : undefined;
  const baseVersion = op === 'create' ? undefined : (row?.syncVersion ?? operation.baseVersion ?? undefined);
  const answer = await api
    .resolveIssue(opId, {
      resolution: 'retry',
      changes: readObject(operation.changes) as WireRow,
      ...(baseVersion !== undefined && { base_version: baseVersion }),
      ...(meta && { meta: meta as WireRow }),
    })
    .catch(nothingIfUnknown);
  const result = answer?.retryResult;
  if (answer && !result) throw new RetryNotApplied();
  await database.transaction(async (tx) => {
    if (result && result.state !== 'applied') {
      await applyPushResults(tx, [operation], { results: [{ ...result, opId }] }, now());
      return;
    }
    // An operation that the server never noted is sent like a new one.
    const state = answer ? 'resolved' : 'pending';
    await tx.batch([
      setState(operation, state, now()),
      sql`UPDATE ${outboxOps} SET state = 'pending', error_code = NULL, updated_at = ${now()}
          WHERE state = 'blocked' AND ${buildsOn([opId])}`,
      ...markRow(entity, entityId),
    ]);
  });
}

/** Ends an operation. What built on a row that will never be made ends with it. */
async function settle(
  tx: Transaction,
  operation: OutboxOperation,
  state: 'resolved' | 'discarded',
  now: number,
): Promise<void> {
  const { op, opId, entity, entityId } = operation;
  await tx.batch([setState(operation, state, now), ...markRow(entity, entityId)]);
  if (op !== 'create') return;
  const dependants = await tx.all(
    sql`SELECT * FROM ${outboxOps} WHERE state = 'blocked' AND ${buildsOn([opId])}`,
    outboxOps,
  );
  for (const dependant of dependants) {
    const table = syncedTableNamed(dependant.entity);
    if (table && dependant.op === 'create')
      await tx.run(sql`DELETE FROM ${table} WHERE id = ${dependant.entityId}`);
    await settle(tx, dependant, 'discarded', now);
  }
}

function setState({ opId }: OutboxOperation, state: 'resolved' | 'discarded' | 'pending', now: number): Sql {
  return sql`UPDATE ${outboxOps} SET state = ${state}, updated_at = ${now} WHERE op_id = ${opId}`;
}
