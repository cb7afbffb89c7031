/*
 * Prices a quote from its devices, lines and terms, and stores the result. `quoteFigures` picks
 * the quotes to recalculate, `writeFigures` writes the amounts to devices, lines and quote, and
 * `readPricedQuote` does the calculation without writing anything, so it can also serve callers
 * that only want the amounts. The terms come from the caller, or else from the quote and the
 * shop's settings together.
 */
import { groupBy } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { currencyOf } from '#core/money/currency.ts';
import { type PriceSettings, priceSettingsOf } from '#core/shop/price-settings.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { computeQuoteTotals, keptTerms, quoteActions, termsOf } from '#features/quotes/data/index.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { type Rule, through } from '../settle.ts';

/** Quotes without an answer from the customer, including expired ones. */
export const unanswered = [...quoteActions.answer, 'expired'] as const;

/**
 * Calculates a quote again when its devices or lines change. Answered quotes keep their amounts. Sending or extending a
 * quote does not change its price, even if the shop's settings have changed.
 */
export const quoteFigures: Rule = {
  follows: [through(quoteItems, 'quoteId'), through(quoteLines, 'quoteId')],
  async bringUpToDate(shop, ids) {
    // The ids are those of quotes whose devices or lines have changed. The status is checked here,
    // so a late change to a line does not alter what the customer has answered to.
    for (const quote of await shop.find(quotes, sql`id IN ${ids} AND status IN ${unanswered}`)) {
      await writeFigures(shop, quote);
    }
  },
};

/**
 * Without `prices`, the terms are worked out by `termsFor`. A caller that passes them decides the
 * terms itself, and they are then stored on the quote as well.
 */
export async function writeFigures(
  shop: ShopWriter,
  quote: Row<typeof quotes>,
  prices?: PriceSettings,
): Promise<void> {
  const { devices, counterLines, totals, terms } = await readPricedQuote(shop, quote, prices);
  // Takes `lines` off again, so that `item` has only the columns of its row. Totals are matched by
  // position, in the order that `readPricedQuote` has set.
  for (const [index, { lines, ...item }] of devices.entries()) {
    const { discount: discountAmount, subtotal, lineTotals } = totals.devices[index]!;
    await shop.updateIfChanged(quoteItems, item, { discountAmount, subtotal });
    for (const [place, line] of lines.entries()) {
      await shop.updateIfChanged(quoteLines, line, { lineTotal: lineTotals[place]! });
    }
  }
  for (const [index, line] of counterLines.entries()) {
    await shop.updateIfChanged(quoteLines, line, { lineTotal: totals.counterLineTotals[index]! });
  }
  const { subtotal, discount: discountAmount, taxTotal, roundingAdjustment, total } = totals;
  const { costTotal, margin } = totals;
  // The terms are stored beside the amounts that they led to, so that the next calculation can
  // start from the quote and not from the settings alone.
  await shop.updateIfChanged(quotes, quote, {
    subtotal,
    discountAmount,
    taxTotal,
    roundingAdjustment,
    total,
    costTotal,
    margin,
    terms: keptTerms(terms),
  });
}

/** The devices and lines of a quote, with the amounts that they come to. */
export async function readPricedQuote(shop: ShopWriter, quote: Row<typeof quotes>, prices?: PriceSettings) {
  const terms = prices ?? (await termsFor(shop, quote));
  const { taxEnabled, roundTotalTo: roundTo } = terms;
  const ofQuote = sql`quote_id = ${quote.id}`;
  // Both sorts decide the positions by which `writeFigures` later finds each subtotal and line
  // total.
  const items = (await shop.find(quoteItems, ofQuote)).sort((a, b) => a.itemIndex - b.itemIndex);
  const lines = (await shop.find(quoteLines, ofQuote)).sort((a, b) => a.lineIndex - b.lineIndex);
  const byItem = groupBy(lines, ({ quoteItemId }) => quoteItemId);
  // Lines without a device would otherwise be lost: they are grouped under null, which no device
  // asks for.
  const counterLines = lines.filter(({ quoteItemId }) => quoteItemId === null);
  // A device without lines gets an empty list and is still priced.
  const devices = items.map((item) => ({ ...item, lines: byItem.get(item.id) ?? [] }));
  const totals = computeQuoteTotals({ ...quote, devices, counterLines, taxEnabled, roundTo });
  return { devices, counterLines, totals, terms };
}

/**
 * Passes the quote along with the current settings, in the quote's own currency, so that `termsOf`
 * can take account of what the quote has kept.
 */
async function termsFor({ tx, tenantId }: ShopWriter, quote: Row<typeof quotes>) {
  return termsOf(quote, priceSettingsOf(await readTenantSettings(tx, tenantId), currencyOf(quote.currency)));
}
