import type { Permission } from '#core/auth/permissions.ts';
import { textOf } from '#core/data/json-values.ts';
import { inBranchesOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { every, sql } from '#core/db/sql.ts';
import type { SyncedRow } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { type Viewer, visibleTo } from '#core/shop/viewer.ts';
import { newValues } from './accepted-values.ts';
import type { Change, ToldChange, Writers } from './asked.ts';
import { closedToAll, findForbidden, whoMay } from './find-forbidden.ts';

export interface RefusedChange extends ToldChange {
  /** The server's values, by field, as far as they are known. */
  readonly stored: object | undefined;
}

interface Settler {
  readonly viewer: Viewer;
  readonly member: Writers;
}

/**
 * Whether a member may retry or drop a colleague's refused action: they must be able to see the record elsewhere, and have
 * been allowed to do the same.
 */
export async function maySettle(
  read: Reader,
  { viewer, member }: Settler,
  action: readonly RefusedChange[],
): Promise<boolean> {
  for (const operation of action) {
    const { entity, entity_id: id, op, stored } = operation;
    const row = op === 'create' ? undefined : await readRecord(read, entity, id);
    const before = row && ({ ...row, ...stored } as unknown as SyncedRow);
    if (!(await couldDo({ read, operation, action, before, values: {}, writers: member }, stored)))
      return false;
  }
  return isInSight(read, viewer, mainOf(action));
}

const worksOnRepairs: readonly Permission[] = ['cases.create', 'cases.edit', 'cases.change_status'];

async function couldDo(sent: Change, stored: object | undefined): Promise<boolean> {
  const { may } = sent.writers;
  const table = syncedTableNamed(sent.operation.entity);
  if (!table) return may('settings.manage');
  const change = { ...sent, values: newValues(table, sent.operation, stored) };
  const forbidden = await findForbidden(table, change);
  // No device may write this, so an older version of the app did. Whoever manages the settings decides about it.
  if (closedToAll.some((code) => code === forbidden)) return may('settings.manage');
  // Notes and messages can be written by everybody, but are shown only to those who work on repairs.
  return !forbidden && (whoMay(table, change) !== 'everybody' || worksOnRepairs.some(may));
}

/** The operation that tells what an action was about: the one on the repair, if there is one. */
export function mainOf<T extends Pick<ToldChange, 'entity'>>(action: readonly T[]): T {
  return action.find(({ entity }) => entity === cases.name) ?? action[0]!;
}

/**
 * Whether a member can see the record that a change is about. If the record is gone, the change itself tells its branch and
 * technician.
 */
export async function isInSight(
  read: Reader,
  viewer: Viewer,
  { entity, entity_id: id, changes: told }: Pick<ToldChange, 'entity' | 'entity_id' | 'changes'>,
): Promise<boolean> {
  const row = await readRecord(read, entity, id);
  const caseId = entity === cases.name ? id : textOf(row?.caseId ?? told.case_id);
  const repair = caseId && caseId !== id ? await readRecord(read, cases.name, caseId) : row;
  const { branchId = told.branch_id, technicianId = told.technician_id } = repair ?? row ?? {};
  const known = sql`SELECT ${viewer.tenantId} AS tenant_id, NULL AS deleted_at,
    ${textOf(branchId) ?? null} AS branch_id, ${textOf(technicianId) ?? null} AS technician_id`;
  const isTheirs = every(caseId ? visibleTo(viewer) : inBranchesOf(viewer, 'c'));
  return (await countRows(read, sql`(${known}) c WHERE ${isTheirs}`)) > 0;
}

/** A shared row by the name of its table, deleted or not; undefined where there is no such table or row. */
export async function readRecord(
  read: Reader,
  name: string,
  id: string,
): Promise<Readonly<Record<string, unknown>> | undefined> {
  const table = syncedTableNamed(name);
  return table && read.first(sql`SELECT * FROM ${table} WHERE id = ${id}`, table);
}
