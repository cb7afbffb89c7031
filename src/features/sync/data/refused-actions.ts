import { groupBy } from '#core/data/group-by.ts';
import { readObject } from '#core/data/json.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOpParents } from '#core/db/tables/outbox-op-parents.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { asTold, listActionsToSettle, type UntakenAction } from '#core/sync/issues/actions-to-settle.ts';
import { isRefused, type OutboxOperation } from '#core/sync/outbox.ts';
import type { Writers } from '#core/sync/rights/asked.ts';
import { isInSight, mainOf, readRecord } from '#core/sync/rights/may-settle.ts';
import { signedInWriterProvider } from '#core/sync/rights/signed-in-writer.ts';
import { type Difference, differencesOf } from './differences.ts';
import { findLabel, isFilled, partOf } from './record-label.ts';

/** An action that the server has refused, or that waits for a refused one. */
export interface RefusedAction {
  /** All operations of the action. They can only be settled together, through any one of them. */
  readonly operations: UntakenAction;
  /** The operation that best describes the action. */
  readonly main: OutboxOperation;
  readonly label: string | undefined;
  /** The page to open: that of the record itself, of its repair or of its part. */
  readonly page: RecordPage | undefined;
  readonly differences: readonly Difference[];
  /** Actions that cannot be sent until this one is settled. */
  readonly waiting: readonly RefusedAction[];
}

interface RecordPage {
  readonly table: string;
  readonly id: string;
}

export const refusedActionsProvider = shopQuery('refusedActions', [], listRefusedActions, {
  follows: signedInWriterProvider,
});

async function listRefusedActions(read: Reader, viewer: Viewer, member: Writers): Promise<RefusedAction[]> {
  const pairs = await read.all(
    sql`SELECT parent.* FROM ${outboxOpParents} parent JOIN ${outboxOps} op ON op.op_id = parent.op_id
        WHERE op.state = 'blocked' ORDER BY parent.parent_op_id`,
    outboxOpParents,
  );
  const parents = groupBy(pairs, ({ opId }) => opId);
  const found = await listActionsToSettle(read, viewer, member);
  const actions = await Promise.all(found.map((action) => describe(read, viewer, action)));
  return nestWaiting(
    actions,
    new Map([...parents].map(([opId, known]) => [opId, known.map(({ parentOpId }) => parentOpId)])),
  );
}

type Described = Omit<RefusedAction, 'waiting'>;

/** Lists each waiting action below the one it waits for, if that is in the list. */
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

async function describe(read: Reader, viewer: Viewer, operations: UntakenAction): Promise<Described> {
  const main = mainOf(operations);
  const row = await readRecord(read, main.entity, main.entityId);
  const changes = readObject(main.changes);
  const caseId = row?.caseId ?? changes.case_id;
  const pages = [
    { table: main.entity, id: main.entityId },
    { table: cases.name, id: isFilled(caseId) ? caseId : '' },
    { table: parts.name, id: partOf(row, changes) ?? '' },
  ];
  // If the repair now belongs to somebody else, its former technician must not see new details.
  const isKnown = await isInSight(read, viewer, asTold(main));
  return {
    operations,
    main,
    label: await findLabel(read, row, changes),
    page: isKnown ? await firstShown(read, pages) : undefined,
    differences: isKnown ? await differencesOf(read, operations) : [],
  };
}

const tablesWithPages = [cases.name, customers.name, parts.name, quotes.name, sales.name, usedDevices.name];

/** The first record that has a page. Deleted and refused new records have none. */
async function firstShown(read: Reader, pages: readonly RecordPage[]): Promise<RecordPage | undefined> {
  for (const page of pages) {
    if (!tablesWithPages.includes(page.table)) continue;
    if ((await readRecord(read, page.table, page.id))?.deletedAt === null) return page;
  }
  return undefined;
}
