import { newId } from '#core/data/new-id.ts';
import type { Row } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { addDays, dayOf } from '#core/time/day.ts';
import { draftOfQuote } from '#features/quotes/data/draft/draft-of-quote.ts';
import { partLine, type QuoteDraft } from '#features/quotes/data/draft/quote-draft.ts';
import { type QuoteAction, quoteActions } from '#features/quotes/data/quote-actions.ts';
import type { QuoteRules } from '#features/quotes/data/quote-rules.ts';
import { readQuoteDetail } from '#features/quotes/data/read/quote-detail.ts';
import { duplicateQuote } from '#features/quotes/data/write/duplicate-quote.ts';
import {
  answerQuote,
  cancelQuote,
  deleteQuote,
  extendQuote,
  reopenQuote,
  sendQuote,
} from '#features/quotes/data/write/move-quote.ts';
import { changeQuote, createQuote } from '#features/quotes/data/write/save-quote.ts';
import { someDiscount, someLine, someQuote, someRules } from '#features/quotes/testing/some-quote.ts';
import { offeredTo, one, type Shop, type Work } from './work.ts';

const rulesOf = ({ permissions, now }: Shop): QuoteRules => someRules({}, { permissions, today: dayOf(now) });

const write: Work = async (shop) => {
  const { writer, database, random, news, permissions } = shop;
  const part = await one({ tx: database, random }, parts);
  const rules = rulesOf(shop);
  const draft = someQuote(
    {
      ...(permissions.has('discounts.apply') && { discount: someDiscount({ discountPercentBp: 500 }) }),
      counterLines: [...(part ? [partLine(part, 'retail', 'DZD')] : []), someLine({ unitPrice: news })],
    },
    rules,
  );
  await writer.transaction(createQuote, draft, rules);
};

/** Mostly actions that the quote's status allows. The app refuses the others before it writes anything. */
const goOn: Work = async (shop) => {
  const { random, database } = shop;
  const quote = await one({ tx: database, random }, quotes);
  if (!quote) return;
  const all = Object.keys(quoteActions) as QuoteAction[];
  const open = all.filter((action) => (quoteActions[action] as readonly string[]).includes(quote.status));
  await steps[random.pick(open.length > 0 && random.chance(0.9) ? open : all)](shop, quote);
};

const steps: Record<QuoteAction, (shop: Shop, quote: Row<typeof quotes>) => Promise<unknown>> = {
  async edit(shop, { id }) {
    const { writer, database, random, news, permissions } = shop;
    const viewer = someViewer({ seesCosts: permissions.has('parts.view_buy_price') });
    const detail = await readQuoteDetail(database, viewer, id);
    if (!detail) return;
    const before = draftOfQuote(detail);
    const changes: Partial<QuoteDraft> = random.pick([
      { note: String(news) },
      { counterLines: [...before.counterLines, someLine({ unitPrice: news })] },
      { counterLines: before.counterLines.slice(1) },
      { devices: before.devices.map((device) => ({ ...device, laborPrice: news })) },
    ]);
    await writer.transaction(changeQuote, { before, draft: { ...before, ...changes } }, rulesOf(shop));
  },
  send: ({ writer }, { id }) => writer.transaction(sendQuote, id),
  answer({ writer, random, news, now, userId }, { id: quoteId }) {
    return writer.transaction(answerQuote, {
      quoteId,
      isAccepted: random.chance(0.5),
      // Shows in the data whose answer was stored.
      channel: userId === 'amel' ? 'call' : 'visit',
      reason: String(news),
      today: dayOf(now),
    });
  },
  reopen: ({ writer }, { id }) => writer.transaction(reopenQuote, id),
  extend({ writer, now }, { id: quoteId }) {
    const today = dayOf(now);
    return writer.transaction(extendQuote, { quoteId, validUntil: addDays(today, 7), today });
  },
  cancel: ({ writer, news }, { id: quoteId }) =>
    writer.transaction(cancelQuote, { quoteId, reason: `Erreur ${news}` }),
  delete: ({ writer }, { id }) => writer.transaction(deleteQuote, id),
};

const duplicate: Work = async (shop) => {
  const { writer, database, random, permissions } = shop;
  const quote = await one({ tx: database, random }, quotes);
  if (!quote) return;
  const keepsPrices = permissions.has('cases.set_price') && random.chance(0.5);
  const copy = { id: newId(), quoteId: quote.id, keepsPrices };
  await writer.transaction(duplicateQuote, copy, rulesOf(shop));
};

export const quoteWork = offeredTo(['quotes.manage'], write, goOn, goOn, goOn, duplicate);
