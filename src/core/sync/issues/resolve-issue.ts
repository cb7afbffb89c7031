import { nothingIfUnknown } from '#core/api/api-error.ts';
import { readObject } from '#core/data/json.ts';
import type { Database } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { isRefused, type OutboxOperation, troubledStates, untakenOfAction } from '../outbox.ts';
import { reshapeSettledTables } from '../pull/reshape-tables.ts';
import { applyPushResults, markRow } from '../push/apply-results.ts';
import { buildOnRefused, releaseDependants } from '../push/block-dependants.ts';
import type { SyncApi } from '../sync-api.ts';
import type { SyncClock } from '../sync-clock.ts';
import type { WireRow } from '../wire.ts';
import { dropAction } from './drop-action.ts';
import type { IssueAction } from './issue-actions.ts';
import { asOfNow, queueAgain } from './queue-again.ts';

interface IssueContext {
  readonly database: Database;
  readonly api: SyncApi;
  readonly clock: SyncClock;
  /** Sends what is waiting, and fetches what has changed. */
  readonly sync: () => Promise<void>;
}

/** The server accepted the retry of a change, but did not say how it went. */
class RetryNotApplied extends Error {
  override name = 'RetryNotApplied';
  constructor() {
    super('the server returned no retry_result');
  }
}

/**
 * Settles a refused action, given any of its operations: all of it is tried again, or dropped. The server is told first, so
 * without an answer nothing changes here. Returns whether that settled it, as a retry can be refused again.
 *
 *     const isSettled = await resolveIssue(context, operation, 'retry');
 */
export async function resolveIssue(
  context: IssueContext,
  operation: OutboxOperation,
  action: IssueAction,
): Promise<boolean> {
  const { database, clock, sync } = context;
  const operations = await untakenOfAction(database, operation);
  if (!operations.some(isRefused)) {
    await database.transaction((tx) => dropAction(tx, operations, new Map(), clock.now()));
    await reshapeSettledTables(database);
    void sync();
    return true;
  }
  if (action === 'retry') {
    const opIds = operations.map(({ opId }) => opId);
    if (await buildOnRefused(database, opIds)) return false;
  }
  const tried =
    action !== 'retry'
      ? await drop(context, operations)
      : operations.length === 1
        ? await retry(context, operations[0]!)
        : await retryTogether(context, operations);
  await reshapeSettledTables(database);
  await sync();
  const refused = sql`${outboxOps} WHERE op_id IN ${tried} AND state IN ${troubledStates}`;
  return (await countRows(database, refused)) === 0;
}

async function drop(context: IssueContext, operations: readonly OutboxOperation[]): Promise<string[]> {
  const { database, api, clock } = context;
  const rows = new Map<string, WireRow | undefined>();
  for (const operation of operations.filter(isRefused))
    rows.set(operation.opId, await serverRow(api, operation));
  await tellSettled(api, operations);
  await database.transaction((tx) => dropAction(tx, operations, rows, clock.now()));
  return [];
}

async function serverRow(
  api: SyncApi,
  { opId, op, entity, entityId, serverRecord }: OutboxOperation,
): Promise<WireRow | undefined> {
  const record = readObject(serverRecord) as WireRow;
  if (record.id === entityId) return record;
  return op === 'update' || op === 'transition' ? api.findIssueServerRow(opId, entity) : undefined;
}

/** Tells the server that its refusals are dealt with, so that it no longer lists them. */
async function tellSettled(api: SyncApi, operations: readonly OutboxOperation[]): Promise<void> {
  for (const { opId, op, state } of operations.filter(isRefused)) {
    const resolution = state === 'rejected' && op === 'create' ? 'discard' : 'keep_server';
    await api.resolveIssue(opId, { resolution }).catch(nothingIfUnknown);
  }
}

/** The server tries a single operation again by itself, and answers with the result. */
async function retry({ database, api, clock }: IssueContext, operation: OutboxOperation): Promise<string[]> {
  const { opId } = operation;
  const { baseVersion, meta } = await asOfNow(database, operation);
  const answer = await api
    .resolveIssue(opId, {
      resolution: 'retry',
      changes: readObject(operation.changes) as WireRow,
      ...(baseVersion !== null && { base_version: baseVersion }),
      ...(meta && { meta }),
    })
    .catch(nothingIfUnknown);
  const result = answer?.retryResult;
  if (answer && !result) throw new RetryNotApplied();
  const now = clock.now();
  await database.transaction(async (tx) => {
    if (result && result.state !== 'applied') {
      await applyPushResults(tx, [operation], { results: [{ ...result, opId }] }, now);
      return;
    }
    // The server has no record of the operation, so it is sent like a new one.
    const state = answer ? 'resolved' : 'pending';
    await tx.run(sql`UPDATE ${outboxOps} SET state = ${state}, updated_at = ${now} WHERE op_id = ${opId}`);
    await tx.batch(markRow(operation.entity, operation.entityId));
    await releaseDependants(tx, now);
  });
  return [opId];
}

/**
 * The server cannot retry several operations at once, but it takes a new action whole or not at all. So the old operations are
 * settled there, and queued here as a new action.
 */
async function retryTogether(
  { database, api, clock }: IssueContext,
  operations: readonly OutboxOperation[],
): Promise<string[]> {
  await tellSettled(api, operations);
  return database.transaction((tx) => queueAgain(tx, clock, operations));
}
