import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { pendingPrints } from '#core/db/tables/pending-prints.ts';
import type { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { DAY } from '#core/time/durations.ts';
import { repair as repairInShop } from '#documents/testing/some-repair.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { fetchTimelinePage } from '#features/cases/data/timeline/timeline-page.ts';
import { type PendingPrint, reportPrints } from '#printing/log/pending-prints.ts';
import { printLoggerProvider } from '#printing/log/print-logger.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { testShop } from '../testing/test-shop.ts';

const settings = { language: 'fr', bilingual: false } as const;
const receipt = { type: 'intake_receipt', size: '80mm', settings } as const;

const repairOn = (device: Container, id: string) =>
  device.read(appDatabaseProvider).first(sql`SELECT * FROM ${cases} WHERE id = ${id}`, cases);

it('counts a receipt that came out before the server knew of the repair, on every device', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  for (const device of [counter, bench]) await shop.signIn(device, 'owner');
  const customer = { name: 'Zoubida', phone: '+213779912837' };
  const id = newId();
  const intake = { id, customer, devices: [{ problem: 'Écran cassé' }], priority: 'normal' } as const;
  const now = { now: Date.now(), currency: 'DZD', isOffline: false } as const;
  await counter.read(syncWriterProvider).transaction(saveIntake, intake, now);

  const logger = counter.read(printLoggerProvider);
  const repair = { id, tenantId: sampleShop.id };
  await logger.recordCasePrint(repair, receipt);
  await logger.recordCasePrint(repair, { ...receipt, type: 'sale_receipt' });
  expect(logger.countOf({ ...repairInShop, id }, 'intake_receipt')).toBe(1);
  expect((await repairOn(counter, id))?.printCounts).toBe('{"receipt":1}');

  await counter.read(syncEngineProvider).requestSync();
  await expect
    .poll(async () => {
      await bench.read(syncEngineProvider).requestSync();
      return (await repairOn(bench, id))?.printCounts;
    })
    .toBe('{"receipt":1}');
  const waiting = () => countRows(counter.read(appDatabaseProvider), sql`${pendingPrints}`);
  await expect.poll(waiting).toBe(0);
  const printed = { caseId: id, kinds: new Set(['print'] as const), cursor: undefined };
  const { events } = await fetchTimelinePage(bench.read(apiClientProvider), printed);
  expect(events).toMatchObject([{ kind: 'print', data: { document: 'receipt' } }]);
});

const week = 7 * DAY;
const print = { tenantId: 'A', printedAt: new Date(week).toISOString(), attempts: 0 } as PendingPrint;

it.each([
  ['sent', 0, [0]],
  ['refused', 0, [0]],
  ['notYet', week - 1, [1, 0, 1]],
  ['notYet', week, [0]],
  ['offline', 0, [1, 0, 0]],
] as const)(
  'keeps what is still to tell when the answer is %s after %d ms',
  async (outcome, later, attempts) => {
    const prints = [print, { ...print, tenantId: 'B' }, print];
    const options = { tenantId: 'A', now: week + later, tell: async () => outcome };
    const left = await reportPrints(prints, options);
    expect(left.map((one) => one.attempts)).toEqual(attempts);
  },
);
