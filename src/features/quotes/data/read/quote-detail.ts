import { groupBy } from '#core/data/group-by.ts';
import { boolean, nullable, string } from '#core/db/column.ts';
import { liveRowsOf, rowsInReach } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { storedText } from '#core/l10n/stored-text.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { Viewer } from '#core/shop/viewer.ts';
import { readPaperPrints } from '#printing/log/paper-prints.ts';
import { readQuotes } from './quote-summary.ts';
import { withUnknownCost } from './unknown-cost.ts';

export type QuoteDetail = NonNullable<Awaited<ReturnType<typeof readQuoteDetail>>>;
/** A device of a quote, with its lines. */
export type QuoteItem = QuoteDetail['devices'][number];
/** `unitCost` is null if it is unknown or if this member may not see it. */
export type QuoteLine = QuoteDetail['counterLines'][number];

/** A quote with its devices and lines, live. Undefined if there is none that this member may see. */
export const quoteDetailProvider = shopQueryBy(
  'quoteDetail',
  undefined,
  async (read, viewer, quoteId: string) => {
    const [quote, ours] = await Promise.all([
      readQuoteDetail(read, viewer, quoteId),
      readPaperPrints(read, [quoteId]),
    ]);
    // The latest prints of this device may not be counted by the server yet.
    return quote && { ...quote, printCount: Math.max(quote.printCount, ours.get(quoteId) ?? 0) };
  },
);

export async function readQuoteDetail(read: Reader, viewer: Viewer, quoteId: string) {
  const ofQuote = sql`quote_id = ${quoteId} AND ${liveRowsOf(viewer.tenantId)}`;
  const isTheirs = every(sql`q.id = ${quoteId}`, rowsInReach(viewer, 'q'));
  const [[quote], items, lines] = await Promise.all([
    readQuotes(read, viewer, sql`SELECT q.id FROM ${quotes} q WHERE ${isTheirs}`),
    read.all(
      sql`SELECT i.*, d.name AS category_name, d.name_i18n AS category_names
          FROM ${quoteItems} i LEFT JOIN ${deviceCategories} d ON d.id = i.device_category_id
          WHERE i.quote_id = ${quoteId} AND ${liveRowsOf(viewer.tenantId, 'i')} ORDER BY i.item_index`,
      { ...quoteItems.columns, categoryName: nullable(string()), categoryNames: nullable(string()) },
    ),
    read.all(
      // The price of a part that nobody has priced is typed, as with an open one.
      sql`SELECT *, (SELECT iif(sell_price = 0, 'open', price_mode) FROM ${parts} WHERE id = part_id) AS price_mode,
            ${withUnknownCost} AS lacks_cost
          FROM ${quoteLines} l WHERE ${ofQuote} ORDER BY line_index`,
      { ...quoteLines.columns, priceMode: nullable(parts.columns.priceMode), lacksCost: boolean() },
    ),
  ]);
  if (!quote) return undefined;
  const shown = lines.map(({ lacksCost, ...line }) => ({
    ...line,
    unitCost: viewer.seesCosts && !lacksCost ? line.unitCost : null,
  }));
  const linesOf = groupBy(shown, ({ quoteItemId }) => quoteItemId);
  return {
    ...quote,
    devices: items.map(({ categoryName, categoryNames, ...item }) => ({
      ...item,
      category: categoryName === null ? null : storedText(categoryName, categoryNames),
      lines: linesOf.get(item.id) ?? [],
    })),
    counterLines: shown.filter(({ quoteItemId }) => quoteItemId === null),
  };
}
