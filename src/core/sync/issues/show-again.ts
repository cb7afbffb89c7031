import { isJsonObject, readObject } from '#core/data/json.ts';
import { textOf } from '#core/data/json-values.ts';
import type { Transaction } from '#core/db/database.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { type NewRow, type PartialRow, pick, type SyncedTable } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { insert, update } from '#core/db/write.ts';
import { localDataOwner } from '../local-shop-data.ts';
import { begunAnew } from '../next-visit.ts';
import type { OutboxOperation } from '../outbox.ts';
import { pendingLocalFields } from '../pending-fields.ts';
import { markRow } from '../push/apply-results.ts';
import { toBeComputed } from '../to-be-computed.ts';
import { storedFields, type WireRow, wireValues } from '../wire.ts';

/**
 * Shows a change on this device again when it is about to be sent again: the refusal had put the server's values in its place.
 */
export async function showAgain(tx: Transaction, operation: OutboxOperation): Promise<void> {
  const { entity, entityId } = operation;
  const table = syncedTableNamed(entity);
  if (!table) return;
  const shown =
    operation.op === 'create' ? await madeAgain(tx, table, operation) : await changed(tx, table, operation);
  await tx.batch([...(shown ? [shown] : []), ...markRow(entity, entityId)]);
}

/** Creates the refused row anew. Its figures come with the next pull. */
async function madeAgain(
  tx: Transaction,
  table: SyncedTable,
  { entityId, clientTs, userId, changes }: OutboxOperation,
): Promise<Sql> {
  const row = {
    ...toBeComputed(table, clientTs),
    ...storedFields(table, JSON.parse(changes) as WireRow),
    id: entityId,
    tenantId: await localDataOwner(tx),
    createdAt: clientTs,
    updatedAt: clientTs,
    createdBy: userId,
    updatedBy: userId,
  };
  return sql`${insert(table, row as unknown as NewRow<SyncedTable>)} ON CONFLICT (id) DO NOTHING`;
}

/** Leaves alone what was changed again since the refusal, and still waits to be sent. */
async function changed(
  tx: Transaction,
  table: SyncedTable,
  { seq, op, entityId, changes, meta, updatedAt }: OutboxOperation,
): Promise<Sql | undefined> {
  // Some rows stay when they are deleted, such as a voided sale with its reason. The server decides how they look.
  if (op === 'delete' && meta !== null) return undefined;
  const later = (await pendingLocalFields(tx, entityId, seq)).get(entityId);
  const begun = table.name === cases.name ? await nextVisit(tx, meta) : {};
  const told = { ...begun, ...(JSON.parse(changes) as WireRow) };
  const said = Object.entries(told).filter(([name]) => !later?.has(name));
  const values = op === 'delete' ? { deletedAt: updatedAt } : storedFields(table, Object.fromEntries(said));
  if (Object.keys(values).length === 0) return undefined;
  return update(table, values as PartialRow<SyncedTable>, sql`id = ${entityId}`);
}

/** What a repair that comes back begins anew. The server works that out by itself, so the operation does not say it. */
async function nextVisit(tx: Transaction, meta: string | null): Promise<WireRow> {
  const { reopen } = readObject(meta);
  if (!isJsonObject(reopen)) return {};
  const visit = await tx.first(
    sql`SELECT id, number FROM ${caseCycles} WHERE id = ${textOf(reopen.cycle_id) ?? null}`,
    pick(caseCycles, 'id', 'number'),
  );
  return visit
    ? wireValues(cases, { ...begunAnew(), currentCycleId: visit.id, currentCycle: visit.number })
    : {};
}
