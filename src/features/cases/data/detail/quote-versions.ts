import { liveRowsOf } from '#core/db/conditions.ts';
import type { Shaped } from '#core/db/rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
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

/** Whether a later offer replaced this one before the customer answered. */
export function isOutdated(
  { caseItemId, version, status }: QuoteVersion,
  versions: readonly QuoteVersion[],
): boolean {
  const hasLater = versions.some((other) => other.caseItemId === caseItemId && other.version > version);
  return status === 'superseded' || (status === 'proposed' && hasLater);
}

/** Whether the customer still has to answer this offer. */
export function isAwaited(version: QuoteVersion, versions: readonly QuoteVersion[]): boolean {
  return version.status === 'proposed' && !isOutdated(version, versions);
}
