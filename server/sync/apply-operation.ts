import { isValidId } from '#core/data/new-id.ts';
import type { Column } from '#core/db/column.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { type PartialRow, type SyncedRow, type SyncedTable, sqlName } from '#core/db/table.ts';
import { acceptedValues, newValues } from '#core/sync/rights/accepted-values.ts';
import { readStanding } from '#core/sync/row-standing.ts';
import { toBeComputed } from '#core/sync/to-be-computed.ts';
import type { WireRow } from '#core/sync/wire.ts';
import type { Member } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { bringBackUsed } from '../imports/journal/bring-back.ts';
import { bringBackDraft } from '../rules/quotes/bring-back-draft.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { Conflict } from './conflict.ts';
import { keepNumbersApart } from './keep-numbers-apart.ts';
import { mergeUnheard } from './merge-unheard.ts';
import { noteAuditEvent } from './note-audit-event.ts';
import { noteChange, outdatedBy } from './note-change.ts';
import type { OperationResult, PushOperation } from './operation.ts';
import { refuseChanged } from './refuse-changed.ts';
import { refuseForeignRows } from './refuse-foreign-rows.ts';
import { refuseElsewhere } from './rights/refuse-elsewhere.ts';
import { refuseForbidden } from './rights/refuse-forbidden.ts';
import { madeAtOf } from './server-time.ts';
import { rowForMember } from './visible-rows.ts';

/**
 * What an operation does besides writing its values, such as handing a repair over or voiding a sale. Each table can
 * have one step.
 */
export type Step = (
  shop: ShopWriter,
  operation: PushOperation,
  member: Member,
  /** The row before the operation. Undefined if the operation creates it. */
  before: SyncedRow | undefined,
) => Promise<void>;

/** Carries out one change from a device. Throws a `Refusal` if the shop cannot accept it. */
export async function applyOperation(
  shop: ShopWriter,
  member: Member,
  sent: PushOperation,
  {
    step,
    action = [sent],
  }: {
    readonly step: Step | undefined;
    /** All operations that belong to the same action on the device. */
    readonly action?: readonly PushOperation[];
  },
): Promise<OperationResult> {
  const applied = { op_id: sent.op_id, status: 'applied' } as const;
  if (sent.entity === 'audit_events') {
    await noteAuditEvent(shop, member, sent);
    return applied;
  }
  const table = syncedTableNamed(sent.entity);
  if (!table) throw new Refusal(422, 'sync_entity_unknown');
  const before = (await shop.read(table, sent.entity_id)) as SyncedRow | undefined;
  // Checked before the rights, because those can depend on the row.
  if (!before && sent.op !== 'create') throw new Refusal(404, 'not_found');
  await refuseForeignRows(shop, table, sent);
  await refuseElsewhere(shop, member, table, sent, before);
  // The row came before: with the device's first upload, or from a lost device whose work another one has, too. Only what
  // differs from it is a change.
  const isOwn = before?.originDeviceId === sent.device_id || before?.createdBy === sent.user_id;
  const cameWhole = sent.op === 'create' && isOwn;
  if (before && cameWhole) {
    const differing = Object.keys(newValues(table, sent, before));
    if (differing.every((field) => isMomentOfWork(table.columns[field]!))) {
      const skipped = differing.map((field) => sqlName(field, table.columns[field]));
      return answer(sent, member, table, { row: before, skipped });
    }
  }
  const said = cameWhole ? { ...sent, op: 'update' } : sent;
  await refuseForbidden(shop, member, table, { operation: said, action, before });
  // The change uses something that was undone or deleted, and has just been restored. Apply it to the restored rows.
  if ((await bringBackUsed(shop, said)) || (await bringBackDraft(shop, said)))
    return applyOperation(shop, member, sent, { step, action });
  const { operation, replaced } = await keepNumbersApart(shop, member, table, said);
  const skipped = [...(await carryOut(shop, member, { table, operation, before })), ...replaced];
  await step?.(shop, operation, member, before);
  const row = (await shop.read(asStored(table), operation.entity_id)) as SyncedRow | undefined;
  return row ? answer(sent, member, table, { row, skipped }) : applied;
}

/** Tells the device which version the row has now, and what became of the values that the server did not take. */
function answer(
  { op_id }: PushOperation,
  member: Member,
  table: SyncedTable,
  { row, skipped }: { readonly row: SyncedRow; readonly skipped: readonly string[] },
): OperationResult {
  const applied = { op_id, status: 'applied', sync_version: row.syncVersion } as const;
  if (skipped.length === 0) return applied;
  return {
    ...applied,
    skipped_fields: skipped,
    // Included because the device believes that its own member has changed the row last.
    server_values: valuesOf(rowForMember(member, table, row), [...skipped, 'updated_at', 'updated_by']),
  };
}

interface Change {
  readonly table: SyncedTable;
  readonly operation: PushOperation;
  readonly before: SyncedRow | undefined;
}

/** Carries out the operation. Returns the columns where the server kept its own value. */
async function carryOut(shop: ShopWriter, member: Member, change: Change): Promise<readonly string[]> {
  const { table, operation, before } = change;
  const { op, entity_id: id } = operation;
  if (!table.sync.operations.includes(op as never)) throw new Refusal(422, 'sync_op_unsupported');
  if (op === 'create') {
    await create(shop, change);
    return [];
  }
  if (before?.deletedAt !== null) {
    // Another device has already deleted the row.
    if (op === 'delete') return [];
    throw new Conflict('entity_deleted');
  }
  refuseChanged(table, operation, before);
  if (op === 'delete') {
    // Voiding keeps the row. The table's step writes what changes.
    if (!operation.meta?.void) await shop.delete(table, id);
    return [];
  }
  return write(shop, member, change);
}

async function create(shop: ShopWriter, { table, operation, before }: Change): Promise<void> {
  const { entity_id: id, user_id: userId } = operation;
  // The id becomes the name of a file, so it must be a valid one.
  if (!isValidId(id)) throw new Refusal(422, 'validation_failed', { detail: 'entity_id: expected a UUID' });
  if (before) throw new Conflict('id_conflict');
  const madeAt = madeAtOf(operation, shop);
  await shop.create(table, {
    ...toBeComputed(table, madeAt),
    createdAt: madeAt,
    createdBy: userId,
    updatedBy: userId,
    ...statusTime(table, madeAt),
    ...acceptedValues(table, operation).values,
    id,
    originDeviceId: operation.device_id,
  } as never);
}

/** Writes new values or a new status. Returns the columns where the server kept its own value. */
async function write(
  shop: ShopWriter,
  { deviceId }: Member,
  { table, operation, before }: Change,
): Promise<readonly string[]> {
  const { entity_id: id, changes, meta, isAddition = false, base_version: baseVersion } = operation;
  const isMove = operation.op === 'transition';
  const madeAt = madeAtOf(operation, shop);
  if (isMove) {
    const status = (await readStanding(shop.tx, table, sql`id = ${id}`))?.status;
    if (meta?.from !== status && changes.status !== status) throw new Conflict('stale_status');
  }
  const { values, refused } = acceptedValues(table, operation);
  // Changes of status are checked by the status they started from, and additions replace nothing. So neither depends on
  // who was later.
  const isEdit = !isMove && !isAddition;
  const edit = { deviceId, knownVersion: baseVersion ?? 0, madeAt };
  const outdated = isEdit ? await outdatedBy(shop.tx, id, edit) : new Set<string>();
  const columnOf = (field: string) => sqlName(field, table.columns[field]);
  const isOutdated = (field: string) => outdated.has(columnOf(field));
  const said = Object.keys(values).filter((field) => !isOutdated(field));
  const merged = isEdit ? mergeUnheard(operation, { table, row: before!, values, isOutdated }) : {};
  const written = { ...Object.fromEntries(said.map((field) => [field, values[field]])), ...merged };
  if (Object.keys(written).length > 0) {
    const version = await shop.update(table, id, {
      ...written,
      ...(isMove && statusTime(table, madeAt)),
      updatedBy: operation.user_id,
    } as PartialRow<SyncedTable>);
    const change = { rowId: id, changedAt: madeAt, version, deviceId };
    if (!isAddition) await noteChange(shop.tx, change, said.map(columnOf));
  }
  const kept = Object.keys(values).filter((field) => written[field] !== values[field]);
  return [...refused, ...kept.map(columnOf)];
}

/** Whether the column says when something was done. Each device may know that by another clock. */
const isMomentOfWork = ({ kind, isChosen = false }: Column) => kind === 'timestamp' && !isChosen;

/** When the row got its status, for tables that store that. */
function statusTime({ columns }: SyncedTable, at: number): { statusChangedAt?: number } {
  return 'statusChangedAt' in columns ? { statusChangedAt: at } : {};
}

export function valuesOf(row: WireRow, names: readonly string[]): WireRow {
  return Object.fromEntries(names.map((name) => [name, row[name] ?? null]));
}
