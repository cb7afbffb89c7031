/*
 * Lets customers answer a quote through a link, without an account. After a push,
 * offerOnlineAnswers issues a ticket for each quote that was newly sent, and quotePages turns the
 * ticket back into a shop and a quote. The page takes an answer only while the quote is open and
 * its total is the one shown; takeAnswer then stores it and notifies the staff who can see the
 * quote.
 */
import { Hono } from 'hono';
import { html } from 'hono/html';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { languageCodeOf, textIn } from '#core/l10n/text.ts';
import { currencyOf } from '#core/money/currency.ts';
import { formatMoney } from '#core/money/format-money.ts';
import { dayOf } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { formatDay } from '#core/time/format-date.ts';
import { noAnswer, shownQuoteStatus } from '#features/quotes/data/index.ts';
import type { Member } from '../accounts/member.ts';
import { issueProofToken, readProofToken } from '../accounts/sign-in/proof-tokens.ts';
import { asMember } from '../accounts/staff.ts';
import type { OpenCall, ServerContext } from '../context.ts';
import { smallPage } from '../http/small-page.ts';
import { inShop } from '../in-shop.ts';
import { notify, staffConcernedBy } from '../notifications/notify.ts';
import { nudgeOthers } from '../realtime/realtime-calls.ts';
import { readZone } from '../rules/shop-zone.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { OperationResult, PushOperation } from '../sync/operation.ts';
import { outOfReach } from '../sync/visible-rows.ts';
import * as texts from './texts.ts';

type Quote = Row<typeof quotes>;

/**
 * Results are matched to operations by op_id, so their order need not agree.
 */
interface Pushed {
  readonly batch: readonly PushOperation[];
  readonly results: readonly OperationResult[];
  readonly origin: string;
}

/** Gives customers a link to accept or refuse a quote that was sent to them. This server writes the link to the log. */
export async function offerOnlineAnswers(
  context: ServerContext,
  { tenantId }: Member,
  { batch, results, origin }: Pushed,
): Promise<void> {
  // Only applied operations lead to a link, so a send that was turned down gives the customer
  // nothing to open.
  const taken = new Set(results.flatMap(({ op_id, status }) => (status === 'applied' ? [op_id] : [])));
  for (const { op_id, entity, entity_id: id, meta } of batch) {
    if (entity !== quotes.name || meta?.action !== 'sent' || !taken.has(op_id)) continue;
    // The ticket carries both ids, because the page has no signed-in member to take the shop from.
    // It may outlast the quote, whose own state is checked at each visit.
    const ticket = await issueProofToken(context.database, context, 'quote', [tenantId, id], 365 * DAY);
    context.log(`Quote ${id}: the customer can answer it on ${origin}/quotes/${ticket}`);
  }
}

/** The page behind that link. */
export function quotePages(context: ServerContext): Hono<OpenCall> {
  // GET and POST share one handler. On GET there is no answer in the body, so the quote is only
  // shown.
  return new Hono<OpenCall>().use(nudgeOthers(context)).on(['GET', 'POST'], '/:ticket', async (c) => {
    const language = languageCodeOf(c.req.header('accept-language'));
    const t = textIn(language);
    const ticket = await readProofToken(context.database, context, 'quote', c.req.param('ticket'));
    const [tenantId = '', quoteId = ''] = ticket ?? [];
    const { answer, total } = c.req.method === 'POST' ? await c.req.parseBody() : {};
    const { quote, isTaken = false } = await inShop(context, tenantId, async (shop) => {
      // Form fields arrive as text, hence the comparison with String(open.total). If the page
      // showed 6000 and the quote now stands at 5900, "6000" does not match and the quote comes
      // back untaken.
      const open = await findOpenQuote(shop, quoteId);
      // The answer only counts for the total that the page showed. The shop may have changed the quote since.
      if (!open || !isAnswer(answer) || total !== String(open.total)) return { quote: open };
      await takeAnswer(shop, open, answer);
      return { quote: open, isTaken: true };
    });
    // An unknown quote, an expired one and one already answered all end here, with the same words.
    if (!quote) return c.html(smallPage(language, t(texts.noLongerOpen)), 410);
    if (isTaken) return c.html(smallPage(language, t(texts.thanks)));
    const offer = {
      number: quote.number,
      total: formatMoney(quote.total, language, currencyOf(quote.currency)),
      date: formatDay(quote.validUntil, language),
    };
    // The hidden field holds the raw total, not the formatted one, because it is compared digit
    // for digit when it returns.
    const form = html`<form method="post">
      <input type="hidden" name="total" value="${quote.total}" />
      <button name="answer" value="accepted">${t(texts.accept)}</button>
      <button name="answer" value="refused">${t(texts.refuse)}</button>
    </form>`;
    // A valid answer that gets this far failed on its total, so the page says that the quote has
    // changed. Its form carries the new total, and a second click can succeed.
    return c.html(smallPage(language, t(isAnswer(answer) ? texts.changedSince : texts.offered, offer), form));
  });
}

type Answer = 'accepted' | 'refused';

/**
 * parseBody can yield files or nothing for a field, so the value is checked before it is used as a
 * status.
 */
function isAnswer(sent: unknown): sent is Answer {
  return sent === 'accepted' || sent === 'refused';
}

/** The quote, if it still waits for an answer. */
async function findOpenQuote(shop: ShopWriter, id: string): Promise<Quote | undefined> {
  const [quote] = await shop.find(quotes, sql`id = ${id}`);
  // The day is taken in the shop's time zone, so a quote does not run out early or late for a
  // server elsewhere.
  const today = dayOf(shop.now, await readZone(shop));
  return quote && shownQuoteStatus(quote, today) === 'sent' ? quote : undefined;
}

async function takeAnswer(shop: ShopWriter, quote: Quote, status: Answer): Promise<void> {
  const { id, number, customerId } = quote;
  // noAnswer is spread first so that the new status and time win over its values.
  await shop.update(quotes, id, { ...noAnswer, status, decidedAt: shop.now });
  const staff = await staffConcernedBy(shop, 'quote_decided_online');
  // filter cannot wait for a promise, so reach is worked out beforehand, in the order of staff. An
  // empty set means that the quote is within that person's reach.
  const seeing = await Promise.all(
    staff.map(async (one) => (await outOfReach(shop.tx, asMember(one, ''), quotes, [id])).size === 0),
  );
  // The name on the quote itself comes first; the customer's record only fills in when there is
  // none.
  const customer = customerId === null ? undefined : await shop.read(customers, customerId);
  await notify(
    shop,
    staff.filter((_, index) => seeing[index]),
    {
      event: 'quote_decided_online',
      subject: `${id} ${shop.now}`,
      title: status === 'accepted' ? texts.accepted : texts.refused,
      body: texts.answeredOnline,
      values: { number, name: quote.customerName ?? customer?.name ?? '' },
      link: { type: 'quote', id },
    },
  );
}
