/*
 * Checks that a saved quote comes back with its devices, its counter lines and a tax breakdown
 * that adds up to the stored tax total. Rows go into a test database, the loader reads them
 * through a container built on it, and the same quote is then loaded again after its rows or the
 * shop's settings are changed. The steps share that one database, so each update builds on the
 * state left by the one before.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { someRow } from '#core/db/test-database.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { deviceOf } from '#documents/testing/device-of.ts';
import { loadQuoteDocument } from './load-quote-document.ts';

it('reads a quote whose taxes come to what it was saved with', async () => {
  const { db } = testWriter();
  const ofQuote = { quoteId: 'q' };
  // At 1900 the devices give 105,342 and at 900 the counter line gives 7,844, together 113,186.
  // The stored total is one more, which forces the loader to correct the first rate.
  const money = { subtotal: 794_499, discountAmount: 39_725, discountPercentBp: 500, taxTotal: 113_187 };
  const device = { deviceCategoryId: 'phone', reportedProblem: 'Écran', taxRateBp: 1900 };
  await db.batch([
    someRow(tenantSettings, { id: 't', section: 'tax', values: '{"tax.enabled":true}' }),
    someRow(customers, { id: 'c', name: 'Atlas' }),
    someRow(quotes, {
      ...money,
      id: 'q',
      number: 'DEV-1',
      customerId: 'c',
      issuedAt: 1,
      validUntil: '2026-04-01',
    }),
    someRow(quoteItems, { ...ofQuote, ...device, id: 'a', itemIndex: 1, laborPrice: 150_000 }),
    someRow(quoteItems, {
      ...ofQuote,
      ...device,
      id: 'b',
      itemIndex: 2,
      laborPrice: 105_000,
      discountAmount: 10_500,
      discountPercentBp: 1000,
    }),
    someRow(quoteLines, {
      ...ofQuote,
      id: 'l',
      quoteItemId: 'a',
      lineIndex: 1,
      name: 'Écran',
      unitPrice: 450_000,
    }),
    someRow(quoteLines, {
      ...ofQuote,
      id: 'm',
      lineIndex: 1,
      kind: 'free',
      name: 'Coque',
      qty: 3,
      unitPrice: 33_333,
      taxRateBp: 900,
    }),
  ]);
  expect(await loadQuoteDocument(deviceOf(db), 'q')).toMatchObject({
    customerName: 'Atlas',
    devices: [{ lines: [{ name: 'Écran' }] }, { lines: [] }],
    counterLines: [{ name: 'Coque' }],
    // One centime more than the rate gives, so that the sum is the stored total.
    taxes: [
      { rateBp: 1900, amount: 105_343 },
      { rateBp: 900, amount: 7844 },
    ],
  });

  // The shop charges no tax any more, but this quote was saved with it.
  await db.run(sql`UPDATE ${tenantSettings} SET "values" = '{"tax.enabled":false}'`);
  // The loader works the breakdown out with tax enabled whatever the setting says, so both rates
  // remain.
  expect((await loadQuoteDocument(deviceOf(db), 'q'))?.taxes).toHaveLength(2);
  // Tax is switched on again so that the missing breakdown below can only come from the quote's
  // own zero tax.
  await db.run(sql`UPDATE ${tenantSettings} SET "values" = '{"tax.enabled":true}'`);
  await db.run(sql`UPDATE ${quotes} SET tax_total = 0`);
  await db.run(sql`UPDATE ${quoteItems} SET tax_rate_bp = 0`);
  await db.run(sql`UPDATE ${quoteLines} SET tax_rate_bp = 0`);
  expect((await loadQuoteDocument(deviceOf(db), 'q'))?.taxes).toBeUndefined();
});
