import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

/** Everybody who works in the shop now, by name. A repair can be given to any of them. */
export const techniciansProvider = shopQuery('technicians', [], listTechnicians);

export function listTechnicians(read: Reader, { tenantId }: OfShop) {
  return read.all(
    sql`SELECT id, name FROM ${users} WHERE ${liveRowsOf(tenantId)} AND status = 'active' ORDER BY name`,
    pick(users, 'id', 'name'),
  );
}
