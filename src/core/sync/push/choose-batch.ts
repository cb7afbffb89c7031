import { sumOf } from '#core/data/group-by.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import type { Operation } from '#core/db/table.ts';
import type { OutboxOperation } from '../outbox.ts';
import type { WireRow } from '../wire.ts';

export const MOST_OPERATIONS = 200;
const MOST_CHARACTERS = 512 * 1024;
/** Roughly how many characters an operation needs besides its changes. */
const OVERHEAD = 400;

export interface Situation {
  /** By operation, the ones that the server must accept first. */
  readonly parents: ReadonlyMap<string, ReadonlySet<string>>;
  /** Actions of which the server has taken the first part. */
  readonly begunGroups: ReadonlySet<string>;
  /** The server takes no more than a batch at once, so that a larger action has to be sent in parts. */
  readonly inParts?: boolean;
  /** Whether the queue goes on after these, so that the last action may be incomplete. */
  readonly moreWait?: boolean;
  /** The largest number of operations to send. A single action may exceed it. */
  readonly most?: number;
}

/**
 * The waiting operations to send next, in order: none before what it builds on, and each action whole, or half
 * a delivery could be in stock. `undefined` means that more of the queue has to be read.
 */
export function chooseBatch(
  pending: readonly OutboxOperation[],
  { parents, begunGroups, inParts = false, moreWait = false, most = MOST_OPERATIONS }: Situation,
): OutboxOperation[] | undefined {
  const batch: OutboxOperation[] = [];
  const held = new Set<string>();
  let size = 0;
  const actions = actionsOf(pending);
  if (moreWait) actions.pop();
  for (const action of actions) {
    const waits = action.some(({ opId }) =>
      [...(parents.get(opId) ?? [])].some((parent) => held.has(parent)),
    );
    if (waits || !mayTravel(action, begunGroups)) {
      for (const { opId } of action) held.add(opId);
      continue;
    }
    size += sumOf(action, sizeOf);
    const fits = batch.length + action.length <= most && size <= MOST_CHARACTERS;
    if (!fits && batch.length > 0) return batch;
    if (!fits) return inParts ? beginningOf(action) : action;
    batch.push(...action);
  }
  return moreWait ? undefined : batch;
}

/** Splits the queue into actions. The operations of one stand next to each other, as one transaction wrote them. */
export function actionsOf(pending: readonly OutboxOperation[]): OutboxOperation[][] {
  const actions: OutboxOperation[][] = [];
  for (const operation of pending) {
    const last = actions.at(-1);
    if (last && operation.groupId !== null && last[0]?.groupId === operation.groupId) last.push(operation);
    else actions.push([operation]);
  }
  return actions;
}

/** The first part of an action that is too large for one batch. */
function beginningOf(action: readonly OutboxOperation[]): OutboxOperation[] {
  let size = 0;
  const end = action.findIndex((operation, index) => {
    size += sizeOf(operation);
    return index > 0 && (index === MOST_OPERATIONS || size > MOST_CHARACTERS);
  });
  return action.slice(0, end === -1 ? undefined : end);
}

function sizeOf({ changes, meta }: OutboxOperation): number {
  return changes.length + (meta?.length ?? 0) + OVERHEAD;
}

function mayTravel(action: readonly OutboxOperation[], begunGroups: ReadonlySet<string>): boolean {
  return action.every(travelsAlone) || action.some(carries) || begunGroups.has(action[0]?.groupId ?? '');
}

/** Whether the server takes the operation by itself. Others only make sense as part of an action. */
function travelsAlone({ entity, op }: OutboxOperation): boolean {
  const table = syncedTableNamed(entity);
  return !table || table.sync.offline.includes(op as Operation);
}

const carryingSteps = ['handover', 'cancel', 'reopen', 'requote'];

/** Whether the rest of an action may be sent because this operation is part of it. */
function carries(operation: OutboxOperation): boolean {
  const { entity, op, meta } = operation;
  if (!travelsAlone(operation)) return false;
  if (op === 'create') return true;
  if (op === 'update') return entity === 'case_items' || entity === 'quotes';
  const steps = JSON.parse(meta ?? '{}') as WireRow;
  return (
    op === 'transition' && entity === 'cases' && carryingSteps.some((step) => Object.hasOwn(steps, step))
  );
}
