import { newId } from '#core/data/new-id.ts';
import type { Reader, Writer } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { type Operation, pick, type Row } from '#core/db/table.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { insert } from '#core/db/write.ts';
import type { WireRow } from './wire.ts';

// The queue of local changes that the server has not accepted yet, in the order they were made.

export type OutboxState =
  'pending' | 'in_flight' | 'applied' | 'rejected' | 'conflict' | 'blocked' | 'discarded' | 'resolved';

export type OutboxOperation = Row<typeof outboxOps>;

/** The server has not heard of the operation, or has not answered yet. */
export const unansweredStates = ['pending', 'in_flight'] as const;
/** The operation may still reach the server. */
export const openStates = ['pending', 'in_flight', 'blocked'] as const;
/** Somebody has to look at the operation. */
export const troubledStates = ['rejected', 'conflict', 'blocked'] as const;
/** The server has not done it, and it is not on its way. */
const untakenStates = [...troubledStates, 'pending'] as const;
/** The operation is over. */
export const endedStates = ['applied', 'resolved', 'discarded'] as const;
/** Work that would be lost with this device. */
export const unsyncedStates = ['pending', 'in_flight', 'blocked', 'rejected', 'conflict'] as const;

export interface NewOperation {
  readonly entity: string;
  readonly entityId: string;
  readonly op: Operation;
  readonly changes: WireRow;
  readonly userId: string;
  readonly meta?: WireRow | undefined;
  readonly groupId?: string | undefined;
  readonly baseVersion?: number | undefined;
  /** The operations that the server must accept first. */
  readonly parents?: readonly string[];
  /** When the operation was made: by the server's clock here, by this device's below. */
  readonly serverTime: number;
  readonly now: number;
}

/** Whether the server has refused the operation. A blocked one was never sent. */
export function isRefused({ state }: Pick<OutboxOperation, 'state'>): boolean {
  return state === 'rejected' || state === 'conflict';
}

/** Whether the server is still missing changes of this device. Its answers would be outdated: sync before asking. */
export async function hasUnsentChanges(read: Reader): Promise<boolean> {
  const waiting = sql`SELECT seq FROM ${outboxOps} WHERE state IN ${unansweredStates} LIMIT 1`;
  return (await read.first(waiting, pick(outboxOps, 'seq'))) !== undefined;
}

/** Queues the operation and returns its id. Where it creates a row, `row` inserts that in the same call to the database. */
export async function enqueue(write: Writer, operation: NewOperation, row?: Sql): Promise<string> {
  const opId = newId(operation.now);
  const parents = operation.parents ?? [];
  await write.batch([
    ...(row ? [row] : []),
    insert(outboxOps, {
      opId,
      entity: operation.entity,
      entityId: operation.entityId,
      op: operation.op,
      changes: JSON.stringify(operation.changes),
      meta: operation.meta ? JSON.stringify(operation.meta) : null,
      groupId: operation.groupId ?? null,
      baseVersion: operation.baseVersion ?? null,
      clientTs: operation.serverTime,
      userId: operation.userId,
      state: 'pending',
      dependsOn: parents[0] ?? null,
      createdAt: operation.now,
      updatedAt: operation.now,
    }),
    ...parents.map((parentOpId) => insert(outboxOpParents, { opId, parentOpId })),
  ]);
  return opId;
}

/**
 * The operations of one action that the server has not taken, in order: they are sent, tried again and dropped together. An
 * operation without a group is an action of its own.
 */
export function untakenOfAction(
  read: Reader,
  { opId, groupId }: Pick<OutboxOperation, 'opId' | 'groupId'>,
): Promise<OutboxOperation[]> {
  const itsAction = groupId === null ? sql`op_id = ${opId}` : sql`group_id = ${groupId}`;
  return read.all(
    sql`SELECT * FROM ${outboxOps} WHERE ${itsAction} AND state IN ${untakenStates} ORDER BY seq`,
    outboxOps,
  );
}

/** A row's operations that may still reach the server, oldest first. Ids are unique across tables. */
export function openOperationsOf(read: Reader, entityId: string): Promise<OutboxOperation[]> {
  return read.all(
    sql`SELECT * FROM ${outboxOps} WHERE entity_id = ${entityId} AND state IN ${openStates} ORDER BY seq`,
    outboxOps,
  );
}

/** The operations that create one of these rows and have not reached the server, newest first. */
export function openCreatesOf(read: Reader, entityIds: readonly string[]): Promise<OutboxOperation[]> {
  return read.all(
    sql`SELECT * FROM ${outboxOps}
        WHERE entity_id IN ${entityIds} AND op = 'create' AND state IN ${openStates} ORDER BY seq DESC`,
    outboxOps,
  );
}

/** Chooses the operations that cannot be sent before these: ``sql`SELECT * FROM ${outboxOps} WHERE ${buildsOn([opId])}` ``. */
export function buildsOn(opIds: readonly string[] | Sql): Sql {
  return sql`op_id IN (SELECT op_id FROM ${outboxOpParents} WHERE parent_op_id IN ${opIds})`;
}

/** The number of the latest operation that this device ever queued, even if it is deleted by now; 0 before the first. */
export async function latestOperation(read: Reader): Promise<number> {
  // `sqlite_sequence` remembers it. The query names the queue as well, so that live queries notice new operations.
  const latest = sql`SELECT max(coalesce((SELECT max(seq) FROM ${outboxOps}), 0),
    coalesce((SELECT seq FROM sqlite_sequence WHERE name = ${outboxOps.name}), 0)) AS seq`;
  return (await read.first(latest, pick(outboxOps, 'seq')))!.seq;
}

/**
 * Closes the waiting operations to further changes, as a backup has a copy of them that another device may send too. Later
 * changes of the same rows become operations of their own.
 */
export function closeWaiting(write: Writer): Promise<number> {
  return write.run(sql`UPDATE ${outboxOps} SET attempts = attempts + 1 WHERE state IN ${openStates}`);
}

/** Puts operations whose answer never came back in the queue. Call it between two passes, when nothing is on its way. */
export function recoverInFlight(write: Writer): Promise<number> {
  return write.run(
    sql`UPDATE ${outboxOps} SET state = 'pending', attempts = attempts + 1 WHERE state = 'in_flight'`,
  );
}
