/*
 * Tries the catalogue's calls from a signed-in device through to the server's database and back.
 * Most tests create a part from the same form values, repeat or change it, and compare the
 * device's copy with the stock movements on the server. They cover repeated and lost requests,
 * prices that follow from costs, and refusals, which are checked by the names of the refused
 * fields.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { refusedFields } from '#core/api/refused-fields.ts';
import { ServerNeeded } from '#core/api/server-needed.ts';
import { newId } from '#core/data/new-id.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { MadeAfterAll } from '#core/sync/made-after-all.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { createPartApi, partApiProvider } from '#features/parts/data/catalogue/part-api.ts';
import { readPart } from '#features/parts/data/catalogue/part-detail.ts';
import { emptyPart, type PartValues } from '#features/parts/data/catalogue/part-request.ts';
import { receiveStock } from '#features/parts/data/stock/receive-stock.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { ShopWriter } from '../store/shop-writer.ts';
import { losingOneAnswer } from '../testing/losing-one-answer.ts';
import { simulatedAction } from '../testing/simulated-action.ts';
import { minute, testShop } from '../testing/test-shop.ts';

/**
 * The margin of 2500 stands for 25 %, so a buying price of 100 000 gives the selling price of 125
 * 000 that the first test expects.
 */
const screen: PartValues = {
  ...emptyPart,
  name: 'Écran A54',
  compatibleModels: [{ brand: 'Samsung', model: 'Galaxy A54' }],
  quality: 'oem',
  location: 'A3',
  priceMode: 'margin',
  buyPrice: 100_000,
  marginBp: 2500,
  alertThreshold: 2,
};

/**
 * The part is read from the device's database and the movements from the server's. A test that
 * looks at both therefore also shows that the result of a call has reached the device.
 */
async function openCatalogue() {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const { database } = shop.context;
  const viewer = someViewer({ tenantId: sampleShop.id });
  return {
    shop,
    counter,
    viewer,
    api: counter.read(partApiProvider),
    /** The part as this device has stored it. */
    part: async (id: string) => (await readPart(counter.read(appDatabaseProvider), viewer, id))!,
    movements: () => database.all(sql`SELECT * FROM ${stockMovements} ORDER BY rowid`, stockMovements),
  };
}

it('makes a part once, however often it is asked, with its price, its SKU and its first stock', async () => {
  const { api, part, movements } = await openCatalogue();
  const [, { id: branchId }] = sampleShop.branches;
  // The attempt's id becomes the part's id. That is how the second create finds the part already
  // there and adds neither another part nor another movement.
  const attempt = { id: newId(), initialQty: 5, branchId, seesCosts: true };
  await api.create(screen, attempt);
  await api.create(screen, attempt);
  expect(await part(attempt.id)).toMatchObject({
    sku: 'P-00001',
    sellPrice: 125_000,
    qtyCache: 5,
    avgCost: 100_000,
    location: 'A3',
  });
  expect(await movements()).toMatchObject([{ type: 'initial', qty: 5, branchId, unitCost: 100_000 }]);

  const barcode = await api.makeBarcode(attempt.id);
  expect(barcode).toMatch(/^\d{13}$/);
  const stored = await part(attempt.id);
  // Deactivated first, to show that such a part keeps its barcode occupied and that the message
  // says why the member does not see it in the catalogue.
  await api.change({ ...stored, isActive: false }, stored, { ...attempt, confirm: true });
  const copy = api.create({ ...screen, barcode: barcode! }, { ...attempt, id: newId() });
  const refusal: unknown = await copy.catch((error: unknown) => error);
  expect([...refusedFields(refusal)!]).toEqual([
    ['barcode', 'La pièce désactivée « Écran A54 » porte déjà ce code.'],
  ]);
});

it('tells of a part whose answer was lost before it makes it again with another stock', async () => {
  const { counter, part, movements } = await openCatalogue();
  // Built by hand instead of read from the device, so that the API client can be replaced by one
  // that loses an answer.
  const server = simulatedAction({
    api: losingOneAnswer(counter.read(apiClientProvider)),
    database: counter.read(appDatabaseProvider),
    tenantId: () => sampleShop.id,
    sync: () => counter.read(syncEngineProvider).sync(),
  });
  const noPhotos = () => Promise.reject(new Error('Nobody takes photos here'));
  // These attempts have no photos. If one were uploaded or rendered all the same, the rejection
  // would make the test fail.
  const api = createPartApi({ server, files: { upload: noPhotos }, render: noPhotos });
  const first = { id: newId(), initialQty: 5, seesCosts: true };
  const corrected = { ...first, id: newId(), initialQty: 1 };
  // The first request is carried out although its answer is lost. The corrected one has a new id,
  // so the server could not recognise it as a repetition; MadeAfterAll stops it before a second
  // part exists, which the single movement proves. Asking once more is then a deliberate second
  // part.
  await expect(api.create(screen, first)).rejects.toThrow(ServerNeeded);
  await expect(api.create(screen, corrected)).rejects.toThrow(MadeAfterAll);
  expect(await part(first.id)).toMatchObject({ qtyCache: 5 });
  expect(await movements()).toHaveLength(1);
  await api.create(screen, corrected);
  expect(await part(corrected.id)).toMatchObject({ qtyCache: 1 });
});

it('refuses the numbers that no form accepts', async () => {
  const { api } = await openCatalogue();
  const attempt = { id: newId(), initialQty: 0, seesCosts: true };
  // Both wrong numbers have to be reported in one refusal, not one after the other.
  const part = { ...screen, priceMode: 'fixed', sellPrice: -500, packQty: 0 } as const;
  const refusal: unknown = await api.create(part, attempt).catch((error: unknown) => error);
  expect([...refusedFields(refusal)!.keys()]).toEqual(['sell_price', 'pack_qty']);
});

it('knows no cost of a part until somebody says one', async () => {
  const { api, part, movements } = await openCatalogue();
  const attempt = { id: newId(), initialQty: 5, confirm: false, seesCosts: true };
  // With a fixed price a part can be sold without a known cost. The cost stays null everywhere,
  // also in the first movement, because 0 would mean that the pieces were free.
  await api.create({ ...screen, priceMode: 'fixed', sellPrice: 90_000, buyPrice: null }, attempt);
  const stored = await part(attempt.id);
  expect(stored).toMatchObject({ buyPrice: null, avgCost: null, sellPrice: 90_000 });
  expect(await movements()).toMatchObject([{ unitCost: null }]);

  // Changing to a margin needs a cost to calculate from, and the stored one is null.
  const byMargin = { ...stored, priceMode: 'margin', marginBp: 2500 } as const;
  const refused = api.change(byMargin, stored, attempt);
  const refusal: unknown = await refused.catch((error: unknown) => error);
  expect([...refusedFields(refusal)!.keys()]).toEqual(['buy_price']);

  // 60 000 plus 25 % is 75 000. The cost also reaches the movement that was recorded without one,
  // and with it the average.
  await api.change({ ...byMargin, buyPrice: 60_000 }, stored, attempt);
  expect(await part(attempt.id)).toMatchObject({ avgCost: 60_000, sellPrice: 75_000 });
  expect(await movements()).toMatchObject([{ unitCost: 60_000 }]);
});

it('costs what somebody said last, also where a delivery that came before is told later', async () => {
  const { shop, api, part, viewer } = await openCatalogue();
  const attempt = { id: newId(), initialQty: 5, confirm: false, seesCosts: true };
  await api.create(screen, attempt);
  const bench = shop.newDevice();
  await shop.signIn(bench, 'owner');
  // The second device has to know the part before it can receive pieces of it.
  await bench.read(syncEngineProvider).requestSync();
  // Recorded on the second device a minute before the price changes, but sent only afterwards. Its
  // 5 pieces count, which makes 10, while its cost of 110 000 must not replace the newer 120 000.
  // The selling price follows the newer one: 120 000 plus 25 % is 150 000.
  const delivery = { lines: [{ partId: attempt.id, qty: 5, unitCost: 110_000 }] };
  await bench.read(syncWriterProvider).transaction(receiveStock, delivery);
  shop.pass(minute);
  const stored = await part(attempt.id);
  await api.change({ ...stored, buyPrice: 120_000 }, stored, attempt);
  await bench.read(syncEngineProvider).requestSync();
  const known = await readPart(bench.read(appDatabaseProvider), viewer, attempt.id);
  expect(known).toMatchObject({ qtyCache: 10, buyPrice: 120_000, sellPrice: 150_000 });
});

it('forgets the stock of a part that is not counted any more, once a member agrees', async () => {
  const { api, part } = await openCatalogue();
  const id = newId();
  await api.create(screen, { id, initialQty: 5, seesCosts: true });
  const stored = await part(id);
  // Both attempts start from the same stored part with 5 pieces and differ only in the
  // confirmation.
  const stop = (confirm: boolean) =>
    api.change({ ...stored, trackStock: false }, stored, { confirm, seesCosts: true });
  const refusal: unknown = await stop(false).catch((error: unknown) => error);
  expect([...refusedFields(refusal)!.keys()]).toEqual(['confirm']);
  await stop(true);
  expect(await part(id)).toMatchObject({ trackStock: false, qtyCache: 0 });
});

it('sends parts back to their supplier once, and says which line it refuses', async () => {
  const { shop, api, part } = await openCatalogue();
  const supplierId = await shop.context.database.transaction((tx) =>
    new ShopWriter(tx, sampleShop.id, 1).create(suppliers, { name: 'Sonatel' }),
  );
  const partId = newId();
  await api.create(screen, { id: partId, initialQty: 5, seesCosts: true });
  const faulty = { supplierId, reference: 'AV-12', note: '', lines: [{ partId, qty: 2 }] };
  // Sent twice with the same id, the return takes 2 pieces from 5 once and leaves 3, not 1.
  const attempt = { id: newId(), branchId: undefined };
  expect(await api.returnToSupplier(faulty, attempt)).toBe('Sonatel');
  await api.returnToSupplier(faulty, attempt);
  expect((await part(partId)).qtyCache).toBe(3);

  // The first line is valid and the second names a part that does not exist. Lines are counted
  // from 0, hence `lines.1`. The new id keeps this from being taken for the return that was
  // already answered.
  const unknown = { ...faulty, lines: [...faulty.lines, { partId: newId(), qty: 1 }] };
  const refused = api.returnToSupplier(unknown, { ...attempt, id: newId() });
  const refusal: unknown = await refused.catch((error: unknown) => error);
  expect([...refusedFields(refusal)!.keys()]).toEqual(['lines.1']);
});
