import type { Permission } from '#core/auth/permissions.ts';
import { groupBy } from '#core/data/group-by.ts';
import { readObject } from '#core/data/json.ts';
import { textOf } from '#core/data/json-values.ts';
import { inBranchesOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { every, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import { type OutboxOperation, troubledStates } from '../outbox.ts';
import { maySettle } from './rights-to-settle.ts';

/** What somebody did at one time and the server did not take: all that it wrote, in order. */
export type UntakenAction = readonly OutboxOperation[];

/**
 * The actions that somebody may settle on this device, on which members take turns: their own, and what they could have done
 * themselves of what others did.
 */
export async function listActionsToSettle(
  read: Reader,
  viewer: Viewer,
  rights: ReadonlySet<Permission>,
): Promise<UntakenAction[]> {
  const operations = await read.all(
    sql`SELECT * FROM ${outboxOps} WHERE state IN ${troubledStates} ORDER BY seq`,
    outboxOps,
  );
  const actions = actionsAmong(operations);
  const areTheirs = await Promise.all(actions.map((action) => isTheirs(read, viewer, rights, action)));
  return actions.filter((_, index) => areTheirs[index]);
}

/** The operations of one action; one without a group is an action of its own. */
export function actionsAmong(operations: readonly OutboxOperation[]): OutboxOperation[][] {
  return [...groupBy(operations, ({ groupId, opId }) => groupId ?? opId).values()];
}

/** The operation that tells what an action was about. Whatever else is written with it, a step of a repair is about that. */
export function mainOf(action: UntakenAction): OutboxOperation {
  return action.find(({ entity }) => entity === cases.name) ?? action[0]!;
}

async function isTheirs(
  read: Reader,
  viewer: Viewer,
  rights: ReadonlySet<Permission>,
  action: UntakenAction,
): Promise<boolean> {
  const main = mainOf(action);
  if (main.userId === viewer.userId) return true;
  const mayDoAll = action.every(({ entity, op, changes, meta }) =>
    maySettle(rights, { entity, op, changes: readObject(changes), meta: readObject(meta) }),
  );
  return mayDoAll && isInSight(read, viewer, main);
}

/** Whether somebody meets elsewhere what this was about. Of a repair that is gone counts what is still known. */
export async function isInSight(
  read: Reader,
  viewer: Viewer,
  { entity, entityId, changes }: OutboxOperation,
): Promise<boolean> {
  const told = readObject(changes);
  const row = await readRecord(read, entity, entityId);
  const caseId = entity === cases.name ? entityId : textOf(row?.caseId ?? told.case_id);
  const repair = caseId && caseId !== entityId ? await readRecord(read, cases.name, caseId) : row;
  const { branchId = told.branch_id, technicianId = told.technician_id } = repair ?? row ?? {};
  const known = sql`SELECT ${viewer.tenantId} AS tenant_id, NULL AS deleted_at,
    ${textOf(branchId) ?? null} AS branch_id, ${textOf(technicianId) ?? null} AS technician_id`;
  const isTheirs = every(caseId ? visibleTo(viewer) : inBranchesOf(viewer, 'c'));
  return (await countRows(read, sql`(${known}) c WHERE ${isTheirs}`)) > 0;
}

/** A shared row by the name of its table, deleted or not; nothing for what no table holds. */
export async function readRecord(
  read: Reader,
  name: string,
  id: string,
): Promise<Readonly<Record<string, unknown>> | undefined> {
  const table = syncedTableNamed(name);
  return table && read.first(sql`SELECT * FROM ${table} WHERE id = ${id}`, table);
}
