/*
 * Loads the sample into a test database, works with it as a member would, removes it and compares
 * what is left. The first test takes a snapshot of all tables before loading and expects the same
 * one after removal. The second sells a sample part to nobody in particular and expects that sale
 * to survive, along with its operations in the outbox. Both rely on the helpers below, which share
 * the database and writer that are made anew for each test.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { tables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { quoteLines } from '#core/db/tables/quote-lines.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { someRow } from '#core/db/test-database.ts';
import { textIn } from '#core/l10n/text.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { type NewSale, recordSale } from '#features/sales/data/index.ts';
import { deleteCase } from '../edits/delete-case.ts';
import { loadSample, SampleNotAllowed } from './load-sample.ts';
import { removeSample } from './remove-sample.ts';

const t = textIn('fr');
let db: Database;
let writer: SyncWriter;

beforeEach(() => {
  ({ db, writer } = testWriter({ now: 7, branchId: 'centre' }));
});

/**
 * Loading goes through the sync writer, whereas removal takes a plain database transaction, as it
 * is not told to the server.
 */
const load = () => writer.transaction(loadSample, t);
const remove = () => db.transaction(removeSample);

/** Sells one piece of something. */
function sell(customerId: string | null, { id: partId, name }: { id: string; name: string }, paid: number) {
  const terms = { qty: 1, unitPrice: 500, priceTier: 'retail', priceOverridden: false } as const;
  // The id is fixed, so a second call within a test repeats the same sale instead of making
  // another.
  const sale: NewSale = {
    id: 'sale',
    customerId,
    priceTier: 'retail',
    currency: 'DZD',
    discountAmount: 0,
    discountPercentBp: null,
    lines: [{ ...terms, partId, name }],
    tenders: [{ method: 'cash', amount: paid }],
  };
  return writer.transaction(recordSale, sale);
}

/** All rows of all tables. Counters of reference numbers are left out: a number is never given twice. */
async function wholeDatabase(): Promise<Record<string, readonly object[]>> {
  const read = tables.map(async (table) => {
    const rows = await db.all(sql`SELECT * FROM ${table}`, table);
    // In a table without a `key` column this compares the string 'undefined', which lacks the
    // prefix, so its rows stay.
    return [table.name, rows.filter((row) => !String(row.key).startsWith('device_seq.'))] as const;
  });
  // Empty tables are dropped, so one that held nothing but counters looks the same as one that was
  // never written to.
  return Object.fromEntries((await Promise.all(read)).filter(([, rows]) => rows.length > 0));
}

it('leaves the device as it was, whatever somebody did to the sample', async () => {
  // Rows of the shop itself, which removal must not touch. The snapshot includes the cable's
  // `qtyCache` of 3, so the sale below may not leave it changed either.
  await db.batch([
    someRow(customers, { id: 'amel', name: 'Amel' }),
    someRow(parts, { id: 'cable', name: 'Câble', qtyCache: 3, sellPrice: 500 }),
  ]);
  const before = await wholeDatabase();
  await load();
  await expect(load()).rejects.toThrow(SampleNotAllowed);
  const repair = (await db.first(sql`SELECT * FROM ${cases}`, cases))!;
  const items = await db.all(sql`SELECT * FROM ${caseItems} ORDER BY item_index`, caseItems);
  expect(repair).toMatchObject({
    reference: 'MNT-DEMO-1',
    isDemo: true,
    currentCycleId: items[0]!.caseCycleId,
  });
  expect(items.map(({ labelCode }) => labelCode)).toEqual(['MNT-DEMO-1-1', 'MNT-DEMO-1-2']);

  const { id: caseId, customerId } = repair;
  // A note hangs on the case directly, but the quote line only through its quote, which belongs to
  // the customer. Removal has to follow both ways, and must not take the real cable that the line
  // names.
  await writer.transaction(async (tx) => {
    await tx.create(caseNotes, { caseId, body: 'Essai' });
    const quote = {
      number: 'DEV-1',
      customerId,
      issuedAt: 7,
      validUntil: '2027-01-01',
      currency: 'DZD',
    } as const;
    const quoteId = await tx.create(quotes, quote);
    await tx.create(quoteLines, { quoteId, lineIndex: 1, partId: 'cable', name: 'Câble', unitPrice: 500 });
  });
  // A real part sold to the sample customer, with 300 of 500 paid: the sale goes because of its
  // customer.
  await sell(customerId, { id: 'cable', name: 'Câble' }, 300);
  await writer.transaction(deleteCase, caseId, '');
  // Even the note, the quote, the sale and the deletion have queued nothing for the server, since
  // they all concern the sample.
  expect(await db.all(sql`SELECT * FROM ${outboxOps}`, outboxOps)).toEqual([]);

  await remove();
  expect(await wholeDatabase()).toEqual(before);
});

it('leaves a real sale of a sample part whole, here and for the server', async () => {
  await load();
  const part = (await db.first(sql`SELECT * FROM ${parts} WHERE sell_price = 1200000`, parts))!;
  const { number } = await sell(null, part, 500);
  // Repeating the sale must return the number it got the first time, and the check below finds a
  // single line.
  expect(await sell(null, part, 500)).toMatchObject({ number });
  const sold = () => db.all(sql`SELECT * FROM ${saleLines}`, saleLines);
  const before = await sold();
  // The line has no part even before removal, but keeps its name and total, so removing the part
  // takes nothing from it.
  expect(before).toMatchObject([
    { name: 'Écran Samsung A52', partId: null, lineTotal: 500, localDirty: true },
  ]);

  await remove();
  expect(await sold()).toEqual(before);
  const told = await db.all(sql`SELECT * FROM ${outboxOps} ORDER BY seq`, outboxOps);
  // One sale, one line and one payment are queued, in that order: the repeated call, the sample
  // part and the removal add nothing.
  expect(told.map(({ entity }) => entity)).toEqual(['sales', 'sale_lines', 'payments']);
});
