/*
 * Follows one quote from a shop's device to the customer's web page and back. The quote is sent,
 * changed while the customer has the page open, accepted on the second try, and then closed to
 * further answers from either side.
 */
import { expect, it } from 'vitest';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { notificationListProvider } from '#features/notifications/data/notification-list.ts';
import { notificationPath } from '#features/notifications/notification-path.ts';
import { answerQuote, sendQuote } from '#features/quotes/data/write/move-quote.ts';
import { changeQuote, createQuote } from '#features/quotes/data/write/save-quote.ts';
import { someDiscount, someQuote, someRules } from '#features/quotes/testing/some-quote.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { testShop } from '../testing/test-shop.ts';

it('takes the answer of a customer once, and tells those who write quotes of it', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const rules = someRules({}, { today: '2026-03-01' });
  const draft = someQuote({ customerName: 'Yacine' }, rules);
  await counter.read(syncWriterProvider).transaction(async (tx) => {
    await createQuote(tx, draft, rules);
    await sendQuote(tx, draft.id);
  });
  await counter.read(syncEngineProvider).requestSync();

  // The link exists only after the sync, since the server issues it when it receives the sent
  // quote.
  const link = shop.sent();
  const headers = { 'accept-language': 'en' };
  const offer = await (await fetch(link, { headers })).text();
  expect(offer).toContain('valid until');
  // Reads the hidden field of the form, so the test sends back what a browser would.
  const totalOn = (page: string) => page.match(/name="total" value="(\d+)"/)![1]!;
  const answer = (value: string, total = '') =>
    fetch(link, { method: 'POST', headers, body: new URLSearchParams({ answer: value, total }) });

  const writer = counter.read(syncWriterProvider);
  const cheaper = { ...draft, discount: someDiscount({ discountAmount: 100 }) };
  await writer.transaction(changeQuote, { before: draft, draft: cheaper }, rules);
  await counter.read(syncEngineProvider).requestSync();
  // The first page still carries the total from before the discount, so this acceptance is not
  // taken and the page asks again with the new total.
  const askedAgain = await (await answer('accepted', totalOn(offer))).text();
  expect(askedAgain).toContain('has changed meanwhile');
  expect((await answer('accepted', totalOn(askedAgain))).status).toBe(200);
  // Sent without a total, yet 410 comes back: a closed quote is turned away whatever total is
  // sent.
  expect((await answer('refused')).status).toBe(410);

  await counter.read(syncEngineProvider).requestSync();
  const quote = await readRow(counter.read(appDatabaseProvider), quotes, sampleShop.id, draft.id);
  // No member took this decision, so decidedBy stays null.
  expect(quote).toMatchObject({ status: 'accepted', decidedBy: null });
  const list = await counter.load(notificationListProvider(false));
  const [news] = list!.notifications;
  expect(news).toMatchObject({ category: 'quote_decided_online', title: `Devis ${quote!.number} accepté` });
  expect(notificationPath(news!.link)).toBe(`/quotes/${draft.id}`);

  // The device has learnt of the acceptance by now, so an answer entered by the shop is refused as
  // well.
  const late = { quoteId: draft.id, isAccepted: false, channel: 'call', today: rules.today } as const;
  const tooLate = writer.transaction(answerQuote, late);
  await expect(tooLate).rejects.toThrow('QuoteRefused(invalidTransition)');
});
