/*
 * Takes one quote through its life: created with a device and a line, sent, edited, refused and
 * reopened. It checks the amounts, the revision and which answers are still accepted.
 */
import { expect, it } from 'vitest';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { openCounter } from '../testing/open-counter.ts';

it('works out a quote, counts its versions, and takes no answer twice', async () => {
  const counter = await openCounter();
  const quoteId = await counter.act(async (tx) => {
    const head = { number: 'DEV-000007', issuedAt: counter.now(), validUntil: '2026-02-01', currency: 'DZD' };
    const id = await tx.create(quotes, { ...head, discountPercentBp: 1000 });
    const device = {
      itemIndex: 1,
      deviceCategoryId: 'phone',
      reportedProblem: 'Batterie',
      laborPrice: 100_000,
    };
    const quoteItemId = await tx.create(quoteItems, { ...device, quoteId: id });
    const battery = { lineIndex: 1, name: 'Batterie', qty: 2, unitPrice: 50_000, unitCost: 30_000 };
    await tx.create(quoteLines, { ...battery, quoteId: id, quoteItemId });
    return id;
  });
  // Two batteries at 50,000 and labor of 100,000 make 200,000, and the discount of 1000 basis
  // points (10%) leaves 180,000. Less the cost of 2 × 30,000, the margin is 120,000. The 7 comes
  // from the quote's number.
  expect(await counter.read(quotes, quoteId)).toMatchObject({
    subtotal: 200_000,
    total: 180_000,
    costTotal: 60_000,
    margin: 120_000,
    numberSeq: 7,
  });

  const update = (values: object, meta?: { [key: string]: string | object }) =>
    counter.act((tx) => tx.update(quotes, quoteId, values, { meta: meta as never }));
  await update({ status: 'sent' }, { action: 'sent' });
  // Sent without `meta`, so it counts as an edit. As the quote is already sent, it raises the
  // revision from 1 to 2, which sending had not done.
  await update({ note: 'Garantie 3 mois' });
  expect((await counter.read(quotes, quoteId)).revision).toBe(2);

  await update(
    { status: 'refused', decidedAt: counter.now(), refusalReason: 'Trop cher' },
    { action: 'decision' },
  );
  // Differs from the stored `refused`, so it is not passed over as a repeat.
  await update({ status: 'accepted' }, { action: 'decision' });
  expect(await counter.refusal()).toBe('quote_invalid_transition');
  // Sends only the status; the server has to clear the answer itself.
  await update({ status: 'sent' }, { reopen: {} });
  expect(await counter.read(quotes, quoteId)).toMatchObject({
    status: 'sent',
    decidedAt: null,
    refusalReason: null,
  });
});
