import { readObject } from '#core/data/json.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { live } from '#core/providers/index.ts';
import { type OutboxOperation, troubledStates } from '#core/sync/outbox.ts';

/** A change that the server did not take, with what people know its record by. */
export interface RefusedChange {
  readonly operation: OutboxOperation;
  readonly label: string | undefined;
  readonly caseId: string | undefined;
  readonly isDeleted: boolean;
  /** Changes that cannot be sent before this one is settled. */
  readonly waiting: readonly RefusedChange[];
}

export const refusedChangesProvider = live('refusedChanges', (ref) =>
  ref.watch(appDatabaseProvider).watch(listRefusedChanges),
);

async function listRefusedChanges(read: Reader): Promise<RefusedChange[]> {
  const operations = await read.all(
    sql`SELECT * FROM ${outboxOps} WHERE state IN ${troubledStates} ORDER BY seq`,
    outboxOps,
  );
  const pairs = await read.all(
    sql`SELECT parent.* FROM ${outboxOpParents} parent JOIN ${outboxOps} op ON op.op_id = parent.op_id
        WHERE op.state = 'blocked' ORDER BY parent.parent_op_id`,
    outboxOpParents,
  );
  const parents = new Map<string, string[]>();
  for (const { opId, parentOpId } of pairs) parents.set(opId, [...(parents.get(opId) ?? []), parentOpId]);
  const changes = await Promise.all(operations.map((operation) => describe(read, operation)));
  return nestWaiting(changes, parents);
}

type Described = Omit<RefusedChange, 'waiting'>;

/** Puts what waits under the change that it waits for, where that is listed too. */
export function nestWaiting(
  changes: readonly Described[],
  parents: ReadonlyMap<string, readonly string[]>,
): RefusedChange[] {
  const listed = new Map(
    changes.map((change) => [change.operation.opId, { ...change, waiting: [] as RefusedChange[] }]),
  );
  const topLevel: RefusedChange[] = [];
  for (const change of listed.values()) {
    const { opId, state, dependsOn } = change.operation;
    const known = [dependsOn, ...(parents.get(opId) ?? [])].find((id) => id !== null && listed.has(id));
    const parent = state === 'blocked' && known ? listed.get(known) : undefined;
    (parent?.waiting ?? topLevel).push(change);
  }
  return topLevel;
}

/** What people know a record by, the best first, as a field of its row and as the server is told. */
const names = [
  ['reference', 'reference'],
  ['labelCode', 'label_code'],
  ['number', 'number'],
  ['sku', 'sku'],
  ['name', 'name'],
] as const;

async function describe(read: Reader, operation: OutboxOperation): Promise<Described> {
  const table = syncedTableNamed(operation.entity);
  const row: Readonly<Record<string, unknown>> | undefined =
    table && (await read.first(sql`SELECT * FROM ${table} WHERE id = ${operation.entityId}`, table));
  const changes = readObject(operation.changes);
  const label = names.map(([field, column]) => row?.[field] ?? changes[column]).find(isFilled);
  const caseId = isFilled(row?.caseId) ? row.caseId : undefined;
  return { operation, label, caseId, isDeleted: typeof row?.deletedAt === 'number' };
}

function isFilled(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}
