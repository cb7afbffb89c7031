import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { branches } from '#core/db/tables/branches.ts';
import { queryOfWorkplace, shopQueryBy } from './shop-query.ts';
import type { OfShop } from './viewer.ts';

/** The branch where the member works, to be named beside what concerns it alone. Undefined if the shop has a single one. */
export const workplaceNameProvider = queryOfWorkplace('workplaceName', undefined, (read, place) =>
  readBranchName(read, place, place.branchId),
);

/** The same for any branch, by its id. */
export const branchNameProvider = shopQueryBy('branchName', undefined, readBranchName);

async function readBranchName(
  read: Reader,
  { tenantId }: OfShop,
  branchId: string | null,
): Promise<string | undefined> {
  const branch = await read.first(
    sql`SELECT name FROM ${branches}
        WHERE id = ${branchId} AND (SELECT count(*) FROM ${branches} WHERE ${liveRowsOf(tenantId)}) > 1`,
    pick(branches, 'name'),
  );
  return branch?.name;
}
