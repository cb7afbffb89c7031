import { sumOf } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { isReductionAllowed, reductionOf } from '#core/money/reduction.ts';
import type { Writers } from '#core/sync/rights/asked.ts';
import type { Member } from '../../accounts/member.ts';
import { readPricedQuote } from '../../rules/quotes/quote-figures.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { PushOperation } from '../operation.ts';
import { readListPrices } from './list-prices.ts';
import { everybodyBehind, writersOf } from './refuse-forbidden.ts';

/** The lines and discounts of a sale or a quote. */
type Priced = Parameters<typeof reductionOf>;

/**
 * Looks for sales, quotes and parts of repairs that cost less than anybody behind them may ask, by prices and discounts
 * together. Called before an action is carried out; the returned function finds what it has made too cheap.
 *
 *     const findReduction = await watchReductions(shop, member, action);
 *     // … carry out the action
 *     const tooCheap = await findReduction();
 */
export async function watchReductions(
  shop: ShopWriter,
  sender: Member,
  action: readonly PushOperation[],
): Promise<() => Promise<PushOperation | undefined>> {
  const made = action.filter(({ entity, op }) => entity in readNew && op === 'create');
  const offered = await quotesIn(shop, action);
  const before = new Map<string, Priced | undefined>();
  for (const id of offered.keys()) before.set(id, await readQuote(shop, id));
  return async () => {
    for (const operation of made) {
      const prices = { now: await readNew[operation.entity]!(shop, operation.entity_id) };
      if (!(await mayAnybodyAsk(shop, sender, operation, prices))) return operation;
    }
    for (const [id, operation] of offered) {
      const prices = { now: await readQuote(shop, id), before: before.get(id) };
      if (!(await mayAnybodyAsk(shop, sender, operation, prices))) return operation;
    }
    return undefined;
  };
}

interface Prices {
  readonly now: Priced | undefined;
  readonly before?: Priced | undefined;
}

async function mayAnybodyAsk(
  shop: ShopWriter,
  sender: Member,
  operation: PushOperation,
  prices: Prices,
): Promise<boolean> {
  if (mayAsk(writersOf([sender]), prices)) return true;
  return mayAsk(writersOf(await everybodyBehind(shop, sender, operation)), prices);
}

function mayAsk({ may, highestDiscount = 100 }: Writers, { now, before }: Prices): boolean {
  if (!now) return true;
  // A colleague may have set the price of a line. It stays, whatever else changes in the quote.
  const hasStood = ({ unitPrice, listPrice }: Priced[0][number]) =>
    [now, before].every((priced) =>
      priced?.[0].some((line) => line.unitPrice === unitPrice && line.listPrice === listPrice),
    );
  const reductionIn = ([lines, discounts]: Priced) =>
    reductionOf(
      lines.map((line) => (may('cases.set_price') || hasStood(line) ? { ...line, listPrice: null } : line)),
      discounts,
    );
  const highest = may('discounts.apply') ? Math.round(highestDiscount * 100) : 0;
  return isReductionAllowed(reductionIn(now), highest, before && reductionIn(before));
}

async function readSale(shop: ShopWriter, id: string): Promise<Priced | undefined> {
  const sale = await shop.read(sales, id);
  if (!sale) return undefined;
  const lines = await shop.find(saleLines, sql`sale_id = ${id}`);
  const listPrice = await readListPrices(shop, lines);
  // A long sale is sent in several batches, and the rest of its lines may come with the next.
  const unitPrice = sale.subtotal - sumOf(lines, ({ lineTotal }) => lineTotal);
  const others = { qty: 1, unitPrice: Math.max(0, unitPrice), listPrice: null };
  return [[...lines.map((line) => ({ ...line, listPrice: listPrice(line) })), others], [sale.discountAmount]];
}

async function readPartOfRepair(shop: ShopWriter, id: string): Promise<Priced | undefined> {
  const part = await shop.read(caseParts, id);
  if (!part) return undefined;
  const { partId, qty, sellPrice: unitPrice } = part;
  const line = { partId, qty, unitPrice, priceTier: 'retail' } as const;
  const listPrice = await readListPrices(shop, [line]);
  return [[{ ...line, listPrice: listPrice(line) }], []];
}

/** What has its price from the start. */
const readNew: Readonly<Record<string, (shop: ShopWriter, id: string) => Promise<Priced | undefined>>> = {
  [sales.name]: readSale,
  [caseParts.name]: readPartOfRepair,
};

async function readQuote(shop: ShopWriter, id: string): Promise<Priced | undefined> {
  const quote = await shop.read(quotes, id);
  if (!quote || quote.deletedAt !== null) return undefined;
  const { devices, counterLines, totals } = await readPricedQuote(shop, quote);
  const lines = [...devices.flatMap((device) => device.lines), ...counterLines];
  const listPrice = await readListPrices(shop, lines);
  const work = devices.map(({ laborPrice }) => ({ qty: 1, unitPrice: laborPrice, listPrice: null }));
  const discounts = [...lines.map(({ discountAmount }) => discountAmount), totals.discount];
  return [
    [...lines.map((line) => ({ ...line, listPrice: listPrice(line) })), ...work],
    [...discounts, ...totals.devices.map(({ discount }) => discount)],
  ];
}

/** The quotes whose prices an action may change, each with its first operation. */
async function quotesIn(
  shop: ShopWriter,
  action: readonly PushOperation[],
): Promise<ReadonlyMap<string, PushOperation>> {
  const found = new Map<string, PushOperation>();
  for (const operation of action) {
    const id = await quoteOf(shop, operation);
    if (id !== undefined && !found.has(id)) found.set(id, operation);
  }
  return found;
}

async function quoteOf(
  shop: ShopWriter,
  { entity, entity_id: id, op, changes }: PushOperation,
): Promise<string | undefined> {
  if (entity === quotes.name) {
    return op === 'create' || 'discount_amount' in changes || 'discount_percent_bp' in changes
      ? id
      : undefined;
  }
  const content = [quoteItems, quoteLines].find(({ name }) => name === entity);
  if (!content) return undefined;
  if (typeof changes.quote_id === 'string') return changes.quote_id;
  return ((await shop.read(content, id)) as Row<typeof quoteLines> | undefined)?.quoteId;
}
