import { mayAny, type Permission } from '#core/auth/permissions.ts';
import { nullable, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { type SyncedRow, type SyncedTable, sqlName } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { encodeValue, type Json, sharedColumns, type WireRow } from '#core/sync/wire.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { type Member, may, takingTurns } from '../accounts/member.ts';

/** Protected columns by table, each with the rights that show them. One of these rights is enough. */
const guarded: readonly {
  readonly shownBy: readonly Permission[];
  readonly columns: Readonly<Record<string, readonly string[]>>;
}[] = [
  {
    // What the shop pays.
    shownBy: ['parts.view_buy_price'],
    columns: {
      suppliers: ['balance_cache'],
      // The margin is hidden too, because it reveals the buying price.
      parts: ['buy_price', 'avg_cost', 'margin_bp'],
      cases: ['cost_total'],
      case_items: ['parts_cost', 'cost_total'],
      case_parts: ['buy_price'],
      stock_movements: ['unit_cost'],
      sales: ['cost_total', 'margin'],
      sale_lines: ['unit_cost'],
      quotes: ['cost_total', 'margin'],
      quote_lines: ['unit_cost'],
    },
  },
  {
    // Members who buy used devices must know their prices.
    shownBy: ['parts.view_buy_price', 'used_devices.manage'],
    columns: { used_devices: ['purchase_price'] },
  },
  {
    // The seller's personal data.
    shownBy: ['used_devices.manage'],
    columns: {
      used_devices: [
        'seller_name',
        'seller_phone',
        'seller_id_type',
        'seller_id_number',
        'seller_id_attachment_id',
        'seller_signature_id',
      ],
    },
  },
];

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

/** Converts a table's rows for the member. Hidden columns are null, or 0 where null is not allowed. */
export function rowsForMember(member: Member, table: SyncedTable): (row: SyncedRow) => WireRow {
  const hidden = guarded.flatMap(({ shownBy, columns }) =>
    shownBy.some((right) => may(member, right)) ? [] : (columns[table.name] ?? []),
  );
  const shared = sharedColumns(table);
  const columns = Object.entries(table.columns)
    .map(([field, column]) => ({ field, column, name: sqlName(field, column) }))
    .filter(({ name }) => shared.has(name));
  return (row) => {
    const values = row as unknown as Readonly<Record<string, SqlValue>>;
    const sent: Record<string, Json> = {};
    for (const { field, column, name } of columns) {
      if (hidden.includes(name)) sent[name] = column.nullable ? null : 0;
      else sent[name] = encodeValue(column, values[field] ?? null);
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

/** The branch of a row, or of the row it belongs to. Null if the member may see the row in any branch. */
function branchOf(table: SyncedTable, alias: string, member: Member): Sql {
  const { scope } = table.sync;
  if (table === cases) {
    const [technician, branch] = [new Sql(`${alias}.technician_id`), new Sql(`${alias}.branch_id`)];
    return sql`CASE WHEN ${technician} IN ${takingTurns(member)} THEN NULL ELSE ${branch} END`;
  }
  if (typeof scope !== 'object') return new Sql(`${alias}.branch_id`);
  const parent = syncedTableNamed(scope.parent)!;
  const inner = `${alias}_parent`;
  const link = new Sql(`${inner}.id = ${alias}.${sqlName(scope.via)}`);
  return sql`(SELECT ${branchOf(parent, inner, member)} FROM ${parent} ${new Sql(inner)} WHERE ${link})`;
}
