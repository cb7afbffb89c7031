import { groupBy } from '#core/data/group-by.ts';
import { readObject } from '#core/data/json.ts';
import type { Reader } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { type OutboxOperation, troubledStates } from '../outbox.ts';
import type { Writers } from '../rights/asked.ts';
import { mainOf, maySettle, type RefusedChange } from '../rights/may-settle.ts';
import { storedFields, type WireRow } from '../wire.ts';

/** The operations of one action that the server did not take, in order. */
export type UntakenAction = readonly OutboxOperation[];

/**
 * The actions that a member may settle on this shared device: their own, and those of colleagues that they could have done
 * themselves.
 */
export async function listActionsToSettle(
  read: Reader,
  viewer: Viewer,
  member: Writers,
): Promise<UntakenAction[]> {
  const operations = await read.all(
    sql`SELECT * FROM ${outboxOps} WHERE state IN ${troubledStates} ORDER BY seq`,
    outboxOps,
  );
  const actions = actionsAmong(operations);
  const areTheirs = await Promise.all(actions.map((action) => isTheirs(read, viewer, member, action)));
  return actions.filter((_, index) => areTheirs[index]);
}

/** Groups operations by action. An operation without a group is an action of its own. */
export function actionsAmong(operations: readonly OutboxOperation[]): OutboxOperation[][] {
  return [...groupBy(operations, ({ groupId, opId }) => groupId ?? opId).values()];
}

async function isTheirs(
  read: Reader,
  viewer: Viewer,
  member: Writers,
  action: UntakenAction,
): Promise<boolean> {
  const main = mainOf(action);
  return main.userId === viewer.userId || maySettle(read, { viewer, member }, action.map(asTold));
}

/** An operation in the form in which the server is told of it, with what the server answered. */
export function asTold({
  entity,
  entityId,
  op,
  changes,
  meta,
  serverRecord,
}: OutboxOperation): RefusedChange {
  const table = syncedTableNamed(entity);
  return {
    entity,
    entity_id: entityId,
    op,
    changes: readObject(changes) as WireRow,
    meta: readObject(meta) as WireRow,
    stored: table && storedFields(table, readObject(serverRecord) as WireRow),
  };
}
