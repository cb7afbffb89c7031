/*
 * Runs the print logger with a test database, preferences in memory and a function in place of the
 * API. Each test gets its device from `openDevice`, where reading the provider already starts the
 * move of stored prints and a first report. The tests then compare what is counted on the device
 * with what was sent.
 */
import { expect, it, vi } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow } from '#core/db/test-database.ts';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { reopened } from '#documents/testing/some-repair.ts';
import { memoryPreferencesStore } from '#platform/preferences-store.ts';
import { loadPaperPrints } from './paper-prints.ts';
import { printLoggerProvider } from './print-logger.ts';

const settings = { language: 'fr', bilingual: false } as const;
const repair = { id: 'c', tenantId: 'shop' };
const receipt = { type: 'intake_receipt', size: '80mm', settings } as const;

/**
 * `call` plays the server: if it resolves, a print counts as sent. The case must exist beforehand,
 * as counting only updates its row and never inserts one.
 */
async function openDevice(call: () => Promise<unknown>, preferences = memoryPreferencesStore()) {
  const { db } = testWriter();
  await db.run(someRow(cases, { id: 'c' }));
  // The session has the same tenant as `repair`, since prints of other tenants are kept without
  // being sent.
  const device = new Container([
    override(appDatabaseProvider, () => db),
    override(syncSessionProvider, () => ({ tenantId: 'shop', userId: 'amel', branchId: undefined })),
    override(apiClientProvider, () => ({ call }) as never),
    override(preferencesStoreProvider, () => preferences),
  ]);
  return { db, logger: device.read(printLoggerProvider) };
}

it('counts a print while the server still thinks about the one before', async () => {
  // This promise never settles, so the first report holds up the queue for good. Awaiting
  // `recordCasePrint` would hang the test.
  const send = vi.fn(() => new Promise(() => {}));
  const { db, logger } = await openDevice(send);
  void logger.recordCasePrint(repair, { type: 'item_label', size: '50x25', settings });
  // A print is counted before it is reported, so once the call is seen, the label is in the row.
  await expect.poll(() => send).toHaveBeenCalledOnce();

  void logger.recordCasePrint(repair, receipt);
  const row = await db.first(sql`SELECT * FROM ${cases}`, pick(cases, 'printCounts'));
  expect(row?.printCounts).toBe('{"labels":1,"receipt":1}');
});

it('marks the next copy also when a pull brings the count from before the last', async () => {
  // The accepted print is deleted from the pending table, but the logger still has it in memory,
  // and `countOf` uses that.
  const { logger } = await openDevice(async () => {});
  await logger.recordCasePrint(repair, receipt);
  const printed = { ...reopened, id: 'c', currentCycle: 1, cycles: reopened.cycles.slice(0, 1) };
  expect(logger.countOf(printed, 'intake_receipt')).toBe(1);

  // After the repair was reopened, the new intake receipt is not a duplicate.
  const later = { ...reopened.cycles[1]!, openedAt: Date.now() + 1000 };
  // The new cycle opens a second ahead, so that the print recorded just now is surely older.
  expect(logger.countOf({ ...reopened, id: 'c', cycles: [later] }, 'intake_receipt')).toBe(0);
});

it('takes over what an older version kept in the preferences', async () => {
  const waiting = {
    id: 'p',
    tenant_id: 'shop',
    case_id: 'c',
    slug: 'receipt',
    printed_at: '2026-03-31T09:05:00.000Z',
  };
  const preferences = memoryPreferencesStore({
    'documents.pending_prints': JSON.stringify([waiting, { id: 'damaged' }]),
    'documents.subject_prints': '{"sale":2,"damaged":"x"}',
  });
  const send = vi.fn(async () => {});
  const { db, logger } = await openDevice(send, preferences);
  // This waits in the queue behind the move and the first report. That one already sent the print
  // and deleted its row, so the server is called only once.
  await logger.report();
  expect(send).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ id: 'p' }));
  expect(
    logger.countOf(
      { ...reopened, id: 'c', currentCycle: 1, cycles: reopened.cycles.slice(0, 1) },
      'intake_receipt',
    ),
  ).toBe(1);
  const prints = await loadPaperPrints(db, ['sale', 'damaged']);
  await prints.add('sale');
  // Loaded again, so that the 3 comes from the database: 2 moved and 1 added.
  expect((await loadPaperPrints(db, ['sale'])).count('sale')).toBe(3);
  expect(prints.count('damaged')).toBe(0);
  expect(preferences.keys()).toEqual([]);
});
