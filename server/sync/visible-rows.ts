import { mayAny } from '#core/auth/permissions.ts';
import { nullable, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type SyncedRow, type SyncedTable, sqlName } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { encodeValue, isUntold, type Json, sharedColumns, type WireRow } from '#core/sync/wire.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { type Member, may, takingTurns } from '../accounts/member.ts';

export function maySee({ isOwner, permissions }: Member, { sync }: SyncedTable): boolean {
  return isOwner || mayAny(permissions, sync.readPermissions ?? []);
}

/** The current row, if the member may see it. */
export async function visibleRow(
  read: Reader,
  member: Member,
  entity: string,
  id: string,
): Promise<WireRow | undefined> {
  const table = syncedTableNamed(entity);
  if (!table || !maySee(member, table) || (await outOfReach(read, member, table, [id])).has(id))
    return undefined;
  const row = await read.first(
    sql`SELECT * FROM ${table} WHERE id = ${id} AND tenant_id = ${member.tenantId}`,
    asStored(table),
  );
  return row && rowForMember(member, table, row as unknown as SyncedRow);
}

/** A stored row as the member's devices get it. */
export function rowForMember(member: Member, table: SyncedTable, row: SyncedRow): WireRow {
  return rowsForMember(member, table)(row);
}

/**
 * Converts a table's rows for the member. Hidden columns are null, or 0 where older apps cannot store null. With `only`, all
 * columns but these and the id are left out.
 */
export function rowsForMember(
  member: Member,
  table: SyncedTable,
  only?: readonly string[],
): (row: SyncedRow) => WireRow {
  const shared = sharedColumns(table);
  const columns = Object.entries(table.columns)
    .map(([field, column]) => ({ field, column, name: sqlName(field, column) }))
    .filter(({ name }) => shared.has(name) && (!only || name === 'id' || only.includes(name)))
    .map((named) => ({
      ...named,
      isHidden: named.column.shownTo?.some((right) => may(member, right)) === false,
    }));
  return (row) => {
    const values = row as unknown as Readonly<Record<string, SqlValue>>;
    const sent: Record<string, Json> = {};
    for (const { field, column, name, isHidden } of columns) {
      const told = isHidden ? null : encodeValue(column, values[field] ?? null);
      sent[name] = isUntold(column, told) ? 0 : told;
    }
    return sent;
  };
}

/**
 * The ids of rows in branches where the member does not work. Repairs that are assigned to the member are never among
 * them.
 */
export async function outOfReach(
  read: Reader,
  member: Member,
  table: SyncedTable,
  ids: readonly string[],
): Promise<ReadonlySet<string>> {
  if (member.branchIds.length === 0 || table.sync.scope === 'tenant' || ids.length === 0) return new Set();
  const rows = await read.all(
    sql`SELECT id, ${branchOf(table, table.name, member)} AS branch FROM ${table} WHERE id IN ${ids}`,
    { id: uuid(), branch: nullable(uuid()) },
  );
  return new Set(
    rows.flatMap(({ id, branch }) => (branch !== null && !member.branchIds.includes(branch) ? [id] : [])),
  );
}

/**
 * The branch of a row, or of the row it belongs to. Null if the member may see the row in any branch: a customer's payments are
 * one account for the whole shop.
 */
function branchOf(table: SyncedTable, alias: string, member: Member): Sql {
  const { scope } = table.sync;
  if (table === cases) {
    const [technician, branch] = [new Sql(`${alias}.technician_id`), new Sql(`${alias}.branch_id`)];
    return sql`CASE WHEN ${technician} IN ${takingTurns(member)} THEN NULL ELSE ${branch} END`;
  }
  if (table === payments)
    return new Sql(`CASE WHEN ${alias}.customer_id IS NULL THEN ${alias}.branch_id END`);
  if (typeof scope !== 'object') return new Sql(`${alias}.branch_id`);
  const parent = syncedTableNamed(scope.parent)!;
  const inner = `${alias}_parent`;
  const link = new Sql(`${inner}.id = ${alias}.${sqlName(scope.via)}`);
  return sql`(SELECT ${branchOf(parent, inner, member)} FROM ${parent} ${new Sql(inner)} WHERE ${link})`;
}
