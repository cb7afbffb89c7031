/*
 * Works out which price the customer last heard for each device. It takes the time of the latest
 * quote message that went out in the current cycle, then the newest price of each device named up
 * to that time.
 */
import { money, uuid } from '#core/db/column.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { inCurrentCycle } from '#core/db/current-cycle.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { messages } from '#core/db/tables/messages.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

type Prices = ReadonlyMap<string, number>;

const none: Prices = new Map();

export const toldPricesProvider = queryOfCase('toldPrices', none, readToldPrices);

/** What each device cost when the customer was last written its price, by the device's id. */
export async function readToldPrices(read: Reader, { tenantId }: OfShop, caseId: string): Promise<Prices> {
  // Without such a message `max` gives NULL, the comparison below is then never true, and the
  // result is an empty map.
  const lastMessage = sql`SELECT max(m.sent_at) FROM ${messages} m JOIN ${cases} c ON c.id = m.case_id
    WHERE c.id = ${caseId} AND m.event = 'quote_ready' AND ${liveRowsOf(tenantId, 'm')}
      AND m.status NOT IN ('queued', 'cancelled', 'failed') AND ${inCurrentCycle(sql`m.sent_at`)}`;
  const offered = await read.all(
    sql`SELECT case_item_id, amount FROM ${quoteVersions}
        WHERE case_id = ${caseId} AND ${liveRowsOf(tenantId)} AND created_at <= (${lastMessage})
        ORDER BY created_at, version`,
    { caseItemId: uuid(), amount: money() },
  );
  // A later entry replaces an earlier one with the same key, so the ascending order of the query
  // makes the newest price win.
  return new Map(offered.map(({ caseItemId, amount }) => [caseItemId, amount]));
}
