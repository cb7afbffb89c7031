import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { queryOfCase } from '#core/shop/case-viewer.ts';

/** The prices that a repair's devices were offered at, device by device, in the order they were made. */
export const caseQuotesProvider = queryOfCase('caseQuotes', [], (read, tenantId, caseId) =>
  read.all(
    sql`SELECT * FROM ${quoteVersions} WHERE case_id = ${caseId} AND ${liveRowsOf(tenantId)}
        ORDER BY case_item_id, version`,
    pick(quoteVersions, 'id', 'caseItemId', 'version', 'amount', 'status'),
  ),
);
