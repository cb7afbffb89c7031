/*
 * Checks how prints of a repair are counted when devices report them late. Two tests run devices
 * against a test shop and follow a print from a device's own log through the server, one into
 * another device and one into the server's count. The last needs no shop: it feeds fixed answers
 * to reportPrints and looks at what stays in the queue.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { pendingPrints } from '#core/db/tables/pending-prints.ts';
import type { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { DAY } from '#core/time/durations.ts';
import { repair as repairInShop } from '#documents/testing/some-repair.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { fetchTimelinePage } from '#features/cases/data/timeline/timeline-page.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { type PendingPrint, reportPrints } from '#printing/log/pending-prints.ts';
import { printLoggerProvider } from '#printing/log/print-logger.ts';
import { inShop } from '../in-shop.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { minute, testShop } from '../testing/test-shop.ts';

const settings = { language: 'fr', bilingual: false } as const;
const receipt = { type: 'intake_receipt', size: '80mm', settings } as const;

/**
 * Reads the device's own database, so a match proves what that device knows and not just what the
 * server holds.
 */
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
  // This second print leaves no trace in the counts expected below, nor in the timeline at the
  // end.
  await logger.recordCasePrint(repair, { ...receipt, type: 'sale_receipt' });
  expect(logger.countOf({ ...repairInShop, id }, 'intake_receipt')).toBe(1);
  expect((await repairOn(counter, id))?.printCounts).toBe('{"receipt":1}');

  await counter.read(syncEngineProvider).requestSync();
  // The print reaches the server in its own time after the sync, so the bench asks again on each
  // attempt until the count arrives.
  await expect
    .poll(async () => {
      await bench.read(syncEngineProvider).requestSync();
      return (await repairOn(bench, id))?.printCounts;
    })
    .toBe('{"receipt":1}');
  // A print leaves this queue once it is dealt with, so an empty one shows that nothing is left to
  // report.
  const waiting = () => countRows(counter.read(appDatabaseProvider), sql`${pendingPrints}`);
  await expect.poll(waiting).toBe(0);
  const printed = { caseId: id, kinds: new Set(['print'] as const), cursor: undefined };
  const { events } = await fetchTimelinePage(bench.read(apiClientProvider), printed);
  // toMatchObject also compares the length of an array, so a second print event would fail the
  // test.
  expect(events).toMatchObject([{ kind: 'print', data: { document: 'receipt' } }]);
});

it('counts no pro forma from before the server heard of the hand-over as a copy of the invoice', async () => {
  const shop = await testShop();
  const { context } = shop;
  const id = await inShop(context, sampleShop.id, async (writer) => {
    const openedAt = context.now();
    const customerId = await writer.create(customers, { name: 'Zoubida' });
    const repair = { reference: 'MNT-000001', trackingToken: 't', currency: 'DZD' } as const;
    const times = { receivedAt: openedAt, statusChangedAt: openedAt };
    const status = 'ready_for_pickup';
    const caseId = await writer.create(cases, { ...repair, ...times, customerId, status });
    const caseCycleId = await writer.create(caseCycles, { caseId, number: 1, openedAt });
    // The cycle needs the id of the case and the case that of its cycle, so the case is created
    // first and linked afterwards. The print call finds the cycle through this field.
    await writer.update(cases, caseId, { currentCycleId: caseCycleId });
    const device = { caseId, caseCycleId, itemIndex: 1, labelCode: 'MNT-000001-1', reportedProblem: 'Écran' };
    await writer.create(caseItems, { ...device, decision: 'accepted', agreedPrice: 6000 });
    return caseId;
  });
  // Its clock is a little behind, but not enough to be corrected.
  const counter = shop.newDevice(-9000);
  await shop.signIn(counter, 'owner');
  const sync = () => counter.read(syncEngineProvider).requestSync();
  // Each print is followed by a minute, so the two that are made off line lie well before the
  // moment when the server hears of the hand-over.
  const print = async () => {
    const repair = { id, tenantId: sampleShop.id };
    await counter.read(printLoggerProvider).recordCasePrint(repair, { ...receipt, type: 'invoice' });
    shop.pass(minute);
  };
  // The sync comes first so that the server has the hand-over before the prints are reported; it
  // compares their times with that of the invoice.
  const counted = async () => {
    await sync();
    await counter.read(printLoggerProvider).report();
    return (await context.database.first(sql`SELECT * FROM ${cases} WHERE id = ${id}`, cases))?.printCounts;
  };
  // The device must have the case before its line is cut, or it could not hand it over.
  await sync();
  shop.cutLine();
  await print();
  const given = { caseId: id, leavesDebt: true, today: '2026-03-01' } as const;
  await counter.read(syncWriterProvider).transaction(handOverCase, given);
  await print();
  shop.cutLine(false);
  // Both prints made off line are left out, even the one after the hand-over, because the server
  // books the invoice only when the sync brings it.
  expect(await counted()).toBe('{}');
  await print();
  // This print follows the sync. Its time is 9 seconds behind the server's clock, which lies
  // within the allowance, so it counts as the first invoice.
  expect(await counted()).toBe('{"invoice":1}');
});

const week = 7 * DAY;
const print = { tenantId: 'A', printedAt: new Date(week).toISOString(), attempts: 0 } as PendingPrint;

// The queue holds prints of A, B and A, and only those of A are reported; the one of B stays at 0
// attempts. Sent and refused prints go. After "notYet" a print stays with one more attempt, until
// it is exactly a week old. After "offline" the first gets an attempt and the last stays
// untouched, giving [1, 0, 0].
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
