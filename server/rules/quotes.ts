/*
 * Guards the status of quotes and works out their amounts. `quoteStep` handles a single operation:
 * `actionOf` names what the device wanted, and the status before the change decides whether that
 * is allowed. `quoteFigures` then recalculates quotes that can still be edited, through
 * `writeFigures`, which loads devices and lines, computes the totals and stores them on all three
 * tables.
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
import { isQuoteActionAllowed, type QuoteAction, quoteActions } from '#features/quotes/data/quote-actions.ts';
import { computeQuoteTotals } from '#features/quotes/data/quote-totals.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { Conflict, type Step } from '../sync/apply-operation.ts';
import type { PushOperation } from '../sync/operation.ts';
import { sequenceOf } from './document-numbers.ts';
import { type Rule, through } from './settle.ts';

type Quote = Row<typeof quotes>;

/** An action that the quote's status no longer allows was overtaken by another device's. */
export const quoteStep: Step = async (shop, operation, _, before) => {
  const { op, entity_id: id, changes } = operation;
  if (op === 'create') {
    const quote = (await shop.read(quotes, id))!;
    await shop.update(quotes, id, { numberSeq: sequenceOf(quote.number) });
    return;
  }
  // The row as it was before this operation. Its status has to be judged, not the one that the
  // operation brings.
  const quote = before as Quote;
  const action = actionOf(operation);
  // Somebody else has done the same already.
  if (changes.status === quote.status && action !== 'extend') return;
  // A refused quote that gets `accepted` ends here as an invalid transition, whereas a second
  // `refused` has already returned above.
  if (!isQuoteActionAllowed(action, quote.status)) {
    throw new Conflict(action === 'edit' ? 'quote_read_only' : 'quote_invalid_transition');
  }
  // Only changes to a quote that the customer may have seen count as a new revision. Drafts can
  // change freely without one.
  if (action === 'edit' && quote.status === 'sent') {
    await shop.update(quotes, id, { revision: quote.revision + 1 });
  }
  if (action === 'reopen') {
    const undecided = { decidedAt: null, decidedBy: null, decisionChannel: null, refusalReason: null };
    await shop.update(quotes, id, undecided);
  }
  if (action === 'delete') {
    const ofQuote = sql`quote_id = ${id}`;
    // Finds lines by quote and not by device, so those that belong to no device go too.
    for (const line of await shop.find(quoteLines, ofQuote)) await shop.delete(quoteLines, line.id);
    for (const item of await shop.find(quoteItems, ofQuote)) await shop.delete(quoteItems, item.id);
  }
};

/**
 * The order matters: a deletion, `reopen` and `extend` come before the word in `action`. A missing
 * or unknown word counts as an edit, which has the strictest message of its own in `quoteStep`.
 */
function actionOf({ op, meta }: PushOperation): QuoteAction {
  if (op === 'delete') return 'delete';
  if (meta?.reopen) return 'reopen';
  if (meta?.extend) return 'extend';
  const actions: Readonly<Record<string, QuoteAction>> = {
    sent: 'send',
    decision: 'answer',
    cancel: 'cancel',
  };
  return actions[String(meta?.action)] ?? 'edit';
}

/** The amounts of quotes that can still change. What the customer has answered to stands. */
export const quoteFigures: Rule = {
  follows: [through(quotes, 'id'), through(quoteItems, 'quoteId'), through(quoteLines, 'quoteId')],
  async bringUpToDate(shop, ids) {
    const settings = await readTenantSettings(shop.tx, shop.tenantId);
    for (const quote of await shop.find(quotes, sql`id IN ${ids} AND status IN ${quoteActions.edit}`)) {
      // Settings are read once for all quotes, but prices depend on the currency of each.
      await writeFigures(shop, quote, priceSettingsOf(settings, currencyOf(quote.currency)));
    }
  },
};

export async function writeFigures(shop: ShopWriter, quote: Quote, prices: PriceSettings): Promise<void> {
  const ofQuote = sql`quote_id = ${quote.id}`;
  // The totals come back as arrays without ids and are matched by position, so the order fixed
  // here must stay the same until they are written.
  const items = (await shop.find(quoteItems, ofQuote)).sort((a, b) => a.itemIndex - b.itemIndex);
  const lines = (await shop.find(quoteLines, ofQuote)).sort((a, b) => a.lineIndex - b.lineIndex);
  const byItem = groupBy(lines, ({ quoteItemId }) => quoteItemId);
  // Lines that belong to the quote itself and to no device. They are totalled separately.
  const counterLines = lines.filter(({ quoteItemId }) => quoteItemId === null);
  const devices = items.map((item) => ({ ...item, lines: byItem.get(item.id) ?? [] }));
  const { taxEnabled, roundTotalTo: roundTo } = prices;
  const totals = computeQuoteTotals({ ...quote, devices, counterLines, taxEnabled, roundTo });

  for (const [index, device] of devices.entries()) {
    const { subtotal, lineTotals } = totals.devices[index]!;
    // Takes the row as it was read, since the copy in `devices` also carries `lines`, which is no
    // column.
    await shop.updateIfChanged(quoteItems, items[index]!, { subtotal });
    for (const [place, line] of device.lines.entries()) {
      await shop.updateIfChanged(quoteLines, line, { lineTotal: lineTotals[place]! });
    }
  }
  for (const [index, line] of counterLines.entries()) {
    await shop.updateIfChanged(quoteLines, line, { lineTotal: totals.counterLineTotals[index]! });
  }
  const { subtotal, taxTotal, roundingAdjustment, total, costTotal } = totals;
  // Tax is not the shop's to keep, so it comes off along with the cost: 180,000 with no tax and a
  // cost of 60,000 leaves 120,000.
  const margin = total - taxTotal - costTotal;
  await shop.updateIfChanged(quotes, quote, {
    subtotal,
    taxTotal,
    roundingAdjustment,
    total,
    costTotal,
    margin,
  });
}
