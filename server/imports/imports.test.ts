/*
 * Tests imports from the upload to the undo through the server's own calls, against a test shop
 * with real tables. Most tests follow one path: `upload` matches the columns, `check` judges the
 * rows, `run` writes them and `undo` takes them back, each fed with the job that the step before
 * returned. Comparing `rows()` from before and after shows whether an undo left a trace. Where
 * devices matter, `pull` syncs one with the server, and leaving it out makes that device act on
 * old knowledge.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { importTypes } from '#core/codes/imports.ts';
import { readObject } from '#core/data/json.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { string } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { syncedTables } from '#core/db/schema.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { update } from '#core/db/write.ts';
import { sheetOf } from '#core/export/sheet.ts';
import { writeCsv } from '#core/export/write-csv.ts';
import { languages } from '#core/l10n/text.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { addDays, dayOf, startOfDay } from '#core/time/day.ts';
import { DAY } from '#core/time/durations.ts';
import { customPeriod } from '#core/time/period.ts';
import { defaultZone } from '#core/time/zone.ts';
import { readPart } from '#features/parts/data/catalogue/part-detail.ts';
import { partExport } from '#features/parts/data/catalogue/part-export.ts';
import { closeCount, startCount } from '#features/parts/data/counts/write-count.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { BackgroundWork } from '../background-work.ts';
import { readAccounts } from '../exports/read-accounts.ts';
import { inShop } from '../in-shop.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { imports, notifications, roles } from '../store/server-tables.ts';
import { customerFile } from '../testing/customer-file.ts';
import { fileImporter } from '../testing/file-importer.ts';
import { owner } from '../testing/history.ts';
import { testShop } from '../testing/test-shop.ts';
import { forgetOldImports } from './import-jobs.ts';
import { resumeImports } from './resume-imports.ts';

/**
 * Signs the owner in on one device and joins the importer's calls, the shop and a few helpers in
 * one object. `change` writes on the server as other work in the shop would, past the import. The
 * device learns of it only by `pull`.
 */
async function importingShop() {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  const change: <T>(work: Parameters<typeof inShop<T>>[2]) => Promise<T> = (work) =>
    inShop(shop.context, sampleShop.id, work);
  async function pull() {
    // The engine is stopped at the end of the test that pulled, so that it does not go on syncing
    // into the next one.
    const engine = device.read(syncEngineProvider);
    onTestFinished(() => engine.stop());
    await engine.requestSync();
  }
  // Gives the device's database the shape that `shopRows` expects, so the same function reads both
  // sides.
  const ownDatabase = { context: { database: device.read(appDatabaseProvider) } };
  return Object.assign(fileImporter(device), shop, {
    device,
    change,
    pull,
    rows: () => shopRows(shop),
    rowsOnDevice: () => shopRows(ownDatabase),
  });
}

/** All rows of the shop, without the columns that tell who changed them last. */
async function shopRows({ context: { database } }: { context: { database: Database } }) {
  // Undoing marks rows as deleted instead of removing them, so the deleted ones are left out.
  // Time, author and sync version change with a write even if the values come back, and would
  // spoil each comparison of before and after.
  const standing = syncedTables.map(async (table) => {
    const rows = await database.all(sql`SELECT * FROM ${table} WHERE deleted_at IS NULL ORDER BY id`, table);
    return [
      table.name,
      rows.map(({ updatedAt, updatedBy, syncVersion, ...row }: Record<string, unknown>) => row),
    ];
  });
  return Object.fromEntries(await Promise.all(standing)) as Record<string, Record<string, unknown>[]>;
}

it('brings the customers of an old spreadsheet in, gives back the refused rows, and takes all of it back', async () => {
  const shop = await importingShop();
  const { database } = shop.context;
  // `repeated` and `broken` tell how many of the 2000 rows are duplicates and how many cannot be
  // imported. The totals below are worked out from them.
  const { bytes, repeated, broken } = customerFile(2_000);
  const before = await shop.rows();

  const job = await shop.upload('customers', bytes);
  expect(job).toMatchObject({ status: 'mapping', encoding: 'windows-1256' });
  expect(job.mapping).toMatchObject({
    الاسم: 'name',
    Téléphone: 'phone',
    Adresse: 'address',
    ملاحظات: 'notes',
  });
  // `Solde` is matched with the city by hand, a choice that nobody would guess. The upload of the
  // errors file below has to propose it again, which shows that the last mapping is remembered.
  const mapping = { ...job.mapping, Solde: 'city' };
  const ready = await shop.check(job, { mapping });
  const valid = 2_000 - repeated - broken;
  // Each row counts once: valid, repeated and broken together make 2000.
  expect(ready.totals).toEqual({ rows: 2_000, valid, errors: broken, duplicates: repeated });
  // Checking must not write anything into the shop's tables.
  expect(await shop.rows()).toEqual(before);

  const done = await shop.run(ready);
  expect(done).toMatchObject({ status: 'completed', undo_available: true, has_errors_file: true });
  // No strategy was chosen, so the repeated rows are skipped and not used for updates.
  expect(done.totals).toMatchObject({ processed: 2_000, created: valid, skipped: repeated, errors: broken });
  const phones = await database.all(
    sql`SELECT phone FROM ${customerPhones} WHERE phone BETWEEN '+213550000000' AND '+213550000005' ORDER BY phone`,
    { phone: string() },
  );
  // Each number was written in a different way.
  expect(phones.map(({ phone }) => phone)).toEqual([0, 1, 2, 3, 4, 5].map((last) => `+21355000000${last}`));
  // The line break within the notes has to survive the way through the file.
  const [first] = await database.all(sql`SELECT * FROM ${customers} WHERE name = 'محمد بن علي 0'`, customers);
  expect(first).toMatchObject({
    primaryPhone: '+213550000000',
    wilaya: '16',
    notes: 'écran fissuré\nà rappeler',
  });
  // One message for the whole import, not one for each row.
  expect(await countRows(database, sql`${notifications} WHERE event = 'import_finished'`)).toBe(1);

  // The errors file goes in again as it came out. Its column of errors must not show up in the
  // mapping, and as nothing was corrected, all of its rows are refused again.
  const file = await shop.file(`/${done.id}/errors`);
  const again = await shop.upload('customers', file, 'erreurs.xlsx');
  expect(again.mapping).toEqual(mapping);
  const mended = await shop.check(again);
  expect(mended.totals).toMatchObject({ rows: broken, errors: broken });

  // Two customers that the undo has to leave alone, for two reasons: a repair now hangs on the
  // first, and somebody has edited the second.
  const [used, renamed] = (await shop.rows()).customers!.slice(-2) as { id: string; name: string }[];
  await shop.change(async (tx) => {
    const repair = {
      reference: 'MNT-1',
      trackingToken: 't',
      currency: 'DZD',
      receivedAt: 1,
      statusChangedAt: 1,
    };
    await tx.create(cases, { ...repair, customerId: used!.id });
    await tx.update(customers, renamed!.id, { name: 'Amel' });
  });
  const undone = await shop.undo(done);
  expect(undone.totals).toMatchObject({ reverted: valid - 2, kept: 2 });
  const after = await shop.rows();
  // What the shop has beyond its earlier customers. It must be exactly the two that were touched.
  const left = after.customers!.filter(({ id }) => !before.customers!.some((known) => known.id === id));
  expect(left.map(({ id }) => id).sort()).toEqual([used!.id, renamed!.id].sort());
  // The customers who stay keep their phone numbers, one each.
  expect(after.customer_phones).toHaveLength(before.customer_phones!.length + 2);
});

it('can take an import back until the end of the last day that the app names', async () => {
  const shop = await importingShop();
  const { context } = shop;
  const done = await shop.run(await shop.check(await shop.upload('customers', 'Nom;Tél\nAmel;0555123456')));
  const lastDay = dayOf(context.now() + 7 * DAY);
  // Moves the clock to the last millisecond of the last day. The one millisecond passed further
  // down reaches the next day, where the undo must be over.
  shop.pass(startOfDay(addDays(lastDay, 1)) - context.now() - 1);
  // The cleaning runs within the time limit here and must leave the import whole.
  await forgetOldImports(context);
  expect(await shop.call('GET', `/${done.id}`)).toMatchObject({ undo_available: true });
  shop.pass(1);
  expect(await shop.call('GET', `/${done.id}`)).toMatchObject({ undo_available: false });
});

it('lets two members import at once, and each see what the other has brought', async () => {
  const shop = await importingShop();
  const office = shop.newDevice();
  // The technician may import and nothing else, so what is seen below does not come from another
  // right.
  await shop.context.database.run(
    update(roles, { permissions: '["data.import"]' }, sql`name = 'technician'`),
  );
  await shop.signIn(office, 'technician');
  const colleague = fileImporter(office);
  const own = await shop.upload('customers', customerFile(60).bytes);
  // Without this millisecond both imports could have the same creation time, and the order
  // expected at the end would be left to their ids.
  shop.pass(1);
  const theirs = await colleague.upload('customers', 'Nom;Tél\nAmel;0555123456');
  const seen = async (device: typeof colleague) =>
    ((await device.call('GET', '')) as unknown as { id: string }[]).map(({ id }) => id);
  // While both are unfinished, each member sees only their own.
  expect([await seen(shop), await seen(colleague)]).toEqual([[own.id], [theirs.id]]);
  // Asking by id gives the colleague no more than the list does.
  await expect(colleague.call('GET', `/${own.id}`)).rejects.toMatchObject({ kind: 'notFound' });
  // Both are checked and then run at the same time, and each must end with its own counts.
  const [ready, theirsToo] = await Promise.all([shop.check(own), colleague.check(theirs)]);
  const [first, second] = await Promise.all([shop.run(ready), colleague.run(theirsToo)]);
  expect([first.totals.created, second.totals.created]).toEqual([ready.totals.valid, 1]);
  // Once finished, the owner's import is open to the technician too. The technician's own stands
  // first, as it is the newer one.
  expect(await seen(colleague)).toEqual([theirs.id, own.id]);
});

it('goes on after the server was ended half way, and brings nothing twice', async () => {
  const shop = await importingShop();
  const { context } = shop;
  const job = await shop.upload('customers', customerFile(600).bytes);
  const { totals } = await shop.check(job);
  // Called directly, so that the test goes on while the rows are still being written. Ending the
  // background work then stops the import between two portions.
  await shop.call('POST', `/${job.id}/run`, {});
  await context.background.end();
  const half = await context.database.first(sql`SELECT * FROM ${imports} WHERE id = ${job.id}`, imports);
  expect(half?.status).toBe('running');
  // Makes sure that the stop came early enough. Had all 600 rows been processed, the rest of the
  // test would show nothing.
  expect(readObject(half?.totals).processed).toBeLessThan(600);

  // The first background work has ended, so going on needs another one, as after a start of the
  // server.
  const background = new BackgroundWork();
  await resumeImports({ ...context, background });
  // The import is already running or completed, so this request begins no second run.
  const done = await shop.run(job);
  await background.end();
  expect(done.totals).toMatchObject({ processed: 600, created: totals.valid, errors: totals.errors });
  // A row written before the stop and again after it would show up twice here.
  expect(await countRows(context.database, sql`${customers} WHERE name LIKE '% 17'`)).toBe(1);
  // Each valid row brings one customer with one main number, so the two counts must agree.
  expect(await countRows(context.database, sql`${customerPhones} WHERE is_primary`)).toBe(totals.valid);
});

it('leaves out what the shop does not take, and can be told again to take the rest back', async () => {
  const shop = await importingShop();
  const { database } = shop.context;
  // The faults are wanted here, so what the server reports about them is kept out of the test's
  // output.
  const faults = vi.spyOn(console, 'error').mockReturnValue();
  onTestFinished(() => faults.mockRestore());
  // A trigger stands in for a database that refuses a row: `RAISE(ABORT)` makes the statement fail
  // in SQLite.
  const refuse = (what: string) =>
    database.run(new Sql(`CREATE TRIGGER refusal ${what} BEGIN SELECT RAISE(ABORT, 'no'); END`));
  await refuse("BEFORE INSERT ON customers WHEN NEW.name LIKE '% 7'");
  const done = await shop.run(await shop.check(await shop.upload('customers', customerFile(30).bytes)));
  // The refused row is counted among the errors, and the import still goes on to its end: 28
  // created and 2 wrong make the 30 processed.
  expect(done).toMatchObject({ status: 'completed', totals: { processed: 30, created: 28, errors: 2 } });

  await database.run(sql`DROP TRIGGER refusal`);
  // Taking a customer back is an update that marks the row as deleted, so this trigger stops the
  // undo at one of them.
  await refuse("BEFORE UPDATE ON customers WHEN OLD.name LIKE '% 3'");
  const stopped = await shop.undo(done);
  // The undo ends as `failed` but stays available. Otherwise the rest could not be taken back once
  // the cause is gone.
  expect(stopped).toMatchObject({ status: 'failed', undo_available: true });
  await database.run(sql`DROP TRIGGER refusal`);
  // The count covers both attempts: 28 were created, so 28 are reverted in the end, whatever the
  // first attempt got done.
  expect(await shop.undo(stopped)).toMatchObject({ status: 'undone', totals: { reverted: 28, kept: 0 } });
  expect(await countRows(database, sql`${customers} WHERE deleted_at IS NULL`)).toBe(0);
});

it('knows by a number who answers there, not who had it before', async () => {
  const shop = await importingShop();
  // Two customers with the same name and the same number. Only the mark that the number is wrong,
  // set on the first, tells them apart, and the second is the one to be found.
  const [, amel] = await shop.change(async (tx) => {
    const ids = [await tx.create(customers, { name: 'Amel' }), await tx.create(customers, { name: 'Amel' })];
    for (const [index, customerId] of ids.entries()) {
      const number = { phone: '+213555123456', phoneDigits: '213555123456', nationalDigits: '0555123456' };
      await tx.create(customerPhones, { ...number, customerId, flaggedWrongNumberAt: index ? null : 1 });
    }
    return ids;
  });
  const file = 'Nom;Téléphone;Ville\nAmel;0555123456;Oran';
  await shop.run(await shop.check(await shop.upload('customers', file), { duplicate_strategy: 'update' }));
  // Exactly one customer may move to Oran. Updating both, or the one with the wrong number, would
  // fail here.
  const moved = (await shop.rows()).customers!.filter(({ city }) => city === 'Oran');
  expect(moved.map(({ id }) => id)).toEqual([amel]);
});

it('makes a customer of their own of the person whom a former customer’s number reaches now', async () => {
  const shop = await importingShop();
  await shop.change(async (tx) => {
    const customerId = await tx.create(customers, { name: 'Nadia' });
    const number = { phone: '+213555123456', phoneDigits: '213555123456', nationalDigits: '0555123456' };
    await tx.create(customerPhones, { ...number, customerId, flaggedWrongNumberAt: 1 });
  });
  const repair = 'Client;Téléphone;Panne\nKarim;0555123456;Écran cassé';
  // Karim comes with the number that was marked as wrong for Nadia. The repair must not go to her,
  // so he becomes a customer himself.
  await shop.run(await shop.check(await shop.upload('open_cases', repair)));
  // Now both names come with the one number. Karim is found by it, and Nadia by number and name
  // together although it is marked as wrong for her.
  const file = 'Nom;Téléphone;Ville\nKarim;0555123456;Oran\nNADIA;0555123456;Blida';
  await shop.run(await shop.check(await shop.upload('customers', file), { duplicate_strategy: 'update' }));
  const { customers: people, cases: repairs } = await shop.rows();
  const known = new Map(people!.map(({ name, id, city }) => [name, { id, city }]));
  // Two people in all: the list of customers has updated both and added nobody.
  expect([...known].map(([name, { city }]) => [name, city]).sort()).toEqual([
    ['Karim', 'Oran'],
    ['NADIA', 'Blida'],
  ]);
  // The repair still belongs to the Karim who was made for it.
  expect(repairs!.map(({ customerId }) => customerId)).toEqual([known.get('Karim')!.id]);
});

it('shows what a colleague’s parts cost only to members who may see that', async () => {
  const shop = await importingShop();
  const office = shop.newDevice();
  // The technician lacks the right to see buying prices, which the preview and the errors of a
  // parts file can show.
  const permissions = JSON.stringify(['data.import']);
  await shop.context.database.run(update(roles, { permissions }, sql`name = 'technician'`));
  await shop.signIn(office, 'technician');
  const colleague = fileImporter(office);
  // The second row has a price that is no number, so there is an errors file, and
  // `has_errors_file: false` below comes from the missing right alone.
  const file = 'Désignation;Achat;Vente\nÉcran;2200;3500\nCâble;2201;non';
  const { id } = await shop.run(await shop.check(await shop.upload('parts', file)));
  const seen = await colleague.call('GET', `/${id}`);
  expect(seen).toMatchObject({ status: 'completed', headers: [], has_errors_file: false });
  // The same addresses answer the owner, who began the import, with contents.
  for (const path of [`/${id}/preview`, `/${id}/errors`]) {
    await expect(colleague.file(path)).rejects.toMatchObject({ kind: 'forbidden' });
    expect((await shop.file(path)).length).toBeGreaterThan(10);
  }
});

it('brings parts up to date, their stock by movements', async () => {
  const shop = await importingShop();
  const { id: partCategoryId } = await shop.change(async (tx) => {
    // Amounts are stored in hundredths: 450_000 is a price of 4500.
    const known = { name: 'Écran A10', sku: 'ECR-A10', sellPrice: 450_000, buyPrice: 300_000 };
    const partId = await tx.create(parts, known);
    const branchId = sampleShop.branches[0].id;
    // The stock is the sum of its movements, so the five pieces are entered as one.
    const moved = { partId, branchId, type: 'initial', qty: 5, unitCost: 300_000 } as const;
    await tx.create(stockMovements, { ...moved, occurredAt: tx.now });
    return { id: await tx.create(partCategories, { name: 'Écrans' }) };
  });
  const before = await shop.rows();
  // Tabs separate the cells, and the numbers are written in several ways: `4 900,50 DA` is 490_050
  // and `1,200.00` is 120_000 in hundredths, and the quantity of the battery is an Arabic three.
  // The last two rows break rules: words for prices, a location of 41 characters, a negative
  // quantity, and a barcode that a spreadsheet has turned into a power of ten.
  const file = [
    "Référence\tDésignation\tCatégorie\tQuantité\tPrix d'achat\tPrix de vente\tCode-barres\tEmplacement",
    'ecr-a10\tÉcran Samsung A10\técrans\t12\t\t4 900,50 DA',
    'BAT 01\tBatterie iPhone 11\t\t٣\t1,200.00\t2500',
    `\tNappe de charge\tNappes\t1\t100\tdeux\t\t${'x'.repeat(41)}`,
    '\tVis\t\t-4\t\tgratuit\t6,13E+12',
  ].join('\n');
  const choices = { duplicate_strategy: 'update', options: { update_quantities: true } };
  const ready = await shop.check(await shop.upload('parts', file, 'pièces.txt'), choices);
  // The known part counts as valid and as a duplicate, since duplicates are to be updated.
  expect(ready.totals).toMatchObject({ valid: 2, errors: 2, duplicates: 1 });
  const preview = (await shop.call('GET', `/${ready.id}/preview`)) as unknown as {
    row: number;
    errors: object;
  }[];
  // Rows have the numbers of the spreadsheet. The header is row 1, so the first part is row 2.
  expect(preview.map(({ row, errors }) => [row, errors])).toEqual([
    [2, {}],
    [3, {}],
    // The same limits as in the form for a part.
    [4, { sell_price: ['money'], location: ['max'] }],
    [5, { barcode: ['format'], sell_price: ['money'], quantity: ['integer'] }],
  ]);

  const done = await shop.run(ready);
  expect(done.totals).toMatchObject({ created: 1, updated: 1, errors: 2 });
  const stored = (await shop.rows()).parts!;
  // The reference is found although it is written in small letters, and takes the spelling of the
  // file. The empty cell for the buying price leaves the 300_000 alone, and the category is found
  // by its name in small letters. Five pieces become twelve by a movement of seven.
  expect(stored.find(({ sku }) => sku === 'ecr-a10')).toMatchObject({
    name: 'Écran Samsung A10',
    partCategoryId,
    sellPrice: 490_050,
    buyPrice: 300_000,
    qtyCache: 12,
    avgCost: 300_000,
  });
  // `BAT 01` is stored as `BAT-01`. Its three pieces cost 1200 each, which is then also the
  // average.
  expect(stored.find(({ sku }) => sku === 'BAT-01')).toMatchObject({ qtyCache: 3, avgCost: 120_000 });

  expect((await shop.undo(done)).totals).toMatchObject({ reverted: 2, kept: 0 });
  // Stock, prices and spelling are all back, and the movements of the import are gone.
  expect(await shop.rows()).toEqual(before);
});

it.each(languages)(
  'takes back the list that the shop has exported (%s), with new costs and the prices that follow them',
  async (language) => {
    const shop = await importingShop();
    const partId = await shop.change(async (tx) => {
      // A margin of 5000 basis points is 50 %: from a cost of 10_000 follows a price of 15_000.
      const margin = { priceMode: 'margin', marginBp: 5000, buyPrice: 10_000, sellPrice: 15_000 } as const;
      const id = await tx.create(parts, { name: 'Câble', sku: 'C-1', ...margin });
      // Sells two pieces that were never entered, so the stock is below zero. A shop can export
      // such a list, and it must come back without errors.
      await tx.create(stockMovements, { partId: id, type: 'sale', qty: -2, occurredAt: tx.now });
      return id;
    });
    // The export reads the part from the device, which has to know it first.
    await shop.pull();
    const [before] = (await shop.rows()).parts!;
    const part = (await readPart(
      shop.device.read(appDatabaseProvider),
      someViewer({ tenantId: sampleShop.id }),
      partId,
    ))!;
    const locale = { language, zone: defaultZone };
    // Only the cost is changed in the list. The selling price in it is still the old 15_000.
    const list = sheetOf(partExport(true), [{ ...part, buyPrice: 20_000 }], locale);
    const job = await shop.upload('parts', writeCsv(list, locale));
    // Each title that the export writes in this language must be recognised as a column.
    expect(Object.keys(job.mapping)).toEqual(list.columns.map(({ title }) => title));
    const done = await shop.run(await shop.check(job, { duplicate_strategy: 'update' }));
    expect(done.totals).toMatchObject({ updated: 1, errors: 0 });
    // The price follows the cost by the margin: 20_000 and 50 % make 30_000, not the 15_000 of the
    // list. Everything else of the part is as before.
    expect((await shop.rows()).parts).toEqual([{ ...before, buyPrice: 20_000, sellPrice: 30_000 }]);
  },
);

it('brings the categories and suppliers of a catalogue along, as long as something is of them', async () => {
  const shop = await importingShop();
  const before = await shop.rows();
  const many = Array.from({ length: 130 }, (_, index) => `Vis ${index};VIS-${index};;`);
  // The last three rows write the same names in different ways: `Écrans` and `ECRANS`, `GSM  Pro`
  // and `gsm pro`. A dash stands for no supplier.
  const file = [
    'Désignation;Référence;Catégorie;Fournisseur;Prix de vente',
    ...many,
    'Écran A10;E-1;Écrans;GSM  Pro;12,345',
    'Écran A20;E-2;ECRANS;-;4500,5',
    'Batterie;B-1;Batteries;gsm pro',
  ].join('\n');
  const done = await shop.run(await shop.check(await shop.upload('parts', file)));
  expect(done.totals).toMatchObject({ created: 133, errors: 0 });
  const names = async (table: string) => (await shop.rows())[table]!.map(({ name }) => name).sort();
  // Two categories and one supplier, each in the spelling that came first, with the double space
  // made one.
  expect(await names('part_categories')).toEqual(['Batteries', 'Écrans']);
  expect(await names('suppliers')).toEqual(['GSM Pro']);
  // The comma is a decimal sign here: 12,345 is rounded to 12.35 and stored as 1_235.
  expect((await shop.rows()).parts!.find(({ sku }) => sku === 'E-1')).toMatchObject({ sellPrice: 1_235 });

  // A part from outside the import now uses one of the imported categories.
  const known = (await shop.rows()).part_categories!.find(({ name }) => name === 'Batteries');
  const id = await shop.change((tx) =>
    tx.create(parts, { name: 'Batterie A20', partCategoryId: String(known!.id) }),
  );
  expect((await shop.undo(done)).totals).toMatchObject({ reverted: 133, kept: 0 });
  // `Batteries` has to stay for that part, while `Écrans` goes with the last part that used it.
  expect(await names('part_categories')).toEqual(['Batteries']);
  // After this part and its category are deleted by hand, nothing else may be left of the import.
  await shop.change(async (tx) => {
    await tx.delete(parts, id);
    await tx.delete(partCategories, String(known!.id));
  });
  expect(await shop.rows()).toEqual(before);
});

it('takes open repairs over, with their devices and what was paid', async () => {
  const shop = await importingShop();
  // The Arabic name of the category matters: the first row of the file names the type in Arabic,
  // the third in French.
  await shop.change((tx) => tx.create(deviceCategories, { name: 'Téléphone', nameI18n: '{"ar":"هاتف"}' }));
  const before = await shop.rows();
  // The two rows of `B-7` are one repair with two devices. Amel's number is written in three ways
  // and still means one person. The repair already handed over and the row dated 1 April are the
  // two errors.
  const file = [
    'N° bon;Client;Téléphone;Date;Statut;Type;Modèle;Panne;Prix convenu;Acompte',
    'B-7;Amel Benali;0555 12 34 56;27/02/2026;En cours;هاتف;A10;Écran cassé;8000;3000',
    'B-8;Karim;0661 00 00 01;28/02/2026;Livré;;;Batterie;;',
    'B-7;Amel Benali;+213555123456;27/02/2026;En cours;Téléphone;A20;Batterie;2000;',
    ';Amel Benali;555123456;01/04/2026;;;;Micro;;',
    ';Amel Benali;555123456;;;;;Caméra;1500;',
  ].join('\r\n');
  const ready = await shop.check(await shop.upload('open_cases', file));
  expect(ready.totals).toMatchObject({ valid: 3, errors: 2 });
  const done = await shop.run(ready);
  const now = await shop.rows();
  const [repair, other] = now.cases!.toSorted((a) => (a.legacyReference ? -1 : 1));
  // The prices of both devices add up: 8000 and 2000 make 1_000_000 in hundredths, and the deposit
  // of 3000 leaves 700_000. Months count from zero in `Date.UTC`, so this is 26 February, 23:00,
  // which is midnight of the 27th in a zone one hour ahead.
  expect(repair).toMatchObject({
    reference: expect.stringMatching(/^MNT-\d{6}$/),
    legacyReference: 'B-7',
    status: 'in_progress',
    receivedAt: Date.UTC(2026, 1, 26, 23),
    billedTotal: 1_000_000,
    paidTotal: 300_000,
    balance: 700_000,
  });
  expect(other).toMatchObject({ status: 'pending', estimatedPrice: 150_000, customerId: repair!.customerId });
  // The program that the shop comes from has declared the deposit.
  const member = { ...owner, tenantId: sampleShop.id };
  const accounts = await readAccounts(
    shop.context.database,
    member,
    customPeriod('2026-01-01', '2027-12-31'),
  );
  expect(accounts.received).toEqual([]);
  // Each device gets a label made of the repair's reference and its place: two for the first
  // repair, one for the other.
  expect(now.case_items!.map(({ labelCode }) => labelCode).sort()).toEqual([
    `${repair!.reference}-1`,
    `${repair!.reference}-2`,
    `${other!.reference}-1`,
  ]);
  // Amel is the only new customer. Karim's row was refused, so he is not created either.
  expect(now.customers).toHaveLength(before.customers!.length + 1);

  // Importing the same file again only adds the row without an old reference.
  const again = await shop.check(await shop.upload('open_cases', file));
  // Both rows of `B-7` are known by their old reference. A row without one cannot be recognised
  // and counts as valid again.
  expect(again.totals).toMatchObject({ valid: 1, duplicates: 2 });
  expect(again.same_file_imported_at).not.toBeNull();

  // The device takes the imported rows in before the undo, so that it has something to give back
  // afterwards.
  await shop.pull();
  // The note makes the second repair one that somebody has worked on, which the undo must keep.
  await shop.change((tx) => tx.create(caseNotes, { caseId: String(other!.id), body: 'Rappelée' }));
  expect((await shop.undo(done)).totals).toMatchObject({ reverted: 1, kept: 1 });
  const after = await shop.rows();
  await shop.pull();
  const seen = await shop.rowsOnDevice();
  // The device must end with the same rows as the server, without repairs or payments that are
  // gone there.
  for (const name of ['cases', 'case_items', 'case_cycles', 'payments', 'payment_allocations', 'customers']) {
    expect(seen[name]!.map(({ id }) => id)).toEqual(after[name]!.map(({ id }) => id));
  }
  expect(after.cases!.map(({ id }) => id)).toEqual([other!.id]);
  expect(after.payments).toEqual(before.payments);
  // The customer stays because the kept repair is theirs. The balance and the number of repairs
  // must no longer count the one taken back.
  expect(after.customers!.find(({ id }) => id === repair!.customerId)).toMatchObject({
    balanceCache: 0,
    casesCount: 1,
  });
});

it('keeps what was noted of each device of a repair, once', async () => {
  const shop = await importingShop();
  const row = 'B-7;Amel;0555123456;Micro';
  // All five rows belong to one repair. A note is dropped only if the whole of it was noted
  // before: the second `Sans vis` goes, while `Code 12` stays although it is the beginning of
  // `Code 1234`.
  const notes = ['', 'Sans vis', 'Sans vis', 'Code 1234', 'Code 12'].map((note) => `${row};${note}`);
  const file = ['N° bon;Client;Téléphone;Panne;Notes', ...notes].join('\n');
  await shop.run(await shop.check(await shop.upload('open_cases', file)));
  expect((await shop.rows()).cases).toMatchObject([{ intakeNotes: 'Sans vis\nCode 1234\nCode 12' }]);
});

it('keeps who brought a device in where their number is that of somebody else', async () => {
  const shop = await importingShop();
  // Three repairs come with one number. `amel benali` is the same person in small letters, and
  // Yacine is somebody else.
  const file = [
    'Client;Téléphone;Panne;Notes',
    'Amel Benali;0555123456;Micro;',
    'Yacine;0555123456;Écran;Urgent',
    'amel benali;0555123456;Batterie;',
  ].join('\n');
  await shop.run(await shop.check(await shop.upload('open_cases', file)));
  const { cases: repairs, customers: people } = await shop.rows();
  // The number keeps a single customer, so no second one is made for Yacine.
  expect(people!.filter(({ primaryPhone }) => primaryPhone === '+213555123456')).toHaveLength(1);
  // Yacine's name is put above the note of his repair, where it is not lost. The other two repairs
  // have no notes.
  expect(repairs!.flatMap(({ intakeNotes }) => intakeNotes ?? [])).toEqual(['Yacine\nUrgent']);
});

it('brings back what a device has gone on with that hears of the undo too late', async () => {
  const shop = await importingShop();
  const file = 'Client;Tél;Panne;Acompte\nAmel;0555123456;Écran;500\nKarim;0661000001;Micro;500';
  const done = await shop.run(await shop.check(await shop.upload('open_cases', file)));
  // The device gets the repairs now and hears nothing of the undo until the next pull.
  await shop.pull();
  // Neither repair has a price, so this takes the first of the two.
  const paid = (await shop.rows()).cases!.find(({ estimatedPrice }) => estimatedPrice === null)!;
  const payment = {
    id: newId(),
    caseId: String(paid.id),
    type: 'deposit',
    amount: 20_000,
    method: 'card_tpe',
  } as const;
  // Recorded on the device only. The server takes the import back without knowing of this payment.
  await shop.device.read(syncWriterProvider).transaction(recordCasePayment, payment);
  await shop.undo(done);
  await shop.pull();
  const { cases: repairs, customers: people, customer_phones: phones } = await shop.rows();
  // The repair returns with the imported deposit of 50_000 and the 20_000 from the device. Its
  // customer and their number come back with it, and the other repair stays deleted.
  expect(repairs).toMatchObject([{ id: paid.id, paidTotal: 70_000 }]);
  expect(people).toMatchObject([{ id: paid.customerId }]);
  expect(phones).toHaveLength(1);
  // The counts of the undo are corrected afterwards: both repairs were reverted at first, and one
  // of them is now kept.
  expect((await shop.call('GET', `/${done.id}`)).totals).toMatchObject({ reverted: 1, kept: 1 });
});

it('does not bring back who was deleted by hand as well', async () => {
  const shop = await importingShop();
  const bench = shop.newDevice();
  await shop.signIn(bench, 'owner');
  const done = await shop.run(
    await shop.check(
      await shop.upload('customers', 'Nom;Tél\nAmel Djerba;0555123456\nKarim Sfaxi;0661000001'),
    ),
  );
  await shop.pull();
  // The second device takes in the imported customers and then stays behind while the undo and the
  // deletion happen.
  await bench.read(syncEngineProvider).requestSync();
  const imported = (await shop.rows()).customers!.filter(({ name }) => /Djerba|Sfaxi/.test(String(name)));
  const [unwanted, used] = imported.map(({ id }) => String(id));
  await shop.undo(done);
  // One of the two is also deleted by a person, on the first device. The undo alone took the
  // other.
  await shop.device.read(syncWriterProvider).delete(customers, unwanted!);
  await shop.pull();
  // The second device still shows both customers and edits both. Its changes reach the server with
  // the sync that follows.
  for (const id of [unwanted!, used!])
    await bench.read(syncWriterProvider).update(customers, id, { notes: 'Fidèle' });
  await bench.read(syncEngineProvider).requestSync();
  const left = (await shop.rows()).customers!.map(({ id }) => id);
  // Work on a customer outweighs the undo of an import, but not the decision of a person to delete
  // them.
  expect([left.includes(unwanted), left.includes(used)]).toEqual([false, true]);
  await bench.dispose();
});

it('fills the shelf of the branch where somebody imports, also if a piece of it was sold before and is told of later', async () => {
  const shop = await importingShop();
  const [centre, east] = sampleShop.branches;
  const partId = await shop.change(async (tx) => {
    const id = await tx.create(parts, { name: 'Écran', sku: 'E-1' });
    const found = { partId: id, type: 'initial', occurredAt: tx.now } as const;
    // Three pieces in one branch and five in the other. The import may change only the shelf of
    // the branch that it names.
    await tx.create(stockMovements, { ...found, branchId: centre.id, qty: 3 });
    await tx.create(stockMovements, { ...found, branchId: east.id, qty: 5 });
    return id;
  });
  // Remembers a moment before the import, which is the time given to the late sale further down.
  const soldAt = shop.context.now();
  shop.pass(1000);
  const choices = {
    duplicate_strategy: 'update',
    options: { update_quantities: true },
    branch_id: east.id,
  };
  const file = await shop.upload('parts', 'Référence;Désignation;Quantité\nE-1;Écran;4\nB-1;Batterie;2');
  expect(await shop.run(await shop.check(file, choices))).toMatchObject({ branch_id: east.id });
  // The sale took place before the import counted four pieces, so the count already includes it.
  // The stock must stay at four and not fall to three.
  await shop.change((tx) =>
    tx.create(stockMovements, { partId, branchId: east.id, type: 'sale', qty: -1, occurredAt: soldAt }),
  );
  const stock = (await shop.rows()).parts!.map(({ sku, branchQtyCache }) => [sku, branchQtyCache]);
  // The other branch keeps its three pieces, and the new part has stock only in the branch of the
  // import.
  expect(Object.fromEntries(stock)).toEqual({
    'E-1': `{"${centre.id}":3,"${east.id}":4}`,
    'B-1': `{"${east.id}":2}`,
  });
});

/** What happens to a stock of five screens after an import has counted another number. */
type Step = 'sell five' | 'sell ten' | 'undo' | 'count nothing' | 'count no more';

// Each row has the number found by the import, the steps after it and the stock expected at the
// end, always starting from five. With twelve found the import adds seven. Five sold before the
// undo leave seven, as the undo does not take the stock below what was found. Ten sold after it
// would need more than the five from before, so the seven count again and two are left. Five sold
// after it use up the old five exactly.
it.each<[string, number, readonly Step[], number]>([
  ['keeps the pieces that it found where some are sold', 12, ['sell five', 'undo'], 7],
  ['gives them back where they turn out to be sold', 12, ['undo', 'sell ten'], 2],
  ['keeps them gone where those from before were sold', 12, ['undo', 'sell five'], 0],
  ['leaves none to a count that finds nothing', 0, ['undo', 'count nothing'], 0],
  ['leaves none where the part is counted no more', 12, ['undo', 'count no more'], 0],
])('takes back an import, and %s', async (_name, found, steps, left) => {
  const shop = await importingShop();
  const partId = await shop.change(async (tx) => {
    // A part without counted stock.
    await tx.create(parts, { name: 'Pose', sku: 'P-1', trackStock: false });
    const id = await tx.create(parts, { name: 'Écran', sku: 'E-1', buyPrice: 100 });
    const branchId = sampleShop.branches[0].id;
    await tx.create(stockMovements, { partId: id, branchId, type: 'initial', qty: 5, occurredAt: tx.now });
    return id;
  });
  const choices = { duplicate_strategy: 'update', options: { update_quantities: true } };
  const file = await shop.upload('parts', `Référence;Désignation;Quantité\nE-1;Écran;${found}\nP-1;Pose;3`);
  const done = await shop.run(await shop.check(file, choices));
  // Two movements and no third: the part without counted stock gets none for its quantity of 3.
  // The import enters only the difference, +7 for twelve found and -5 for none.
  expect((await shop.rows()).stock_movements).toMatchObject([{ qty: 5 }, { partId, qty: found - 5 }]);
  await shop.pull();
  const writer = shop.device.read(syncWriterProvider);
  const sell = (qty: number) => {
    // The payment has to cover the whole sale, so it grows with the quantity.
    const tenders = [{ method: 'card_tpe', amount: 200 * qty }] as const;
    const sale = someSale({ id: newId(), lines: [{ partId, qty, unitPrice: 200 }], tenders });
    return writer.transaction(recordSale, sale);
  };
  const work = {
    'sell five': () => sell(5),
    'sell ten': () => sell(10),
    undo: () => shop.undo(done),
    'count nothing': async () =>
      writer.transaction(closeCount, await writer.transaction(startCount, true), 'completed'),
    'count no more': async () => {
      // The setting is changed by a call to the server and not in the device's database. The pull
      // before it lets both start from the same state.
      await shop.pull();
      const body = { track_stock: false, confirm: true };
      const path = `/api/v1/parts/${partId}`;
      await shop.device.read(apiClientProvider).call({ method: 'PATCH', path, body });
    },
  };
  for (const step of steps) {
    // Gives each step a later time than the one before, as the order of movements decides what a
    // count includes.
    shop.pass(1000);
    await work[step]();
    // After an undo the device is not told. It still shows twelve pieces when the next step
    // begins, which is how ten can be sold although only five are left on the server.
    if (step !== 'undo') await shop.pull();
  }
  await shop.pull();
  const { parts: stored, stock_movements: movements } = await shop.rowsOnDevice();
  expect(stored!.find(({ id }) => id === partId)).toMatchObject({ qtyCache: left });
  // A movement whose quantity has been evened out must disappear and not stay behind as a zero.
  expect(movements).not.toContainEqual(expect.objectContaining({ qty: 0 }));
});

it('leaves nothing of many repairs and their customers', async () => {
  const shop = await importingShop();
  const before = await shop.rows();
  // The numbers run from 0550000000 to 0550000129, so each repair brings a customer of its own,
  // and a deposit as well.
  const repairs = Array.from(
    { length: 130 },
    (_, index) => `Client ${index};0${550_000_000 + index};Écran;500`,
  );
  const file = ['Client;Téléphone;Panne;Acompte', ...repairs].join('\n');
  const done = await shop.run(await shop.check(await shop.upload('open_cases', file)));
  expect(done.totals).toMatchObject({ created: 130 });
  expect((await shop.undo(done)).totals).toMatchObject({ reverted: 130, kept: 0 });
  expect(await shop.rows()).toEqual(before);
});

it.each(importTypes.all)('knows the columns of its own templates for %s', async (type) => {
  const shop = await importingShop();
  for (const locale of ['fr', 'en', 'ar']) {
    const template = await shop.file(`/templates/${type}?locale=${locale}&format=csv`);
    // A template has only its header, and a file without rows is refused as empty. The byte 0x31
    // is the digit 1, which makes a first row below the header.
    const { mapping, fields } = await shop.upload(type, new Uint8Array([...template, 0x31]));
    // Each field must be found by its title, in the order of the template, whichever of the three
    // languages it is in.
    expect(Object.values(mapping)).toEqual(fields.map(({ key }) => key));
  }
});

// The second file of each pair writes a known name differently: other capitals and a double space
// for the supplier, no accent for the repair. The titles of the columns differ as well.
it.each([
  [
    'suppliers',
    'Fournisseur,Tél\nEl Hadj Mobile,021 23 45 67\nGSM Pro,',
    'Nom,Téléphone\nEL HADJ  MOBILE,0550000000',
  ],
  [
    'labor_prices',
    'Panne,Prix,Appareil\nÉcran,2000,Drone\nBatterie,1500,',
    'Réparation,Tarif,Type\necran,2500,drone',
  ],
] as const)('knows %s again by their names', async (type, file, later) => {
  const shop = await importingShop();
  const before = await shop.rows();
  const first = await shop.run(await shop.check(await shop.upload(type, file)));
  expect(first.totals).toMatchObject({ created: 2 });
  const between = await shop.rows();
  // Without a strategy the known row is only counted as a duplicate, and nothing is left to
  // import.
  expect((await shop.check(await shop.upload(type, later))).totals).toMatchObject({
    valid: 0,
    duplicates: 1,
  });
  const update = { duplicate_strategy: 'update' };
  const second = await shop.run(await shop.check(await shop.upload(type, later), update));
  expect(second.totals).toMatchObject({ created: 0, updated: 1 });
  // The later import is taken back first, which must restore the values that the earlier one
  // wrote. Only then does undoing the first bring back the state before both.
  await shop.undo(second);
  expect(await shop.rows()).toEqual(between);
  await shop.undo(first);
  expect(await shop.rows()).toEqual(before);
});

it('refuses what cannot be read, in the words of who chose it', async () => {
  const shop = await importingShop();
  // Turns both outcomes into a value that can be compared: the word `taken`, or the code of the
  // refusal with its text.
  const refusal = (content: string | Uint8Array<ArrayBuffer>) =>
    shop.upload('customers', content).then(
      () => 'taken',
      ({ code, body }) => [code, body.detail],
    );
  const xlsx = await shop.file('/templates/customers?locale=ar');
  // The template is in Arabic, but the message is in French, the language of the member and not of
  // the file.
  expect(await refusal(xlsx)).toEqual(['import_file_empty', expect.stringContaining('Aucune ligne')]);
  // A ZIP archive keeps its directory at the end, so cutting off the last 200 bytes makes it
  // unreadable.
  expect(await refusal(xlsx.slice(0, -200))).toEqual(['import_file_unreadable', expect.any(String)]);
  // One row more than `MOST_ROWS` allows.
  expect(await refusal(`Nom;Tél\n${'Amel;0555123456\n'.repeat(20_001)}`)).toEqual([
    'import_file_too_many_rows',
    expect.any(String),
  ]);
  // The archive declares a wrong unpacked size for its sheet: a gigabyte, or less than it contains.
  for (const [size, code] of [
    [1e9, 'import_file_too_large'],
    [100, 'import_file_unreadable'],
  ] as const) {
    // A copy for each size, so that the second attempt does not start from the bytes changed by
    // the first.
    const bomb = xlsx.slice();
    // Counts back from the end of the archive: 22 bytes for the closing record, then the directory
    // entry of the last file, which is 46 bytes and its name. The unpacked size stands 24 bytes
    // into that entry, with the lowest byte first.
    const entry = bomb.length - 22 - 46 - 'xl/worksheets/sheet1.xml'.length;
    new DataView(bomb.buffer).setUint32(entry + 24, size, true);
    expect(await refusal(bomb)).toEqual([code, expect.any(String)]);
  }

  // A technician has no right to import unless the role is given it, as other tests here do.
  const bench = shop.newDevice();
  await shop.signIn(bench, 'technician');
  await expect(fileImporter(bench).upload('customers', 'Nom\nAmel')).rejects.toMatchObject({
    code: 'forbidden',
  });
});
