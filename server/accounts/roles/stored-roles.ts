import { integer } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { credentials, roles } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

/** The shop's roles, those that every shop has first. */
export function listRoles(read: Reader, tenantId: string, which?: Sql): Promise<Row<typeof roles>[]> {
  return read.all(
    sql`SELECT * FROM ${roles} WHERE ${every(sql`tenant_id = ${tenantId}`, which)} ORDER BY is_system DESC, id`,
    roles,
  );
}

/** How many members have each role; one that nobody has is not there. */
export async function countMembers(read: Reader, tenantId: string): Promise<ReadonlyMap<number, number>> {
  const counts = await read.all(
    sql`SELECT role_id, count(*) AS count FROM ${credentials} credentials
        JOIN ${users} user ON user.id = credentials.user_id
        WHERE user.tenant_id = ${tenantId} AND user.deleted_at IS NULL AND user.phone <> '' GROUP BY role_id`,
    { roleId: integer(), count: integer() },
  );
  return new Map(counts.map(({ roleId, count }) => [roleId, count]));
}

/** ``tellOfRights(shop, sql`role_id = ${id}`)``: their devices learn what they may do and see now. */
export async function tellOfRights(shop: ShopWriter, which: Sql): Promise<void> {
  const members = sql`SELECT user_id FROM ${credentials} WHERE ${which}`;
  for (const { id, permissionsVersion } of await shop.find(users, sql`id IN (${members})`)) {
    await shop.update(users, id, { permissionsVersion: permissionsVersion + 1 });
  }
}
