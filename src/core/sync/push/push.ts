/*
 * Sends the queue to the server in rounds: one transaction selects a batch, the request runs
 * outside of it, and another transaction stores the answer. The loop ends when the selection is
 * empty, or with a throw when an error is not about the contents. A refusal of the contents sets
 * the limits for the next round instead, until a single action is left to blame. Each request also
 * reports the use of reserved reference numbers and gives the server a time to compare with.
 */
import { ApiError } from '#core/api/api-error.ts';
import { newId } from '#core/data/new-id.ts';
import type { Database } from '#core/db/database.ts';
import type { OutboxOperation } from '../outbox.ts';
import { markReported, usageToReport } from '../reference-numbers.ts';
import type { SyncApi } from '../sync-api.ts';
import type { SyncClock } from '../sync-clock.ts';
import type { PushOperation } from '../sync-messages.ts';
import { readStateNumber, writeState } from '../sync-state.ts';
import type { WireRow } from '../wire.ts';
import { applyPushResults, putBack, refuse } from './apply-results.ts';
import { actionsOf, MOST_OPERATIONS } from './choose-batch.ts';
import { selectBatch } from './select-batch.ts';

export interface PushContext {
  readonly database: Database;
  readonly api: SyncApi;
  readonly clock: SyncClock;
  readonly deviceId: () => Promise<string>;
  readonly appVersion: () => Promise<string | undefined>;
}

/**
 * Sends the queued operations, batch by batch. When the server refuses a whole batch, smaller ones find the action at fault,
 * and only that counts as refused.
 */
export async function push(context: PushContext): Promise<void> {
  const { database, clock } = context;
  const sender = {
    deviceId: await context.deviceId(),
    appVersion: await context.appVersion().catch(() => undefined),
  };
  // Both limits last for this run only. `most` goes back to the full size once a single action has
  // been dealt with, while `inParts` stays on after the first action that was too large.
  let most = MOST_OPERATIONS;
  let inParts = false;
  for (;;) {
    const batch = await database.transaction((tx) => selectBatch(tx, clock.now(), { most, inParts }));
    if (batch.length === 0) return;
    try {
      await pushBatch(context, batch, sender);
    } catch (error) {
      // With several actions in the batch nobody can tell which one is at fault, so blame needs a
      // batch of exactly one. A 413 gets one more chance, in parts, before the action counts as
      // refused.
      const isAlone = refusesContent(error) && actionsOf(batch).length === 1;
      const isTooLarge: boolean = isAlone && error.status === 413 && !inParts;
      const isCulprit = isAlone && !isTooLarge;
      await database.transaction((tx) =>
        isCulprit ? refuse(tx, batch, error, clock.now()) : putBack(tx, batch, clock.now()),
      );
      // Thrown only after the batch was put back, since selecting it had marked it as in flight.
      if (!refusesContent(error)) throw error;
      inParts ||= isTooLarge;
      // Several actions mean at least two operations, so the half is never 0. Ungrouped operations
      // shrink from 200 to 100, 50, 25, 12, 6, 3 and 1, which finds the culprit.
      most = isAlone ? MOST_OPERATIONS : Math.floor(batch.length / 2);
    }
  }
}

/** Whether the contents are at fault, so that sending them again later would fail too. */
function refusesContent(error: unknown): error is ApiError {
  // An error without a status counts as 0 and therefore not as a refusal of the contents.
  return error instanceof ApiError && [400, 413, 422].includes(error.status ?? 0);
}

async function pushBatch(
  { database, api, clock }: PushContext,
  batch: readonly OutboxOperation[],
  { deviceId, appVersion }: { deviceId: string; appVersion: string | undefined },
): Promise<void> {
  // Read once and marked below exactly as sent, so that numbers used during the request are left
  // for the next report.
  const reservations = await usageToReport(database);
  // The operations are dated by this clock as well. Unless it is known to be right, the server can tell by this how wrong their
  // times are.
  const clientTime = await clock.serverNow(database);
  const isConfirmed = await clock.isConfirmed(database);
  // Operations up to and including this `seq` are marked as coming from a backup: with 40 stored,
  // 40 is marked and 41 is not.
  const restored = (await readStateNumber(database, 'restored_seq')) ?? 0;
  const sentAt = clock.now();
  const answer = await api.push({
    batch_id: newId(sentAt),
    client_time: new Date(clientTime).toISOString(),
    ...(isConfirmed && { clock_confirmed: true }),
    ...(appVersion && { app_version: appVersion }),
    outbox_size: batch.length,
    ...(reservations.length > 0 && { reservations }),
    operations: batch.map((operation) => ({
      ...wireOperation(operation, deviceId),
      ...(operation.seq <= restored && { from_backup: true }),
    })),
  });
  // Taken before the transaction, so that the time spent on storing does not count as part of the
  // request when the clock learns from it.
  const receivedAt = clock.now();
  await database.transaction(async (tx) => {
    if (answer.serverTime !== undefined) await clock.learn(tx, answer.serverTime, sentAt, receivedAt);
    await markReported(tx, reservations);
    await writeState(tx, 'last_push_at', receivedAt);
    await applyPushResults(tx, batch, answer, receivedAt);
  });
}

function wireOperation(operation: OutboxOperation, deviceId: string): PushOperation {
  return {
    op_id: operation.opId,
    entity: operation.entity,
    entity_id: operation.entityId,
    op: operation.op,
    changes: JSON.parse(operation.changes) as WireRow,
    base_version: operation.baseVersion,
    client_ts: new Date(operation.clientTs).toISOString(),
    device_id: deviceId,
    user_id: operation.userId,
    meta: operation.meta === null ? null : (JSON.parse(operation.meta) as WireRow),
    group_id: operation.groupId,
  };
}
