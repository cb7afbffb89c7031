import { groupBy } from '#core/data/group-by.ts';
import { readObject } from '#core/data/json.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Reader } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { live } from '#core/providers/index.ts';
import { isRefused, type OutboxOperation, troubledStates } from '#core/sync/outbox.ts';
import { type Difference, differencesOf } from './differences.ts';
import { isFilled, recordLabel } from './record-label.ts';

/** What somebody did at one time and the server did not take, with what people know its record by. */
export interface RefusedAction {
  /** What it wrote, in order. It is settled as a whole, by any of these. */
  readonly operations: readonly OutboxOperation[];
  /** The one that tells what it was about. */
  readonly main: OutboxOperation;
  readonly label: string | undefined;
  /** The record with a page that shows it: this one, or the repair that it belongs to. */
  readonly page: RecordPage | undefined;
  readonly differences: readonly Difference[];
  /** Actions that cannot be sent before this one is settled. */
  readonly waiting: readonly RefusedAction[];
}

interface RecordPage {
  readonly table: string;
  readonly id: string;
}

export const refusedActionsProvider = live('refusedActions', (ref) =>
  ref.watch(appDatabaseProvider).watch(listRefusedActions),
);

async function listRefusedActions(read: Reader): Promise<RefusedAction[]> {
  const operations = await read.all(
    sql`SELECT * FROM ${outboxOps} WHERE state IN ${troubledStates} ORDER BY seq`,
    outboxOps,
  );
  const pairs = await read.all(
    sql`SELECT parent.* FROM ${outboxOpParents} parent JOIN ${outboxOps} op ON op.op_id = parent.op_id
        WHERE op.state = 'blocked' ORDER BY parent.parent_op_id`,
    outboxOpParents,
  );
  const parents = groupBy(pairs, ({ opId }) => opId);
  const actions = await Promise.all(actionsAmong(operations).map((action) => describe(read, action)));
  return nestWaiting(
    actions,
    new Map([...parents].map(([opId, known]) => [opId, known.map(({ parentOpId }) => parentOpId)])),
  );
}

/** The operations of one action; one without a group is an action of its own. */
export function actionsAmong(operations: readonly OutboxOperation[]): OutboxOperation[][] {
  return [...groupBy(operations, ({ groupId, opId }) => groupId ?? opId).values()];
}

type Described = Omit<RefusedAction, 'waiting'>;

/** Puts what waits under the action that it waits for, where that is listed too. */
export function nestWaiting(
  actions: readonly Described[],
  parents: ReadonlyMap<string, readonly string[]>,
): RefusedAction[] {
  const listed = actions.map((action) => ({ ...action, waiting: [] as RefusedAction[] }));
  const byOperation = new Map(
    listed.flatMap((action) => action.operations.map(({ opId }) => [opId, action] as const)),
  );
  const topLevel: RefusedAction[] = [];
  for (const action of listed) {
    const { operations } = action;
    const awaited = operations.flatMap(({ opId, dependsOn }) => [
      dependsOn ?? '',
      ...(parents.get(opId) ?? []),
    ]);
    const parent = awaited.map((opId) => byOperation.get(opId)).find((other) => other && other !== action);
    const waits = !operations.some(isRefused);
    (waits && parent ? parent.waiting : topLevel).push(action);
  }
  return topLevel;
}

async function describe(read: Reader, operations: readonly OutboxOperation[]): Promise<Described> {
  // Whatever else is written with it, a step of a repair is about the repair.
  const main = operations.find(({ entity }) => entity === cases.name) ?? operations[0]!;
  const row = await readRecord(read, main.entity, main.entityId);
  const changes = readObject(main.changes);
  const caseId = row?.caseId ?? changes.case_id;
  const pages = [
    { table: main.entity, id: main.entityId },
    { table: cases.name, id: isFilled(caseId) ? caseId : '' },
  ];
  return {
    operations,
    main,
    label: recordLabel(row, changes),
    page: await firstShown(read, pages),
    differences: await differencesOf(read, operations),
  };
}

const tablesWithPages = [cases.name, customers.name, parts.name, quotes.name, sales.name, usedDevices.name];

/** What is deleted, or was never taken in, has no page. */
async function firstShown(read: Reader, pages: readonly RecordPage[]): Promise<RecordPage | undefined> {
  for (const page of pages) {
    if (!tablesWithPages.includes(page.table)) continue;
    if ((await readRecord(read, page.table, page.id))?.deletedAt === null) return page;
  }
  return undefined;
}

async function readRecord(
  read: Reader,
  name: string,
  id: string,
): Promise<Readonly<Record<string, unknown>> | undefined> {
  const table = syncedTableNamed(name);
  return table && read.first(sql`SELECT * FROM ${table} WHERE id = ${id}`, table);
}
