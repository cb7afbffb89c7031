/*
 * Checks report files from end to end: debts are written straight into the server's database, a
 * signed-in test device requests the report, and the XML inside the returned workbook is searched
 * for names and amounts. Filters, language and edits are changed on the device between requests,
 * so each later file depends on the steps before it.
 */
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { languageProvider } from '#core/l10n/screen-language.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { DAY } from '#core/time/durations.ts';
import { unzip } from '#core/zip/test-unzip.ts';
import { requestReport } from '#features/reports/data/export/request-report.ts';
import { chosenFiltersProvider } from '#features/reports/data/report/filters.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { ShopWriter } from '../store/shop-writer.ts';
import { type TestShop, testShop } from '../testing/test-shop.ts';

/** Customers with a debt of this amount each, for repairs that were delivered 40 days ago. */
async function lend({ context: { database, now } }: TestShop, debts: Readonly<Record<string, number>>) {
  await database.transaction(async (tx) => {
    const shop = new ShopWriter(tx, sampleShop.id, now());
    for (const [name, billedTotal] of Object.entries(debts)) {
      const customerId = await shop.create(customers, { name });
      const facts = {
        reference: name,
        trackingToken: name,
        receivedAt: 1,
        statusChangedAt: 1,
        currency: 'DZD',
      };
      // Nothing has been paid, so the balance equals the whole bill.
      const money = { billedTotal, balance: billedTotal };
      const caseId = await shop.create(cases, { ...facts, ...money, customerId, status: 'delivered' });
      // The age of the debt comes from the closed cycle, counted back from the test clock; the
      // other times are mere fillers.
      const closed = { closedAt: now() - 40 * DAY, outcome: 'delivered' } as const;
      await shop.create(caseCycles, { caseId, number: 1, openedAt: 1, ...closed });
    }
  });
}

it('makes files of a report as it shows on the device, for those who may have them', async () => {
  const shop = await testShop();
  await lend(shop, { Amel: 500_000, أمين: 120_000 });
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const workbook = async () => {
    const file = await requestReport(counter, 'debts', 'xlsx');
    expect(file?.name).toBe('debts.xlsx');
    return unzip(new Uint8Array(await file!.arrayBuffer()), 'xl/worksheets/sheet3.xml');
  };
  // Amounts are stored in hundredths, so 500,000 stands in the sheet as 5000. A dot matches no
  // line break, so the pattern also demands that the two customers stand on neighbouring lines,
  // Amel first.
  expect(await workbook()).toMatch(/Amel.*<v>5000<\/v>.*\n.*أمين.*<v>1200<\/v>/);
  // The limit is in stored units too: 120,000 falls below 200,000 and drops out, while 500,000
  // stays.
  counter.set(chosenFiltersProvider, { debts: { minAmount: 200_000 } });
  expect(await workbook()).not.toContain('أمين');

  // What was just changed here is on the screen, though no sync has run since.
  await counter.read(syncWriterProvider).transaction(async (tx) => {
    const known = sql`SELECT * FROM ${customers} WHERE name = 'Amel'`;
    await tx.update(customers, (await tx.first(known, customers))!.id, { name: 'Amel Benali' });
  });
  expect(await workbook()).toContain('Amel Benali');

  counter.set(languageProvider, 'ar');
  const pdf = await requestReport(counter, 'debts', 'pdf');
  // Only the type and the opening bytes are compared, which shows that a PDF was made but not what
  // it says.
  expect([pdf?.type, (await pdf!.text()).slice(0, 5)]).toEqual(['application/pdf', '%PDF-']);

  const bench = shop.newDevice();
  await shop.signIn(bench, 'technician');
  await expect(requestReport(bench, 'top-problems', 'xlsx')).rejects.toMatchObject({ kind: 'forbidden' });
  // This comes last, because no device can reach the server afterwards.
  shop.shutDown();
  await expect(requestReport(counter, 'debts', 'xlsx')).rejects.toThrow('ServerNeeded');
});

it('makes a workbook that opens also of a report with nothing to tell', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  // No debts were lent here, so both reports are empty. The expected words are French because this
  // test sets no language.
  for (const id of ['debts', 'top-problems'] as const) {
    const file = await requestReport(counter, id, 'xlsx');
    const workbook = new Uint8Array(await file!.arrayBuffer());
    expect(unzip(workbook, 'xl/workbook.xml')).toContain('<sheet name="Totaux"');
    expect(unzip(workbook, 'xl/worksheets/sheet1.xml')).toContain('Aucune donnée');
  }
});
