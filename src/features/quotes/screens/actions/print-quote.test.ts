/*
 * Checks when the paper of a quote counts as a duplicate, by printing it twice in each of two
 * revisions against a test database.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { someRow } from '#core/db/test-database.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { deviceOf } from '#documents/testing/device-of.ts';
import { quotePaper } from './print-quote.ts';

it('marks no revised quote as a copy of the first offer, but its own second print', async () => {
  const { db } = testWriter();
  await db.run(someRow(quotes, { id: 'q', number: 'DEV-1', status: 'sent', validUntil: '2026-04-01' }));
  const device = deviceOf(db);
  const settings = resolveDocumentPrintSettings({}, 'quote');
  const how = { settings, channel: 'device_print', printer: undefined, tellsSecrets: false } as const;
  // Handing the paper out is part of a print here, since building it alone is not yet a print.
  async function print(): Promise<boolean | undefined> {
    const paper = await quotePaper(device, 'q');
    await paper?.handedOut?.(how);
    return paper?.isDuplicate;
  }
  expect([await print(), await print()]).toEqual([false, true]);
  // Stands for a change to a sent quote, for which `changeQuote` raises the revision by one.
  await db.run(sql`UPDATE ${quotes} SET revision = 2`);
  expect([await print(), await print()]).toEqual([false, true]);
});
