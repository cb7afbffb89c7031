import { boolean } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

/**
 * The devices of a repair whose unlock code the server has, each with the device that the code is stored for: one that came
 * back still has its code from the earlier visit.
 */
export const caseSecretItemsProvider = queryOfCase(
  'caseSecretItems',
  new Map<string, string>(),
  listSecretItems,
);

export async function listSecretItems(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<ReadonlyMap<string, string>> {
  const devices = await read.all(
    sql`SELECT id, reopened_from_item_id, EXISTS (
          SELECT 1 FROM ${itemSecrets} s WHERE s.case_item_id = i.id AND ${liveRowsOf(tenantId, 's')}
        ) AS has_code
        FROM ${caseItems} i WHERE case_id = ${caseId} ORDER BY cycle`,
    { ...pick(caseItems, 'id', 'reopenedFromItemId'), hasCode: boolean() },
  );
  const known = new Map<string, string>();
  for (const { id, reopenedFromItemId: former, hasCode } of devices) {
    const holder = hasCode ? id : former && known.get(former);
    if (holder) known.set(id, holder);
  }
  return known;
}
