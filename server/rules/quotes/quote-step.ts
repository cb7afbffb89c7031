import type { QuoteStatus } from '#core/codes/sales.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { readVisitBill } from '#core/money/visit-bill.ts';
import { dayOf } from '#core/time/day.ts';
import { isPartlyConverted, isQuoteActionAllowed, type QuoteAction } from '#features/quotes/data/index.ts';
import type { Member } from '../../accounts/member.ts';
import { Refusal } from '../../http/refusal.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import type { Step } from '../../sync/apply-operation.ts';
import { Conflict } from '../../sync/conflict.ts';
import type { PushOperation } from '../../sync/operation.ts';
import { termsHeldOn } from '../../sync/rights/held-rights.ts';
import { sequenceOf } from '../document-numbers.ts';
import { readZone } from '../shop-zone.ts';
import { costOf } from '../stock/hidden-costs.ts';
import { readPricedQuote, writeFigures } from './quote-figures.ts';

type Quote = Row<typeof quotes>;

/**
 * What happens when a quote changes. Refuses an action if another device has changed the status so that it is no longer
 * possible.
 */
export const quoteStep: Step = async (shop, operation, member, before) => {
  const { op, entity_id: id, changes } = operation;
  if (op === 'create') {
    const quote = (await shop.read(quotes, id))!;
    await shop.update(quotes, id, { numberSeq: sequenceOf(quote.number) });
    return;
  }
  const quote = before as Quote;
  const action = actionOf(operation);
  refuseOtherStatus(action, changes.status);
  if (action === 'send') await tellApart(shop, member, quote, operation);
  if (action === 'send' && quote.status !== 'draft') {
    // The quote was only printed again, on a device that did not know its newer status.
    await setStatus(shop, id, quote.status);
    return;
  }
  // Another member has already done the same.
  if (changes.status === quote.status && action !== 'extend') return;
  refuseIfOver(action, quote);
  if (changes.status !== undefined) await setStatus(shop, id, changes.status as QuoteStatus);
  await followUps[action]?.(shop, quote);
};

/**
 * Gives a quote its second revision if the customer got the first at another total: its price was changed before the device that
 * handed it out had heard of that.
 */
async function tellApart(
  shop: ShopWriter,
  { deviceId }: Member,
  quote: Quote,
  { meta }: PushOperation,
): Promise<void> {
  const handedOut = meta?.total;
  // Older versions of the app don't say which total they handed out.
  if (typeof handedOut !== 'number' || quote.revision > 1) return;
  // A draft would follow what the shop has set since. What is handed out keeps its terms.
  const { totals, terms } = await readPricedQuote(shop, { ...quote, status: 'sent' });
  if (totals.total === handedOut) return;
  // The device had not heard that the shop had changed its terms. Those by which it came to its total count.
  const known = quote.status === 'draft' ? await termsHeldOn(shop.tx, deviceId, shop.now) : [];
  for (const bill of known) {
    const prices = { ...terms, ...readVisitBill(bill)?.terms };
    const priced = await readPricedQuote(shop, quote, prices);
    if (priced.totals.total === handedOut) return writeFigures(shop, quote, prices);
  }
  await shop.update(quotes, quote.id, { revision: 2 });
}

type FollowUp = (shop: ShopWriter, before: Quote) => Promise<void>;

const followUps: Readonly<Partial<Record<QuoteAction, FollowUp>>> = {
  async edit(shop, before) {
    await writeFigures(shop, (await shop.read(quotes, before.id))!);
    if (before.status === 'draft') return;
    // The customer still has the old version of the quote.
    await shop.update(quotes, before.id, { revision: before.revision + 1 });
    await bringBack(shop, before);
  },
  extend: bringBack,
  async answer(shop, { id, status }) {
    const { decidedAt } = (await shop.read(quotes, id))!;
    // The quote was reopened after this answer was given.
    if (decidedAt === null) await setStatus(shop, id, status);
  },
  async reopen(shop, { id, status }) {
    const { decidedAt } = (await shop.read(quotes, id))!;
    // The customer was asked again after the quote was reopened.
    if (decidedAt !== null) await setStatus(shop, id, status);
  },
  async delete(shop, { id }) {
    const ofQuote = sql`quote_id = ${id}`;
    for (const line of await shop.find(quoteLines, ofQuote)) await shop.delete(quoteLines, line.id);
    for (const item of await shop.find(quoteItems, ofQuote)) await shop.delete(quoteItems, item.id);
  },
};

/** The status follows from the actions, not from which device wrote it last. */
async function setStatus(shop: ShopWriter, id: string, status: QuoteStatus): Promise<void> {
  await shop.updateIfChanged(quotes, (await shop.read(quotes, id))!, { status });
}

/** Reopens an expired quote if it is now valid for longer. */
async function bringBack(shop: ShopWriter, { id, status }: Quote): Promise<void> {
  const { validUntil } = (await shop.read(quotes, id))!;
  const stands = validUntil >= dayOf(shop.now, await readZone(shop));
  if (status === 'expired' && stands) await setStatus(shop, id, 'sent');
}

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

/** The statuses that each action can give to a quote. Actions without an entry do not change the status. */
const results: Readonly<Partial<Record<QuoteAction, readonly QuoteStatus[]>>> = {
  send: ['sent'],
  answer: ['accepted', 'refused'],
  reopen: ['sent'],
  extend: ['sent'],
  cancel: ['cancelled'],
};

function refuseOtherStatus(action: QuoteAction, status: unknown): void {
  if (status !== undefined && !results[action]?.includes(status as QuoteStatus)) {
    throw new Refusal(422, 'quote_invalid_transition');
  }
}

function refuseIfOver(action: QuoteAction, quote: Quote): void {
  // On an expired quote the app only offers to extend it. Any other action was done before its device knew that the
  // quote had expired.
  const status = quote.status === 'expired' && action !== 'extend' ? 'sent' : quote.status;
  if (!isQuoteActionAllowed(action, status)) {
    throw new Conflict(action === 'edit' ? 'quote_read_only' : 'quote_invalid_transition');
  }
  if (action === 'cancel' && isPartlyConverted(quote)) throw new Conflict('quote_partly_converted');
}

/** The devices and lines of a quote can only change while the quote can be edited. */
export const quoteContentStep: Step = async (shop, operation, _, before) => {
  const table = operation.entity === quoteItems.name ? quoteItems : quoteLines;
  const { quoteId } = (before ?? (await shop.read(table, operation.entity_id))) as Row<typeof quoteLines>;
  const quote = await shop.read(quotes, quoteId);
  if (quote) refuseIfOver('edit', quote);
  if (table === quoteItems && operation.op === 'delete') await refuseWithNewLines(shop, operation.entity_id);
  if (table !== quoteLines || operation.op !== 'create') return;
  await refuseWithoutDevice(shop, operation.entity_id);
  await fillCost(shop, operation.entity_id);
};

/** The lines that its author knew were deleted before the device. What is left was added by a colleague meanwhile. */
async function refuseWithNewLines(shop: ShopWriter, itemId: string): Promise<void> {
  const left = await shop.find(quoteLines, sql`quote_item_id = ${itemId}`);
  if (left.length > 0) throw new Conflict('version_conflict');
}

/** A line of a device that a colleague has removed would be on no page. */
async function refuseWithoutDevice(shop: ShopWriter, id: string): Promise<void> {
  const { quoteItemId } = (await shop.read(quoteLines, id))!;
  const device = quoteItemId === null ? undefined : await shop.read(quoteItems, quoteItemId);
  if (device && device.deletedAt !== null) throw new Conflict('entity_deleted');
}

/** Adds the cost of a part, which the author of the line may not be allowed to see. */
async function fillCost(shop: ShopWriter, id: string): Promise<void> {
  const line = (await shop.read(quoteLines, id))!;
  const unitCost = line.unitCost || ((await costOf(shop, line.partId)) ?? 0);
  await shop.updateIfChanged(quoteLines, line, { unitCost });
}
