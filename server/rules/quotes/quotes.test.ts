/*
 * Runs quote actions on simulated devices that share one server, lets them sync in a chosen order
 * and compares what each side ends up with. A test builds a draft, stores it through a device
 * transaction and reads it back from a device or from the server. Work passed to act reaches the
 * server at once, while a bare writer transaction waits for the next sync, and several conflicts
 * here rest on that difference. A second device has to sync before it can act on a quote, and the
 * first has to sync again before it sees the outcome. Each test opens its own counter, so no
 * stored state passes between them.
 */
import { describe, expect, it } from 'vitest';
import { permissions } from '#core/auth/permissions.ts';
import { newId } from '#core/data/new-id.ts';
import { readRow } from '#core/db/read-rows.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { currencyOf } from '#core/money/currency.ts';
import { priceSettingsOf } from '#core/shop/price-settings.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import type { TenantSettings } from '#core/shop/tenant-settings.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { DAY } from '#core/time/durations.ts';
import { deviceOf } from '#documents/testing/device-of.ts';
import { draftOfQuote } from '#features/quotes/data/draft/draft-of-quote.ts';
import { draftTotals } from '#features/quotes/data/draft/draft-totals.ts';
import { emptyItem, partLine, type QuoteDraft } from '#features/quotes/data/draft/quote-draft.ts';
import { loadQuoteDocument } from '#features/quotes/data/load-quote-document.ts';
import { offersQuoteAction } from '#features/quotes/data/quote-actions.ts';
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
import { type Counter, openCounter } from '../../testing/open-counter.ts';
import { expireQuotes } from './expire-quotes.ts';

/**
 * The day on which the drafts are made. The expiry test counts its days from here.
 */
const today = '2026-01-01';
const rules = someRules({}, { today });
/**
 * The percentage is in hundredths of a percent, so 1000 is 10 %.
 */
const tenPercent = { discount: someDiscount({ discountPercentBp: 1000 }) };

/**
 * Only these two members are needed, so a test can pass an object whose act does not sync.
 */
type Device = Pick<Counter, 'device' | 'act'>;
/**
 * Asks for no more than a database, so the server can be read in the same way as a device.
 */
const read = async ({ device }: { readonly device: Pick<Counter['device'], 'database'> }, id: string) =>
  (await readQuoteDetail(device.database, someViewer(), id))!;

// The totals are worked out once by the editor's function and then compared with the row on the
// device, the row on the server and the printed document. A rounding step that differs in one of
// them shows up as a difference of a few centimes.
describe('comes to the same in the editor, on the server and on paper', () => {
  // A function, because one of the drafts below holds two devices and each needs an object of its
  // own.
  const phone = () => ({ ...emptyItem('phone'), reportedProblem: 'Écran' });
  const free = (unitPrice: number, qty = 1) => someLine({ unitPrice, qty });

  // The amounts are chosen to strain the arithmetic. Three times 33 333 is 99 999, of which 10 %
  // is no whole number, so the rounding has to agree. The two large lines come to 1 481 481 468
  // and 2 999 999 997 centimes, together more than 32 bits can hold.
  it.each<[string, TenantSettings, Partial<QuoteDraft>]>([
    ['a price without tax', {}, {}],
    ['odd centimes, with 10 % off', {}, { ...tenPercent, counterLines: [free(33_333, 3)] }],
    [
      'more than 10 million dinars, with 10 % off',
      { 'tax.enabled': true },
      { ...tenPercent, counterLines: [free(123_456_789, 12), free(999_999_999, 3)] },
    ],
    [
      'two rates on top of the prices, discounts on lines, a device and all of it',
      { 'tax.enabled': true, 'tax.prices_include_tax': false, 'pricing.round_total_to': 500 },
      {
        ...tenPercent,
        devices: [
          { ...phone(), ...tenPercent, laborPrice: 150_010, lines: [free(45_555, 7)] },
          { ...phone(), laborPrice: 7, taxRateBp: 900, discount: someDiscount({ discountAmount: 3 }) },
        ],
        counterLines: [{ ...free(12_345, 11), discountAmount: 45, taxRateBp: 900 }],
      },
    ],
    ['a discount of more than there is left', {}, { devices: [], counterLines: [free(0)], ...tenPercent }],
  ])('%s', async (_, settings, changes) => {
    const counter = await openCounter();
    // The shop stores the same settings object from which the rules of the draft are made below,
    // so the two cannot start from different prices.
    await counter.stock((shop) =>
      shop.create(tenantSettings, { section: 'prices', values: JSON.stringify(settings) }),
    );
    const prices = someRules(priceSettingsOf(settings, currencyOf('DZD')), { today });
    const draft = someQuote(changes, prices);
    // The devices, the discount and the tax lines are taken out because the stored quote holds
    // them under another name or in another shape. They are compared one by one further down.
    const { devices, discount, taxLines, ...totals } = draftTotals(draft, prices.settings);
    const { counterLineTotals, ...ofQuote } = totals;

    // A bare transaction, so that the next read finds the figures which the device wrote itself,
    // before the server has seen the quote.
    await counter.device.writer.transaction(createQuote, draft, prices);
    const onDevice = await read(counter, draft.id);
    await counter.device.sync('good');
    // Read from the server's own database, not from what the device got back.
    const onServer = (await readQuoteDetail(counter.server.database, someViewer(), draft.id))!;
    for (const stored of [onDevice, onServer]) {
      expect(stored).toMatchObject({ ...ofQuote, discountAmount: discount });
      expect(stored.devices.map((device) => [device.subtotal, device.discountAmount])).toEqual(
        devices.map((device) => [device.subtotal, device.discount]),
      );
      expect(stored.counterLines.map(({ lineTotal }) => lineTotal)).toEqual(counterLineTotals);
    }
    const paper = await loadQuoteDocument(deviceOf(counter.device.database), draft.id);
    expect(paper).toMatchObject({ total: totals.total, discountAmount: discount });
    // The document leaves out its taxes where there are none, so a missing list counts as an empty
    // one.
    const taxes = taxLines.map(({ rateBp, tax }) => ({ rateBp, amount: tax }));
    expect(paper?.taxes ?? []).toEqual(taxes);
  });
});

/**
 * Creates and sends the quote in one transaction and returns its id. It is valid until the day
 * after today unless the changes say otherwise, which the expiry test relies on.
 */
async function sentQuote(counter: Counter, changes: Partial<QuoteDraft> = {}): Promise<string> {
  const draft = someQuote({ validUntil: '2026-01-02', ...changes }, rules);
  await counter.act(async (tx) => {
    await createQuote(tx, draft, rules);
    await sendQuote(tx, draft.id);
  });
  return draft.id;
}

/**
 * Takes what this device knows as the state before the change, even if the server is further on.
 * That is how a test edits a quote from an outdated view.
 */
async function edit({ device, act }: Device, id: string, changes: Partial<QuoteDraft>): Promise<void> {
  const before = draftOfQuote(await read({ device }, id));
  await act((tx) => changeQuote(tx, { before, draft: { ...before, ...changes } }, rules));
}

it.each([
  ['a sent quote', {}],
  ['one that was sent by a version which kept no terms', { terms: null }],
])(
  'leaves %s its terms when only its note is corrected, and gives a copy those of today',
  async (_, sent) => {
    const counter = await openCounter();
    const id = await sentQuote(counter, { devices: [], counterLines: [someLine({ unitPrice: 1_000_050 })] });
    // The first case changes nothing here. The second removes the stored terms, so the total has
    // to survive without them.
    await counter.stock((shop) => shop.update(quotes, id, sent));
    // The terms at the time of sending round to whole hundreds: 1 000 050 becomes 1 000 100.
    const total = 1_000_100;
    expect(await read(counter, id)).toMatchObject({ total });
    // Tax now comes on top of the prices and the total is no longer rounded to hundreds. For the
    // same line that makes 1 000 050 plus 19 %, which is 1 190 059.5 and becomes 1 190 060.
    const changed = { 'tax.enabled': true, 'tax.prices_include_tax': false, 'pricing.round_total_to': 1 };
    await counter.stock((shop) =>
      shop.create(tenantSettings, { section: 'prices', values: JSON.stringify(changed) }),
    );
    // Both the edit and the copy below are given these new rules. Only the copy may be priced by
    // them.
    const present = someRules(priceSettingsOf(changed, currencyOf('DZD')), { today });
    const before = draftOfQuote(await read(counter, id));
    const draft = { ...before, note: 'Garantie 3 mois' };
    await counter.act((tx) => changeQuote(tx, { before, draft }, present));
    const copy = await counter.act((tx) =>
      duplicateQuote(tx, { id: newId(), quoteId: id, keepsPrices: false }, present),
    );
    // Has the shape that read expects, with the server in the place of a device.
    const onServer = { device: counter.server };
    for (const one of [counter, onServer]) {
      expect(await read(one, id)).toMatchObject({ total, note: 'Garantie 3 mois' });
      expect(await read(one, copy)).toMatchObject({ total: 1_190_060 });
    }
  },
);

/**
 * Returns the work for a transaction, so that a test can either send it at once or keep it on the
 * device. The reason goes along with an acceptance too.
 */
const answer = (quoteId: string, isAccepted: boolean) => (tx: SyncTransaction) =>
  answerQuote(tx, { quoteId, isAccepted, channel: 'call', reason: 'Trop cher', today });

// A sent quote starts at revision 1 and each edit adds one, also the edit that touches nothing but
// the note. Two edits therefore lead to 3.
it('counts the versions that the customer was given, and forgets an answer that they take back', async () => {
  const counter = await openCounter();
  const id = await sentQuote(counter);
  await edit(counter, id, { note: 'Garantie 3 mois' });
  await edit(counter, id, { counterLines: [someLine({ unitPrice: 5000 })] });
  // The total is the 500 000 of the default draft plus the new line of 5000.
  expect(await read(counter, id)).toMatchObject({ revision: 3, status: 'sent', total: 505_000 });
  await counter.act(answer(id, false));
  await counter.act((tx) => reopenQuote(tx, id));
  expect(await read(counter, id)).toMatchObject({ status: 'sent', refusalReason: null });
  expect(await counter.refusal()).toBeUndefined();
});

// Each row gives the late action, the status that should remain and the refusal, if any. The other
// answer conflicts with the acceptance, the same answer asks for a status that the quote already
// has and is passed over, and a cancellation is still possible after an acceptance.
it.each<[string, (tx: SyncTransaction, id: string) => Promise<unknown>, string, string | undefined]>([
  ['the other answer', (tx, id) => answer(id, false)(tx), 'accepted', 'quote_invalid_transition'],
  ['the same answer', (tx, id) => answer(id, true)(tx), 'accepted', undefined],
  ['a cancellation', (tx, id) => cancelQuote(tx, { quoteId: id, reason: 'erreur' }), 'cancelled', undefined],
])('once a quote is accepted, takes %s of a device that did not know', async (_, act, status, refusal) => {
  const counter = await openCounter();
  const id = await sentQuote(counter);
  const bench = counter.beside('karim');
  // The last sync of this device before the acceptance, so it acts on a quote that it still takes
  // for sent.
  await bench.device.sync('good');
  await counter.act(answer(id, true));
  await bench.act((tx) => act(tx, id));
  // Fetches what the server made of the late action, since the two devices are compared below.
  await counter.device.sync('good');
  expect(await bench.refusal()).toBe(refusal);
  for (const device of [counter, bench]) expect(await read(device, id)).toMatchObject({ status });
});

/**
 * Printing a quote is what sends it, so a second print sends the same quote again.
 */
const print = (id: string) => (tx: SyncTransaction) => sendQuote(tx, id);
const reopen = (id: string) => (tx: SyncTransaction) => reopenQuote(tx, id);

type Act = (id: string) => (tx: SyncTransaction) => Promise<unknown>;
const accept: Act = (id) => answer(id, true);
const refuse: Act = (id) => answer(id, false);

// The first list is done on the second device and the other list a moment later at the counter.
// The time of writing alone cannot settle these cases: in the first row the later print would put
// the status back to sent. The expected status follows from what the actions mean together with
// the decision that is still recorded.
it.each<[string, readonly Act[], readonly Act[], object]>([
  ['an answer, though it was printed later', [accept], [print], { status: 'accepted', decidedBy: 'karim' }],
  ['an answer, though it is printed once more', [print], [accept], { status: 'accepted', decidedBy: 'amel' }],
  ['no answer that was taken back since', [refuse], [refuse, reopen], { status: 'sent', decidedBy: null }],
  [
    'the later answer, not its taking back',
    [refuse, reopen],
    [refuse],
    { status: 'refused', decidedBy: 'amel' },
  ],
])('keeps %s, of two devices that knew nothing of each other', async (_, first, then, expected) => {
  const counter = await openCounter();
  const { id } = await counter.act(async (tx) => {
    const draft = someQuote({}, rules);
    await createQuote(tx, draft, rules);
    return draft;
  });
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  // Kept on the device for now, so the counter goes on without knowing of it.
  for (const act of first) await bench.device.writer.transaction(act(id));
  // Makes the counter's actions the later ones, although they reach the server first.
  counter.pass(1000);
  for (const act of then) await counter.act(act(id));
  await bench.device.sync('good');
  await counter.device.sync('good');
  expect(await bench.refusal()).toBeUndefined();
  for (const device of [counter, bench]) expect(await device.read(quotes, id)).toMatchObject(expected);
});

/**
 * A rounding step of 1 leaves a whole number of centimes as it is. Devices that have not synced
 * since still round by the former step.
 */
const stopRounding = (counter: Counter) =>
  counter.stock((shop) =>
    shop.create(tenantSettings, {
      section: 'prices',
      values: JSON.stringify({ 'pricing.round_total_to': 1 }),
    }),
  );

// By the new setting the line would come to 1 000 050, but the customer holds a paper with 1 000
// 100. As the quote keeps the printed total, there is no second version to count.
it('leaves a quote the total that was printed, though the shop had set another rounding before', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  await stopRounding(counter);
  const draft = someQuote({ devices: [], counterLines: [someLine({ unitPrice: 1_000_050 })] }, rules);
  // Stored without a sync, so that the device also prints by the old terms. The creation and the
  // print then go to the server together.
  await bench.device.writer.transaction(createQuote, draft, rules);
  await bench.act(print(draft.id));
  await counter.device.sync('good');
  for (const one of [counter, bench])
    expect(await read(one, draft.id)).toMatchObject({ total: 1_000_100, revision: 1 });
});

/**
 * Brings the total to 505 000, that is 500 000 for the device and 5000 for the line that replaces
 * the former one.
 */
const raise = (counter: Counter, id: string) =>
  edit(counter, id, { counterLines: [someLine({ unitPrice: 5000 })] });

// The second device prints 500 050 rounded to 500 100. After the raise the server has 505 000,
// which no terms known to that device explain, so the customer holds two versions and the revision
// becomes 2. Without rounding the server comes to 500 050, but the older terms still lead to 500
// 100, so the revision stays 1.
it.each<[string, (counter: Counter, id: string) => Promise<unknown>, number]>([
  ['a colleague has raised its price', raise, 2],
  [
    'a colleague has raised its price and handed it out',
    async (counter, id) => {
      await raise(counter, id);
      await counter.act(print(id));
    },
    2,
  ],
  ['the shop no longer rounds, which leaves it as it is', stopRounding, 1],
])(
  'counts the versions of a draft that is printed before its device hears that %s',
  async (_, change, revision) => {
    const counter = await openCounter();
    const draft = someQuote({ counterLines: [someLine({ unitPrice: 50 })] }, rules);
    await counter.act((tx) => createQuote(tx, draft, rules));
    // Syncs before the change, so it knows the draft but nothing of what a colleague or the shop
    // does next.
    const bench = counter.beside('karim');
    await bench.device.sync('good');
    await change(counter, draft.id);
    await bench.act(print(draft.id));
    await counter.device.sync('good');
    for (const one of [counter, bench])
      expect(await read(one, draft.id)).toMatchObject({ status: 'sent', revision });
  },
);

// A discount and a customer each consist of several fields. If these were merged one at a time, a
// percentage could end up beside an amount, or one customer's phone number beside another's name.
it('takes the later of two discounts whole, and of two customers, whatever the other changes later', async () => {
  const counter = await openCounter();
  const [amel, karim] = await counter.stock(async (shop) => [
    await shop.create(customers, { name: 'Amel', primaryPhone: '+213555123456' }),
    await shop.create(customers, { name: 'Karim' }),
  ]);
  const draft = someQuote({}, rules);
  await counter.act((tx) => createQuote(tx, draft, rules));
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  // Moves the clock before each edit, so that the three edits have a clear order, and does not
  // sync, so that neither device hears of the other in between.
  const change = async ({ device }: Device, changes: (quote: QuoteDraft) => Partial<QuoteDraft>) => {
    const before = draftOfQuote(await read({ device }, draft.id));
    counter.pass(1000);
    const changed = { before, draft: { ...before, ...changes(before) } };
    await device.writer.transaction(changeQuote, changed, rules);
  };
  // The three fields are set together, with an empty phone number for the customer who has none.
  const of = (customerId: string, customerName: string, customerPhone: string) => ({
    customerId,
    customerName,
    customerPhone,
  });
  await change(counter, () => ({ ...tenPercent, ...of(amel!, 'Amel', '+213555123456') }));
  const flat = someDiscount({ discountAmount: 20_000, discountReason: 'casse' });
  await change(bench, () => ({ discount: flat, ...of(karim!, 'Karim', '') }));
  // The last edit of all, but it touches only the lines. It must not bring back the older discount
  // or customer that this device still shows.
  await change(counter, () => ({ counterLines: [someLine({ unitPrice: 100_000 })] }));
  // The second device syncs twice: first to send its edit, then to hear of those from the counter.
  for (const device of [bench, counter, bench]) await device.device.sync('good');
  // 500 000 for the device and 100 000 for the line, less the flat 20 000. The missing phone
  // number shows that nothing of the earlier customer is left.
  const expected = { total: 580_000, customerName: 'Karim', customerPhone: null };
  for (const device of [counter, bench]) {
    const quote = await read(device, draft.id);
    expect(quote).toMatchObject(expected);
    expect(draftOfQuote(quote).discount).toEqual(flat);
  }
});

// Lines are stored apart from the quote and reach the server as operations of their own. They need
// the same check of the status, or a new line would slip into a cancelled quote.
it('changes nothing of a quote that is cancelled, also where only its lines were edited', async () => {
  const counter = await openCounter();
  const id = await sentQuote(counter);
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  await counter.act((tx) => cancelQuote(tx, { quoteId: id, reason: 'erreur' }));
  await edit(bench, id, { counterLines: [someLine({ unitPrice: 5000 })] });
  expect(await bench.refusal()).toBe('quote_read_only');
  expect(await counter.read(quotes, id)).toMatchObject({ status: 'cancelled', total: 500_000 });
  await counter.device.sync('good');
  // The default draft has no lines at the counter, so an empty list means that the refused line
  // did not reach the colleague either.
  expect((await read(counter, id)).counterLines).toEqual([]);
});

// The clock moves on by one day twice. On the second of January the quotes are in their last day
// and stay as they are, and on the third they expire.
it('lets quotes expire that nobody has answered in time, and takes what was done before they did', async () => {
  const counter = await openCounter();
  const [late, extended, edited] = [
    await sentQuote(counter),
    await sentQuote(counter),
    await sentQuote(counter),
  ];
  // Was never sent, so it has to remain a draft although its date passes too.
  const draft = someQuote({ validUntil: '2026-01-02' }, rules);
  await counter.act((tx) => createQuote(tx, draft, rules));
  counter.pass(DAY);
  await expireQuotes(counter.server, 'shop');
  // A quote is still valid on its last day.
  await counter.device.sync('good');
  const lastDay = await read(counter, late);
  expect(lastDay).toMatchObject({ status: 'sent' });
  // The app has to agree with the server that the last day still counts.
  expect(offersQuoteAction(lastDay, 'answer', lastDay.validUntil)).toBe(true);
  counter.pass(DAY);
  await expireQuotes(counter.server, 'shop');
  // This device does not know yet that the quote has expired.
  await counter.device.writer.transaction(answer(late, true));
  // The new date is the current day, which is just enough for the server to bring the expired
  // quote back to sent. This call also sends the answer stored before it.
  await edit(counter, edited, { validUntil: '2026-01-03' });
  await counter.device.sync('good');
  expect(await read(counter, extended)).toMatchObject({ status: 'expired' });
  await counter.act((tx) =>
    extendQuote(tx, { quoteId: extended, validUntil: '2026-01-20', today: '2026-01-03' }),
  );
  // In order: answered before the device knew of the expiry, extended afterwards, given a later
  // date by an edit, and left as a draft.
  const statuses = [late, extended, edited, draft.id].map(async (id) => (await read(counter, id)).status);
  expect(await Promise.all(statuses)).toEqual(['accepted', 'sent', 'sent', 'draft']);
  expect(await counter.refusal()).toBeUndefined();
});

// A device without the right to see costs sends lines without them. The server has to keep the
// cost that it knows for an existing line and look it up from the part for a new one.
it('knows the costs of a quote, also where somebody writes it who may not see them', async () => {
  const counter = await openCounter();
  const partId = await counter.stock((shop) =>
    shop.create(parts, { name: 'Câble', sellPrice: 900, buyPrice: 300 }),
  );
  const withCable = async (device: Device) => {
    const cable = (await readRow(device.device.database, parts, 'shop', partId))!;
    return someQuote({ devices: [], counterLines: [partLine(cable, 'retail', 'DZD')] }, rules);
  };
  const known = await withCable(counter);
  await counter.act((tx) => createQuote(tx, known, rules));

  const bench = counter.beside('karim');
  // All other permissions stay, so a missing cost can only come from this one.
  const rights = new Set(permissions.filter((right) => right !== 'parts.view_buy_price'));
  bench.device.member = { ...bench.device.member, isOwner: false, permissions: rights };
  await bench.device.sync('good');
  const seen = (await read(bench, known.id)).counterLines;
  expect(seen).toMatchObject([{ unitCost: null }]);
  // Taken from what this device can see, so the edited line goes out with no cost in it.
  const [line] = draftOfQuote(await read(bench, known.id)).counterLines;
  await edit(bench, known.id, { counterLines: [{ ...line!, qty: 2 }] });
  const made = await withCable(bench);
  await bench.act((tx) => createQuote(tx, made, rules));

  await counter.device.sync('good');
  // Two pieces at 300 make 600, though the edit came from a device that showed no cost.
  expect(await read(counter, known.id)).toMatchObject({ costTotal: 600, counterLines: [{ unitCost: 300 }] });
  expect(await read(counter, made.id)).toMatchObject({ costTotal: 300, counterLines: [{ unitCost: 300 }] });
});

// An unknown cost must not count as zero, because the whole price of 900 would then look like
// margin.
it('has no margin for a quote while nobody knows what its part costs', async () => {
  const counter = await openCounter();
  const partId = await counter.stock((shop) =>
    shop.create(parts, { name: 'Câble', sellPrice: 900, buyPrice: null, avgCost: null }),
  );
  const cable = (await readRow(counter.device.database, parts, 'shop', partId))!;
  // The lines are made while the cost is unknown, so the 300 expected later has to come from the
  // part.
  const withCable = () => someQuote({ devices: [], counterLines: [partLine(cable, 'retail', 'DZD')] }, rules);
  const [draft, refused] = [withCable(), withCable()];
  for (const quote of [draft, refused]) await counter.act((tx) => createQuote(tx, quote, rules));
  await counter.act(answer(refused.id, false));
  expect(await read(counter, draft.id)).toMatchObject({ costTotal: null, margin: null });
  await counter.act((tx) => tx.update(parts, partId, { buyPrice: 300 }));
  // The price of 900 less the cost of 300.
  expect(await read(counter, draft.id)).toMatchObject({ costTotal: 300, margin: 600 });
  // The customer thinks it over.
  await counter.act(reopen(refused.id));
  // The refused quote is read after it is open again, and by then it has to know the cost as well.
  expect(await read(counter, refused.id)).toMatchObject({ costTotal: 300, margin: 600 });
});

it('takes the devices and lines of a deleted quote along', async () => {
  const counter = await openCounter();
  const draft = someQuote({}, rules);
  await counter.act((tx) => createQuote(tx, draft, rules));
  await counter.act((tx) => deleteQuote(tx, draft.id));
  expect(await counter.all(quoteItems)).toEqual([]);
  expect(await counter.all(quoteLines)).toEqual([]);
});

// The acceptance reaches the server when the quote is already deleted there. It has to bring back
// the device and its line as well, not just the quote.
it('keeps a draft that a colleague deletes while its customer accepts it', async () => {
  const counter = await openCounter();
  const draft = someQuote({}, rules);
  await counter.act((tx) => createQuote(tx, draft, rules));
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  await counter.act((tx) => deleteQuote(tx, draft.id));
  await bench.act(answer(draft.id, true));
  await counter.sync();
  expect(await bench.refusal()).toBeUndefined();
  for (const one of [counter, bench])
    expect(await read(one, draft.id)).toMatchObject({
      status: 'accepted',
      total: 500_000,
      devices: [{ lines: [{ name: 'Écran' }] }],
    });
});

// The later of the two is refused, and the number is that of the devices left. A late removal
// finds a line that its author did not know and is turned down, so both devices stay. A late line
// finds its device gone, so one stays.
it.each([
  ['the removal', 'version_conflict', 2],
  ['the line', 'entity_deleted', 1],
] as const)(
  'drops neither the removal of a device nor a line of it without a word: %s comes later',
  async (later, refusal, left) => {
    const counter = await openCounter();
    const bench = counter.beside('karim');
    const phone = () => ({
      ...emptyItem('phone'),
      reportedProblem: 'Écran',
      lines: [someLine({ unitPrice: 500 })],
    });
    const devices = [phone(), phone()] as const;
    const id = await sentQuote(counter, { devices });
    await bench.device.sync('good');
    // Keeps the identity of the first device, so the edit counts as one more line on it and not as
    // a new device.
    const more = { ...devices[0], lines: [...devices[0].lines, someLine({ unitPrice: 900 })] };
    const removal = { devices: [devices[1]] };
    const addition = { devices: [more, devices[1]] };
    // Replaces act by a bare transaction, since edit would otherwise send its changes at once and
    // the second device could hear of the first.
    const offline = ({ device }: Device) => ({
      device,
      act: <T>(work: (tx: SyncTransaction) => Promise<T>) => device.writer.transaction(work),
    });
    await edit(offline(counter), id, later === 'the line' ? removal : addition);
    await edit(offline(bench), id, later === 'the line' ? addition : removal);
    // The counter sends first, which makes the second device the late one in both cases. The
    // counter then syncs again to hear the outcome.
    for (const { device } of [counter, bench, counter]) await device.sync('good');
    expect(await bench.refusal()).toBe(refusal);
    for (const one of [counter, bench]) expect((await read(one, id)).devices).toHaveLength(left);
  },
);
