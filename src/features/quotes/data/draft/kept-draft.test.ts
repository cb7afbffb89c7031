/*
 * Checks that an unfinished quote and an unfinished correction come back from their stores exactly
 * as they were left. Each is loaded through another `start()` than the one that saved it.
 */
import { expect, it } from 'vitest';
import { testDraftStore } from '#core/shop/test-draft-store.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { someDiscount, someLine, someQuote, someRules } from '../../testing/some-quote.ts';
import { createQuote } from '../write/save-quote.ts';
import { keptCorrection, keptQuoteDraft } from './kept-draft.ts';

it('goes on with a quote as it was left, until it is saved', async () => {
  const { db, writer } = testWriter();
  const cable = { kind: 'part', partId: 'cable', sku: 'C-1', givenPrice: 500, available: 3 } as const;
  const draft = someQuote({
    customerId: 'amel',
    discount: someDiscount({ discountPercentBp: 500 }),
    counterLines: [
      someLine({ ...cable, unitCost: 200 }),
      someLine({ unitPrice: undefined, discountAmount: 7 }),
    ],
  });
  const device = testDraftStore(keptQuoteDraft, db);
  // The added line has a price that cannot be read as a number. It must come back as 'invalid',
  // not as an empty field.
  const left = {
    ...draft,
    counterLines: [...draft.counterLines, someLine({ id: 'x', unitPrice: 'invalid' })],
  };
  await device.start().save(left);
  expect(await device.start().load()).toEqual(left);
  // Only the id is shared with the draft that was left. That is enough for `isSaved`, so the kept
  // draft is no longer offered.
  await writer.transaction(createQuote, someQuote({ id: draft.id }), someRules());
  expect(await device.start().load()).toBeUndefined();
});

it('goes on with a correction, which knows the quote as it was', async () => {
  const before = someQuote({ issuedOn: '2026-03-01', counterLines: [someLine({ unitPrice: 500 })] });
  const correction = { before, draft: { ...before, note: 'Sous garantie', counterLines: [] } };
  const device = testDraftStore(keptCorrection);
  await device.start().save(correction);
  expect(await device.start().load()).toEqual(correction);
});
