import { nullable, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Database } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { parts } from '#core/db/tables/parts.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { type Member, may } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { maySee, outOfReach } from '../sync/visible-rows.ts';

/** What a file can belong to, by the name that devices use, and how to find the repair of such a row. */
const owners: ReadonlyMap<string | null, { table: SyncedTable; caseId: Sql }> = new Map([
  ['case', { table: cases, caseId: sql`id` }],
  ['case_item', { table: caseItems, caseId: sql`case_id` }],
  ['expense', { table: expenses, caseId: sql`NULL` }],
  ['part', { table: parts, caseId: sql`NULL` }],
  ['used_device', { table: usedDevices, caseId: sql`NULL` }],
]);

/** The row that a file belongs to. Refuses members who may not see that row. */
export async function ownerOf(database: Database, member: Member, type: string | null, id: string | null) {
  const owner = owners.get(type);
  if (!owner) throw new Refusal(422, 'validation_failed', { detail: 'attachable_type' });
  const { table, caseId } = owner;
  const row = await database.first(
    sql`SELECT id, branch_id, ${caseId} AS case_id FROM ${table}
        WHERE id = ${id} AND ${liveRowsOf(member.tenantId)}`,
    { id: uuid(), branchId: nullable(uuid()), caseId: nullable(uuid()) },
  );
  if (!row || (await outOfReach(database, member, table, [row.id])).size > 0) {
    throw new Refusal(404, 'not_found');
  }
  // The only files of a used device are documents of its seller.
  const isOpen = type === 'used_device' ? may(member, 'used_devices.manage') : maySee(member, table);
  if (!isOpen) throw new Refusal(403, 'forbidden');
  return row;
}
