import { inBranchesOf, liveRowsOf, within } from '#core/db/conditions.ts';
import { withoutSamples } from '#core/db/sample-rows.ts';
import { every, type Sql, sql } from '#core/db/sql.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { type Period, periodBounds } from '#core/time/period.ts';

/** What is paid in or given back. A write-off moves no money. */
const moneyMoves = ['deposit', 'partial', 'final', 'refund', 'reversal'];

/**
 * A condition on the payments `p`: money that came in, or went back as a negative amount, in those days. Credit that a
 * customer uses up came in earlier.
 */
export function receivedIn(period: Period, shop: OfShop): Sql {
  return every(
    liveRowsOf(shop.tenantId, 'p'),
    inBranchesOf(shop, 'p'),
    within(periodBounds(period), sql`p.received_at`),
    sql`p.type IN ${moneyMoves} AND p.method <> 'customer_credit'`,
    withoutSamples(sql`p.case_id`),
    withoutSamples(sql`p.customer_id`),
  );
}
