/*
 * Follows a shop's sample records through ordinary work and checks that they stay on the device.
 * The first test loads the sample, writes real records that point at it, syncs, removes the sample
 * and then compares row ids between the device's database and the server's. The order matters
 * there: the sample must be loaded before the real records can name its part and customer, and
 * removed before the two sides can be equal. The second test uses a writer with its own database
 * and no sync, and looks only at the expected cash of an open register.
 */
import { expect, it } from 'vitest';
import { done } from '#core/api/own-answer.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { textIn } from '#core/l10n/text.ts';
import { SampleStaysHere, serverActionProvider } from '#core/sync/server-action.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { defaultZone } from '#core/time/zone.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { loadSample } from '#features/cases/data/sample/load-sample.ts';
import { removeSample } from '#features/cases/data/sample/remove-sample.ts';
import { readCashSessionTotals } from '#features/cash-register/data/sessions/cash-session-totals.ts';
import { openRegister } from '#features/cash-register/data/sessions/run-register.ts';
import { addCaseParts } from '#features/parts/data/repair/add-case-parts.ts';
import { partLine } from '#features/quotes/data/draft/quote-draft.ts';
import { createQuote } from '#features/quotes/data/write/save-quote.ts';
import { someQuote, someRules } from '#features/quotes/testing/some-quote.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { voidSale } from '#features/sales/data/void-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { testShop } from '../testing/test-shop.ts';

/**
 * Tables whose ids must be the same on both sides once the sample is removed.
 */
const counted = [customers, cases, caseItems, caseParts, parts, sales, saleLines, quoteLines];

it('tells the server nothing of the sample, and all of what is real, though it names a sample part', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  const writer = device.read(syncWriterProvider);
  const database = device.read(appDatabaseProvider);
  const sync = () => device.read(syncEngineProvider).requestSync();
  await sync();
  await writer.transaction(loadSample, textIn('fr'));
  // Read before the intake below adds a real case, so that the first row found belongs to the
  // sample.
  const sample = (await database.first(sql`SELECT * FROM ${cases}`, cases))!;
  const part = (await database.first(sql`SELECT * FROM ${parts}`, parts))!;
  // Points at the sample's part by id, but is used in sales of its own. The cash tender of 500
  // equals the unit price.
  const line = { partId: part.id, name: part.name, unitPrice: 500 };
  const tenders = [{ method: 'cash', amount: 500 }] as const;

  // A real case with a new customer. The ids it returns are needed to put the sample's part on its
  // first device.
  const { caseId, itemIds } = await writer.transaction(
    saveIntake,
    {
      id: crypto.randomUUID(),
      customer: { name: 'Zoé', phone: '+213555123456' },
      devices: [{ problem: 'Écran' }],
      priority: 'normal',
    },
    { currency: 'DZD', isOffline: false },
  );
  const planned = { parts: [{ partId: part.id, qty: 1 }], state: 'used' } as const;
  await writer.transaction(addCaseParts, { ...planned, caseId, caseItemId: itemIds[0]! });
  await writer.transaction(recordSale, someSale({ id: crypto.randomUUID(), lines: [line], tenders }));
  await writer.transaction(
    createQuote,
    someQuote({ counterLines: [partLine(part, 'retail', 'DZD')] }),
    someRules(),
  );
  // Unlike the sale above, which is given only a sample part, this one names the sample's
  // customer.
  await writer.transaction(
    recordSale,
    someSale({ id: crypto.randomUUID(), customerId: sample.customerId, lines: [line] }),
  );
  await sync();
  // Every operation in the outbox must have been applied. One written for the sample and left
  // waiting would show up here.
  expect(await database.all(sql`SELECT * FROM ${outboxOps} WHERE state <> 'applied'`, outboxOps)).toEqual([]);

  // A direct request to the server that names a sample customer, so it does not pass through the
  // outbox.
  const payment = {
    id: crypto.randomUUID(),
    path: '/api/v1/payments',
    read: done,
    body: { customer: sample.customerId },
  };
  const server = device.read(serverActionProvider);
  await expect(server.act(payment)).rejects.toThrow(SampleStaysHere);
  // The refused request must not be kept as one that still waits for an answer.
  expect(await server.unanswered(payment.path)).toEqual([]);

  // The removal is followed by one more sync, so that any trace it left for the server would show
  // in the comparison below.
  await database.transaction(removeSample);
  await sync();
  for (const table of counted) {
    // Sorted by id, because the two databases may hold the same rows in a different order.
    const ids = (of: typeof database) =>
      of.all(sql`SELECT id FROM ${table} ORDER BY id`, { id: table.columns.id! });
    const here = await ids(database);
    // Two empty lists would be equal and prove nothing, so each table needs a row. Only parts may
    // be empty, as the test creates no part of its own. The table's name is in both arrays so that
    // a failure tells which table it was.
    expect([table.name, here.length > 0 || table === parts]).toEqual([table.name, true]);
    expect([table.name, await ids(shop.context.database)]).toEqual([table.name, here]);
  }
  await device.dispose();
});

it('counts none of its money in the drawer, whether it is taken or given back', async () => {
  const { db, writer } = testWriter({ branchId: 'centre' });
  // Opened before the sample is loaded and the sale made, so that their money could fall into this
  // session.
  await writer.transaction(openRegister, { openingFloat: 5000, currency: 'DZD' });
  await writer.transaction(loadSample, textIn('fr'));
  const { customerId } = (await db.first(sql`SELECT * FROM ${cases}`, cases))!;
  const tenders = [{ method: 'cash', amount: 500 }] as const;
  const line = { partId: null, name: 'Câble', unitPrice: 500 };
  await writer.transaction(recordSale, someSale({ id: 'sale', customerId, lines: [line], tenders }));
  await writer.transaction(voidSale, { id: 'sale', reason: 'Essai', zone: defaultZone });
  const session = (await db.first(sql`SELECT * FROM ${cashSessions}`, cashSessions))!;
  // Only the opening float is expected. Counting the sale without its void would give 5500, and
  // counting the void without the sale 4500.
  expect((await readCashSessionTotals(db, session)).expectedCash).toBe(5000);
});
