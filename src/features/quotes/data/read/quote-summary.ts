import { readObject } from '#core/data/json.ts';
import { boolean, integer, nullable, string } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import type { Shaped } from '#core/db/rows.ts';
import { namesOf, type Sql, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { users } from '#core/db/tables/users.ts';
import { currencyOf } from '#core/money/currency.ts';
import { numberToCall } from '#core/shop/number-to-call.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { withUnknownCost } from './unknown-cost.ts';

const fields = {
  ...pick(quotes, 'id', 'number', 'status', 'issuedAt', 'validUntil', 'revision', 'priceTier', 'currency'),
  ...pick(quotes, 'customerId', 'subtotal', 'discountAmount', 'discountPercentBp', 'discountReason'),
  ...pick(
    quotes,
    'pricesIncludeTax',
    'terms',
    'taxTotal',
    'roundingAdjustment',
    'total',
    'costTotal',
    'margin',
  ),
  ...pick(quotes, 'note', 'internalNote', 'refusalReason', 'cancelReason', 'localDirty'),
  ...pick(quotes, 'convertedCaseId', 'convertedSaleId', 'printCounts'),
};

const shape = {
  ...fields,
  customerName: nullable(string()),
  customerPhone: nullable(string()),
  createdByName: nullable(string()),
  deviceCount: integer(),
  firstDevice: nullable(string()),
  counterLineCount: integer(),
  lacksCost: boolean(),
};

/** The name or number on a quote `q` for the customer `cu`. While they can still answer, it follows what was corrected. */
function shown(given: Sql, present: Sql): Sql {
  const own = sql`nullif(trim(${given}), '')`;
  const isOpen = sql`q.status IN ${['draft', 'sent', 'expired']}`;
  return sql`CASE WHEN ${isOpen} THEN coalesce(${present}, ${own}) ELSE coalesce(${own}, ${present}) END`;
}

export const shownName = shown(sql`q.customer_name`, sql`cu.name`);
export const shownPhone = shown(sql`q.customer_phone`, numberToCall);

/** One quote as lists and its page show it. Its cost is null if it is unknown or if this member may not see it. */
export type QuoteSummary = ReturnType<typeof summaryFor>;

/**
 * Reads quotes by the ids that a query finds, in its order.
 *
 *     readQuotes(read, viewer, sql`SELECT q.id FROM ${quotes} q WHERE q.customer_id = ${id}`)
 */
export async function readQuotes(read: Reader, viewer: Viewer, ids: Sql): Promise<QuoteSummary[]> {
  const ofQuote = sql`quote_id = q.id AND deleted_at IS NULL`;
  const rows = await read.all(
    sql`WITH found AS MATERIALIZED (SELECT id, row_number() OVER () AS place FROM (${ids}))
        SELECT ${namesOf(fields, 'q')}, u.name AS created_by_name,
          ${shownName} AS customer_name, ${shownPhone} AS customer_phone,
          (SELECT count(*) FROM ${quoteItems} WHERE ${ofQuote}) AS device_count,
          (SELECT coalesce(nullif(trim(model), ''), brand) FROM ${quoteItems} WHERE ${ofQuote}
           ORDER BY item_index LIMIT 1) AS first_device,
          (SELECT count(*) FROM ${quoteLines} WHERE ${ofQuote} AND quote_item_id IS NULL) AS counter_line_count,
          EXISTS (SELECT 1 FROM ${quoteLines} l WHERE ${ofQuote} AND ${withUnknownCost}) AS lacks_cost
        FROM found JOIN ${quotes} q ON q.id = found.id
        LEFT JOIN ${customers} cu ON cu.id = q.customer_id
        LEFT JOIN ${users} u ON u.id = q.created_by
        ORDER BY found.place`,
    shape,
  );
  return rows.map((row) => summaryFor(viewer, row));
}

function summaryFor({ seesCosts }: Viewer, { printCounts, lacksCost, ...quote }: Shaped<typeof shape>) {
  const printCount = Number(readObject(printCounts).quote);
  return {
    ...quote,
    ...((!seesCosts || lacksCost) && { costTotal: null, margin: null }),
    currency: currencyOf(quote.currency),
    // A quote that was reopened on this device keeps its old reason until the server has answered.
    refusalReason: quote.status === 'refused' ? quote.refusalReason : null,
    /** How many prints the server has counted. */
    printCount: Math.trunc(printCount) || 0,
  };
}
