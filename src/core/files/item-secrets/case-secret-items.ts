import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

/** The devices of a repair whose unlock code the server has: only it can show them. */
export const caseSecretItemsProvider = queryOfCase('caseSecretItems', new Set<string>(), listSecretItems);

async function listSecretItems(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<ReadonlySet<string>> {
  const rows = await read.all(
    sql`SELECT s.case_item_id FROM ${itemSecrets} s JOIN ${caseItems} i ON i.id = s.case_item_id
        WHERE i.case_id = ${caseId} AND ${liveRowsOf(tenantId, 's')}`,
    pick(itemSecrets, 'caseItemId'),
  );
  return new Set(rows.map(({ caseItemId }) => caseItemId));
}
