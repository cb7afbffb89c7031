import { liveRowsOf } from '#core/db/conditions.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { type PricedDevice, standingOffer } from '#core/money/device-price.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';

const shape = pick(quoteVersions, 'id', 'caseItemId', 'version', 'amount', 'status');

type QuoteVersion = Shaped<typeof shape>;

/** All prices that were offered for a repair, device by device, oldest first. */
export const caseQuotesProvider = queryOfCase('caseQuotes', [], (read, { tenantId }, caseId) =>
  read.all(
    sql`SELECT * FROM ${quoteVersions} WHERE case_id = ${caseId} AND ${liveRowsOf(tenantId)}
        ORDER BY case_item_id, version`,
    shape,
  ),
);

/** The ids of the offers that the customer still has to answer. An unanswered one that is not among them was replaced. */
export function awaitedOffers(
  devices: readonly (PricedDevice & { readonly id: string })[],
  versions: readonly QuoteVersion[],
): string[] {
  return devices.flatMap((device) => {
    const newestFirst = versions.filter(({ caseItemId }) => caseItemId === device.id).reverse();
    const offer = standingOffer(device, newestFirst);
    return offer?.status === 'proposed' ? [offer.id] : [];
  });
}
