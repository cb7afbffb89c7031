import { nullable, string } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { branches } from '#core/db/tables/branches.ts';
import { queryOfWorkplace, shopQueryBy } from './shop-query.ts';

/**
 * The name of a branch, to be selected. Null in a shop with a single one, where nobody has to be told.
 *
 *     sql`SELECT ${branchNameOf(sql`c.branch_id`)} AS branch_name FROM ${cases} c …`
 */
export function branchNameOf(id: Sql): Sql {
  const other = sql`o.tenant_id = b.tenant_id AND o.id <> b.id AND o.is_active AND ${notDeleted('o')}`;
  return sql`(SELECT b.name FROM ${branches} b WHERE b.id = ${id} AND EXISTS (SELECT 1 FROM ${branches} o WHERE ${other}))`;
}

/** The name of the branch where the member works, and whose drawer they use. Null in a shop with a single one. */
export const workplaceNameProvider = queryOfWorkplace('workplaceName', null, (read, { branchId }) =>
  readBranchName(read, branchId),
);

/** The same for any branch, by its id. */
export const branchNameProvider = shopQueryBy('branchName', null, (read, _viewer, id: string | null) =>
  readBranchName(read, id),
);

async function readBranchName(read: Reader, id: string | null): Promise<string | null> {
  const shape = { name: nullable(string()) };
  const named = await read.first(sql`SELECT ${branchNameOf(sql`${id}`)} AS name`, shape);
  return named?.name ?? null;
}
