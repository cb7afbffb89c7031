import { integer } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { credentials, roles } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

/** The shop's roles, the default ones first. */
export function listRoles(read: Reader, tenantId: string, which?: Sql): Promise<Row<typeof roles>[]> {
  return read.all(
    sql`SELECT * FROM ${roles} WHERE ${every(sql`tenant_id = ${tenantId}`, which)} ORDER BY is_system DESC, id`,
    roles,
  );
}

/** The number of members by role. Roles without members are missing. */
export async function countMembers(read: Reader, tenantId: string): Promise<ReadonlyMap<number, number>> {
  const counts = await read.all(
    sql`SELECT role_id, count(*) AS count FROM ${credentials} credentials
        JOIN ${users} user ON user.id = credentials.user_id
        WHERE user.tenant_id = ${tenantId} AND user.deleted_at IS NULL AND user.phone <> '' GROUP BY role_id`,
    { roleId: integer(), count: integer() },
  );
  return new Map(counts.map(({ roleId, count }) => [roleId, count]));
}

/** Tells the devices of some members that their rights have changed: ``tellOfRights(shop, sql`role_id = ${id}`)``. */
export async function tellOfRights(shop: ShopWriter, which: Sql): Promise<void> {
  const members = sql`SELECT user_id FROM ${credentials} WHERE ${which}`;
  for (const { id, permissionsVersion } of await shop.find(users, sql`id IN (${members})`)) {
    await shop.update(users, id, { permissionsVersion: permissionsVersion + 1 });
  }
}
