import { string, uuid } from '#core/db/column.ts';
import type { Transaction } from '#core/db/database.ts';
import { tableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import type { Operation } from '#core/db/table.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { OutboxOperation } from '../outbox.ts';
import type { WireRow } from '../wire.ts';

const MOST_OPERATIONS = 200;
const MOST_CHARACTERS = 512 * 1024;
/** What an operation takes besides its changes. */
const OVERHEAD = 400;

/** Takes the next operations to send and marks them so. None when nothing can travel now. */
export async function selectBatch(tx: Transaction, now: number): Promise<OutboxOperation[]> {
  await blockDependants(tx, now);
  const pending = await tx.all(
    sql`SELECT * FROM ${outboxOps} WHERE state = 'pending' ORDER BY seq`,
    outboxOps,
  );
  const inFlight = await tx.all(sql`SELECT op_id FROM ${outboxOps} WHERE state = 'in_flight'`, {
    opId: uuid(),
  });
  const parents = await parentsOf(tx, pending);
  const batch = chooseBatch(pending, new Set(inFlight.map(({ opId }) => opId)), parents);
  if (batch.length > 0) {
    const ids = batch.map(({ opId }) => opId);
    await tx.run(sql`UPDATE ${outboxOps} SET state = 'in_flight', updated_at = ${now} WHERE op_id IN ${ids}`);
  }
  return batch;
}

type Parents = ReadonlyMap<string, ReadonlySet<string>>;

/**
 * Which operations travel next: in the order they were made, never ahead of what they build on, and what one action
 * wrote either whole or not at all.
 */
export function chooseBatch(
  pending: readonly OutboxOperation[],
  inFlight: ReadonlySet<string>,
  parents: Parents,
): OutboxOperation[] {
  const candidates = notHeld(pending, inFlight, parents);
  const waiting = new Set(pending.map(({ opId }) => opId));
  const batch: OutboxOperation[] = [];
  const taken = new Set<string>();
  let size = 0;
  for (const operation of candidates) {
    size += operation.changes.length + (operation.meta?.length ?? 0) + OVERHEAD;
    if (batch.length > 0 && (batch.length >= MOST_OPERATIONS || size > MOST_CHARACTERS)) break;
    const early = [...(parents.get(operation.opId) ?? [])].some(
      (parent) => waiting.has(parent) && !taken.has(parent),
    );
    if (early) continue;
    batch.push(operation);
    taken.add(operation.opId);
  }
  return withoutCutGroup(batch, candidates);
}

function notHeld(
  pending: readonly OutboxOperation[],
  inFlight: ReadonlySet<string>,
  parents: Parents,
): OutboxOperation[] {
  const carried = carriedGroups(pending);
  const firstOfGroup = firstOperations(pending);
  const held = new Set<string>();
  const heldGroups = new Set<string>();
  const heldRows = new Set<string>();
  for (const operation of pending) {
    const { opId, groupId, entityId } = operation;
    const mayTravel = travelsAlone(operation, firstOfGroup) || (groupId !== null && carried.has(groupId));
    const waits = [...(parents.get(opId) ?? [])].some((parent) => held.has(parent) || inFlight.has(parent));
    // A later change of a row says nothing to a server that lacks the earlier one.
    if (mayTravel && !waits && !heldRows.has(entityId)) continue;
    held.add(opId);
    heldRows.add(entityId);
    if (groupId !== null) heldGroups.add(groupId);
  }
  return pending.filter(
    ({ opId, groupId }) => !held.has(opId) && !(groupId !== null && heldGroups.has(groupId)),
  );
}

/** Whether the server takes the operation by itself. The others travel with the group that gives them their meaning. */
function travelsAlone(
  { entity, op, opId, groupId }: OutboxOperation,
  firstOfGroup: ReadonlyMap<string, string>,
): boolean {
  const sync = tableNamed(entity)?.sync;
  if (!sync) return true;
  if (!sync.offline.includes(op as Operation)) return false;
  if (entity !== 'case_items' || op !== 'update') return true;
  return groupId !== null && firstOfGroup.get(groupId) === opId;
}

const carryingSteps = ['handover', 'cancel', 'reopen', 'requote'];

function carriedGroups(pending: readonly OutboxOperation[]): ReadonlySet<string> {
  const firstOfGroup = firstOperations(pending);
  const carries = (operation: OutboxOperation) => {
    const { entity, op, meta } = operation;
    if (entity === 'cases' && op === 'transition') {
      return carryingSteps.some((step) => Object.hasOwn(JSON.parse(meta ?? '{}') as WireRow, step));
    }
    const carriesOthers = op === 'create' || (op === 'update' && ['case_items', 'quotes'].includes(entity));
    return carriesOthers && travelsAlone(operation, firstOfGroup);
  };
  return new Set(pending.filter(carries).flatMap(({ groupId }) => groupId ?? []));
}

function firstOperations(pending: readonly OutboxOperation[]): ReadonlyMap<string, string> {
  const first = new Map<string, string>();
  for (const { groupId, opId } of pending)
    if (groupId !== null && !first.has(groupId)) first.set(groupId, opId);
  return first;
}

/** A group that the limits would cut in two waits for the next batch, unless it fills one by itself. */
function withoutCutGroup(
  batch: OutboxOperation[],
  candidates: readonly OutboxOperation[],
): OutboxOperation[] {
  const group = batch.at(-1)?.groupId;
  if (!group) return batch;
  const sizeIn = (operations: readonly OutboxOperation[]) =>
    operations.filter(({ groupId }) => groupId === group).length;
  const cut = sizeIn(batch) < sizeIn(candidates) && sizeIn(batch) < batch.length;
  return cut ? batch.filter(({ groupId }) => groupId !== group) : batch;
}

/** What builds on a refused operation cannot be sent, nor what builds on that. */
async function blockDependants(tx: Transaction, now: number): Promise<void> {
  const failed = sql`SELECT op_id FROM ${outboxOps} WHERE state IN ${['rejected', 'blocked', 'discarded']}`;
  let changed: number;
  do {
    changed = await tx.run(
      sql`UPDATE ${outboxOps} SET state = 'blocked', error_code = 'sync_dependency_rejected', updated_at = ${now}
          WHERE state = 'pending' AND (depends_on IN (${failed})
            OR op_id IN (SELECT op_id FROM ${outboxOpParents} WHERE parent_op_id IN (${failed})))`,
    );
  } while (changed > 0);
}

async function parentsOf(tx: Transaction, operations: readonly OutboxOperation[]): Promise<Parents> {
  const parents = new Map(
    operations.map(({ opId, dependsOn }) => [opId, new Set(dependsOn ? [dependsOn] : [])]),
  );
  const pairs = await tx.all(
    sql`SELECT parent.* FROM ${outboxOpParents} parent JOIN ${outboxOps} op ON op.op_id = parent.op_id WHERE op.state = 'pending'`,
    { opId: uuid(), parentOpId: string() },
  );
  for (const { opId, parentOpId } of pairs) parents.get(opId)?.add(parentOpId);
  return parents;
}
