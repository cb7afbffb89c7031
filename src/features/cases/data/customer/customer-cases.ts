import { cameIn } from '#core/db/current-cycle.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { visibleTo } from '#core/shop/viewer.ts';
import { readCases } from '../case-summary.ts';

/** A customer's repairs that the member may see, newest first. */
export const customerCasesProvider = shopQueryBy('customerCases', [], (read, viewer, customerId: string) =>
  readCases(
    read,
    sql`SELECT c.id FROM ${cases} c WHERE c.customer_id = ${customerId} AND ${visibleTo(viewer)}
        ORDER BY ${cameIn} DESC, c.id DESC`,
  ),
);
