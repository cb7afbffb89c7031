/*
 * Tests exports and backups from the request to the downloaded file, mostly through the same API
 * client that the app uses. Each test sets up its own shop and signs devices in; trade fills the
 * shop with sales and a repair where contents matter. Files are made in the background, so the
 * tests wait for that work before they look at the list. Time passes only when a test says so,
 * which lets files expire at an exact moment.
 */
import { expect, it, vi } from 'vitest';
import type { ApiError } from '#core/api/api-error.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { update } from '#core/db/write.ts';
import { exportsApiProvider, type TableExportRequest } from '#core/export/exports-api.ts';
import { unzip } from '#core/zip/test-unzip.ts';
import type { Member } from '../accounts/member.ts';
import { BackgroundWork } from '../background-work.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { notifications, roles } from '../store/server-tables.ts';
import { ShopWriter } from '../store/shop-writer.ts';
import { minute, type TestShop, testShop } from '../testing/test-shop.ts';
import { endInterruptedExports, forgetOldExports, makeExport, openExport } from './kept-exports.ts';

/** A sale of two cables for cash, one on credit, and a repair that was paid and billed, all on 1 March 2026. */
async function trade({ context: { database, now } }: TestShop): Promise<void> {
  const soldAt = now();
  const currency = 'DZD' as const;
  await database.transaction(async (tx) => {
    const shop = new ShopWriter(tx, sampleShop.id, now());
    // Amounts are in hundredths: 80_000 appears as 800,00 in the files.
    const saleId = await shop.create(sales, { number: 'VTE-000001', total: 80_000, soldAt, currency });
    await shop.create(saleLines, { saleId, name: 'Câble', qty: 2, unitPrice: 40_000, lineTotal: 80_000 });
    const paid = { amount: 80_000, currency, method: 'cash', type: 'final', receivedAt: soldAt } as const;
    await shop.create(payments, { ...paid, saleId, number: 'PAY-000001' });
    const customerId = await shop.create(customers, { name: 'Amel; Benali' });
    // One minute later than the cash sale, so that the order of the two in the history, newest
    // first, is certain.
    const onCredit = { customerId, customerName: 'Amel; Benali', total: 50_000, soldAt: soldAt + minute };
    await shop.create(sales, { ...onCredit, number: 'VTE-000002', currency });
    // The repair came in long before the exported day. Its invoice is in the file because of
    // closedAt, not receivedAt.
    const repair = { reference: 'MNT-000001', customerId, receivedAt: 1, statusChangedAt: 1, currency };
    const billed = { invoiceNumber: 'FAC-000001', closedAt: soldAt, billedTotal: 80_000 };
    const caseId = await shop.create(cases, {
      ...repair,
      ...billed,
      trackingToken: 't',
      status: 'delivered',
    });
    await shop.create(payments, { ...paid, caseId, number: 'PAY-000002' });
    // This differs from the payment before it only in number and type, so only the type can keep
    // it out of the accounts.
    await shop.create(payments, { ...paid, caseId, number: 'PAY-000003', type: 'write_off' });
  });
}

const day = { from: '2026-03-01', to: '2026-03-01' };
/**
 * The given filter is spread last, so a test can replace the day as well as add conditions.
 */
const salesOf = (filter: object, q = ''): TableExportRequest => ({
  resource: 'sales',
  columns: ['number', 'sold_at', 'customer', 'items', 'methods', 'paid_total'],
  filters: { filter: { sold_at: day, ...filter }, q },
  format: 'csv',
  locale: 'fr',
});

it('writes the sales that the history shows, for those who may export', async () => {
  const shop = await testShop();
  await trade(shop);
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const file = await counter.read(exportsApiProvider).requestTableExport(salesOf({}));
  expect(file?.name).toBe('ventes-20260301-1000.csv');
  const [, ...lines] = (await file!.text()).trim().split('\r\n');
  // The name contains a semicolon, which also separates the cells, so it has to be in quotes.
  const credit = 'VTE-000002;2026-03-01 10:01;"Amel; Benali";;À crédit;0,00';
  const cash = 'VTE-000001;2026-03-01 10:00;Client de passage;Câble ×2;Espèces;800,00';
  expect(lines).toEqual([credit, cash]);

  // Each filter must leave exactly one of the two sales, or none for the day after.
  for (const [request, expected] of [
    [salesOf({ method: 'cash' }), cash],
    [salesOf({ on_credit: true }), credit],
    [salesOf({ status: 'completed' }, 'amel'), credit],
    [salesOf({ sold_at: { from: '2026-03-02', to: '2026-03-02' } }), undefined],
  ] as const) {
    const found = await counter.read(exportsApiProvider).requestTableExport(request);
    // The heading is cut off, so a file without sales gives an empty list.
    expect((await found!.text()).trim().split('\r\n').slice(1)).toEqual(expected ? [expected] : []);
  }

  await shop.signIn(bench, 'technician');
  // Both the right to export and the right to see sales are needed.
  for (const permissions of ['["sales.create"]', '["data.export"]']) {
    // The role changes while the technician stays signed in, and the next request must already go
    // by the new rights.
    await shop.context.database.run(update(roles, { permissions }, sql`name = 'technician'`));
    const refused = bench.read(exportsApiProvider).requestTableExport(salesOf({}));
    await expect(refused).rejects.toMatchObject({ kind: 'forbidden' } satisfies Partial<ApiError>);
  }
});

it('keeps the accounts of a period for a day, for whoever asked for them', async () => {
  const shop = await testShop();
  await trade(shop);
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const api = counter.read(exportsApiProvider);
  await api.requestAccountingExport({ ...day, format: 'xlsx' });
  await api.requestAccountingExport({ ...day, format: 'csv' });
  await shop.context.background.done();
  // The newest comes first, which is the CSV file asked for last. For equal times the id decides.
  const [job] = await api.listExports();
  expect(job).toMatchObject({ type: 'accounting', status: 'completed', format: 'csv', expired: false });
  const archive = await api.download(job!);
  // The size in the list is counted while the file is written, and has to agree with what arrives.
  expect(archive.length).toBe(job!.fileSize);
  // A write-off is not money received.
  expect(unzip(archive, 'paiements.csv').trim().split('\r\n').slice(1)).toEqual([
    'PAY-000001;2026-03-01 10:00;Solde;Espèces;;800,00;0,00',
    'PAY-000002;2026-03-01 10:00;Solde;Espèces;"Amel; Benali";800,00;0,00',
  ]);
  expect(unzip(archive, 'factures.csv')).toContain(
    'FAC-000001;2026-03-01;2026-03-01;MNT-000001;"Amel; Benali";;',
  );

  // Same shop, other user: the file is reported as not found, not as forbidden.
  const colleague = { tenantId: sampleShop.id, userId: 'karim' } as Member;
  await expect(openExport(shop.context, job!.id, colleague)).rejects.toThrow('not_found');
  // An end before the start, a period of 367 days, which is one too many, and a month that does
  // not exist.
  for (const to of ['2026-02-28', '2027-03-02', '2026-13-01']) {
    const refused = api.requestAccountingExport({ ...day, to, format: 'csv' });
    await expect(refused).rejects.toMatchObject({ kind: 'validation' });
  }
  // A file that is exactly one day old can still be fetched; one millisecond more ends it.
  shop.pass(24 * 60 * minute + 1);
  expect((await api.listExports())[0]).toMatchObject({ expired: true, downloadUrl: undefined });
  // The job was listed while the file was still available. Its old address must not work any
  // longer.
  await expect(api.download(job!)).rejects.toMatchObject({ kind: 'notFound' });
});

it('gives the owner, and nobody else, all data of the shop', async () => {
  const shop = await testShop();
  await trade(shop);
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const api = counter.read(exportsApiProvider);
  const backUp = async (password: string) => {
    const { id } = await api.requestBackup({ includePhotos: true, password });
    await shop.context.background.done();
    // Found by its id, as the second round has two backups in the list.
    const job = (await api.listBackups()).find((job) => job.id === id)!;
    const file = await api.download(job);
    // A large one is fetched by the browser itself, which is not signed in.
    const fetched = await fetch((await api.linkTo(job))!);
    expect(fetched.headers.get('content-disposition')).toContain('.zip');
    expect(await fetched.bytes()).toEqual(file);
    return file;
  };
  // An empty password gives a ZIP that can be read without one.
  expect(unzip(await backUp(''), 'data/customers.jsonl')).toContain('"name":"Amel; Benali"');
  const locked = await backUp('motdepasse');
  // The password has ten characters, above the minimum of eight. The test's unzip knows no
  // password, so it must fail.
  expect(() => unzip(locked, 'data/customers.jsonl')).toThrow();
  expect(await api.listBackups()).toHaveLength(2);
  // Backups have a list of their own and do not appear among the other files.
  expect(await api.listExports()).toEqual([]);

  await shop.signIn(bench, 'technician');
  await expect(bench.read(exportsApiProvider).listBackups()).rejects.toMatchObject({ code: 'owner_only' });
});

it('keeps a file whose news nobody gets, and deletes each once its time is over', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const { database, files, background } = shop.context;
  // Without its table, the notification fails after the outcome has been stored. The file must
  // still count as completed.
  await database.run(sql`ALTER TABLE ${notifications} RENAME TO elsewhere`);
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const api = counter.read(exportsApiProvider);
  const ask = () => api.requestAccountingExport({ ...day, format: 'csv' });
  // The same request is made twice, the first time without its answer arriving, yet the list below
  // must hold a single file.
  await shop.withoutAnswers(ask);
  await ask();
  await background.done();
  expect(await api.listExports()).toMatchObject([{ status: 'completed' }]);

  // The spy only counts; the file is really deleted.
  const deleted = vi.spyOn(files, 'delete');
  shop.pass(24 * 60 * minute + 1);
  // The first round marks the entry as deleted, so the second must pass it over although it is
  // still in the list.
  for (let hour = 0; hour < 2; hour++) await forgetOldExports(shop.context);
  expect(deleted).toHaveBeenCalledTimes(1);
});

it('gives up a file that the server was making when it ended', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const { tenant, user } = await shop.signIn(counter, 'owner');
  // The work below never ends. It gets a BackgroundWork of its own, so that the shop's does not
  // wait for it.
  const killed = { ...shop.context, background: new BackgroundWork() };
  const owner = { tenantId: tenant.id, userId: user.id };
  const about = { type: 'backup', resource: null, format: 'zip' };
  // makeExport returns once the entry is stored and does not wait for the file, so this line
  // finishes although the promise never does.
  await makeExport(killed, owner, about, () => new Promise(() => {}));
  const listed = async () => (await counter.read(exportsApiProvider).listBackups())[0];
  expect(await listed()).toMatchObject({ status: 'running', downloadUrl: undefined });
  // Stands for the next start of the server: whatever is still marked as running can have nobody
  // working on it.
  await endInterruptedExports(shop.context);
  expect(await listed()).toMatchObject({ status: 'failed', downloadUrl: undefined });
});
