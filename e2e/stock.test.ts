/*
 * Follows one part through two browsers that share a shop, and checks that both end with the same
 * stock, movements and purchase price. `fill` prepares the shop through a device of its own, then
 * the counter takes stock in, uses parts while cut off, counts together with the office, and
 * returns a piece. Each step starts from the stock that the last one left: 3, then 5, 3, 2 and 1.
 * Codes are sent as fast as a scanner does, so the steps also show that none gets lost.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { partApiProvider } from '#features/parts/data/catalogue/part-api.ts';
import { emptyPart } from '#features/parts/data/catalogue/part-request.ts';
import { sampleShop } from '../server/sample/sample-shops.ts';
import { ShopWriter } from '../server/store/shop-writer.ts';
import { type TestShop, testShop } from '../server/testing/test-shop.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press, says, scan } from './steps.ts';

/**
 * 61300-0 to 61300-9. `fill` gives them to its parts in this order, so the first code belongs to
 * the `partId` it returns.
 */
const codes = Array.from({ length: 10 }, (_, index) => `61300-${index}`);

it.skipIf(!hasBrowser)('keeps one stock on all devices, whatever comes, goes and is counted', async () => {
  const shop = await testShop();
  shop.letTimePass();
  const { caseId, partId } = await fill(shop);
  const [counter, office] = await Promise.all([newDevice(shop.address), newDevice(shop.address)]);

  await open(counter, '/parts/stock-in');
  // What is missing is asked for where it is looked for.
  await press(counter, 'stock-in-submit');
  await counter.getByTestId('stock-in-search').locator('input:focus').waitFor();
  // Each code comes before the last one was looked up, and the first part twice.
  await scanInto(searchIn(counter, 'stock-in-search'), ...codes, codes[0]!);
  const [cost, qty] = ['cost', 'qty'].map((name) => counter.getByTestId(`stock-in-${name}-${partId}`));
  await cost!.fill('1000');
  // The first code came twice above, and this third time it is scanned while the cost field has
  // the focus. It has to raise the quantity to 3 rather than end up in the cost.
  await scanInto(cost!, codes[0]!);
  await expect.poll(() => qty!.inputValue()).toBe('3');
  // The list is not submitted yet, so the quantity has to outlast a reload.
  await counter.reload();
  await expect.poll(() => qty!.inputValue()).toBe('3');
  // One was scanned too often.
  await qty!.click();
  await counter.keyboard.type('2');
  await counter.getByTestId('stock-in-submit').click();
  await counter.getByTestId('stock-in-done').waitFor();

  // The counter is cut off from the shop here. The two pieces for the repair have to come off its
  // own stock at once, 5 less 2, and reach the server after the route is lifted.
  await counter.context().route(`${shop.address}/**`, (route) => route.abort());
  await open(counter, `/cases/${caseId}`);
  await counter.getByTestId(/^case-parts-add-/).click();
  await scanInto(searchIn(counter, 'picker-search'), codes[0]!, codes[0]!);
  await says(counter, `picker-qty-${partId}`, '2');
  await counter.getByTestId('picker-submit').click();
  await says(counter, /^case-part-[\da-f]+-/, '2 × Écran 0');
  await open(counter, `/parts/${partId}`);
  await expectStock(counter, 3);
  await counter.context().unroute(`${shop.address}/**`);

  await open(counter, '/parts/count');
  await counter.getByTestId('count-start').click();
  await scanInto(searchIn(counter, 'count-scan'), codes[0]!, codes[0]!);
  await says(counter, `count-diff-${partId}`, 'Attendu 3 · compté 2');
  // They count together, and who ends it tells the other.
  await open(office, '/parts/count');
  await says(office, `count-diff-${partId}`, 'Attendu 3 · compté 2');
  // What one of them scans still counts when the other leaves the quantity typed before.
  await press(office, `count-diff-${partId}`);
  const counted = office.getByTestId('count-qty');
  // The office leaves 1 in its field while the counter's scan makes it 2. Leaving the field must
  // not write the 1 again, but show the 2.
  await counted.fill('1');
  await says(counter, `count-diff-${partId}`, 'Attendu 3 · compté 1');
  await scanInto(searchIn(counter, 'count-scan'), codes[0]!);
  await says(office, `count-diff-${partId}`, 'Attendu 3 · compté 2');
  await counted.blur();
  await expect.poll(() => counted.inputValue()).toBe('2');
  // Validating the count of 2 against the expected 3 takes one piece off the stock.
  await counter.getByTestId('count-validate').click();
  await counter.getByTestId('count-confirm').click();
  await counter.getByTestId('count-validate').waitFor({ state: 'detached' });
  await office.getByText('Inventaire validé').waitFor();

  await open(counter, '/parts');
  await counter.getByTestId('parts-search').waitFor();
  // Wherever the focus is.
  await scan(counter, codes[0]!);
  await counter.waitForURL(`**/parts/${partId}`);
  await expectStock(counter, 2);
  await press(counter, 'tvx_page.overflow');
  await counter.getByText('Retour fournisseur').click();
  // What is scanned now is meant for the dialog, not for the button that opened it.
  await counter.getByTestId('supplier-return-search').locator('input:focus').waitFor();
  await counter.getByTestId('supplier-return-supplier').click();
  await counter.getByRole('option', { name: 'Sonatel' }).click();
  await counter.getByTestId('supplier-return-reference').fill('AV-12');
  await counter.getByTestId('supplier-return-submit').click();
  await counter.getByTestId('supplier-return-done').waitFor();

  await open(office, `/parts/${partId}`);
  for (const device of [counter, office]) {
    await expectStock(device, 1);
    // Together 3 + 2 - 2 - 1 - 1 = 1: the first stock, the delivery, the repair, the count and the
    // return. The order here is that of sorted text, not of time.
    await expect.poll(() => movements(device)).toEqual(['+2', '+3', '-1', '-1', '-2']);
  }
  const price = (device: Page) => device.getByTestId('part-figure-buy').textContent();
  // The 1 000 typed at the delivery has replaced the 900 DA from `fill`. The dot in the pattern
  // stands for whatever blank groups the digits.
  expect([await price(counter), await price(office)]).toEqual(Array(2).fill(expect.stringMatching(/1.000/)));

  await open(counter, '/parts/new');
  const barcode = counter.getByTestId('part-form-barcode');
  await barcode.waitFor();
  // The test puts the focus nowhere itself; the code has to land in the barcode field all the
  // same.
  await scan(counter, '61300-99');
  await expect.poll(() => barcode.inputValue()).toBe('61300-99');
});

/** Ten parts, of which there are three each, their supplier, and a repair. */
async function fill(shop: TestShop): Promise<{ caseId: string; partId: string }> {
  // The supplier is written straight into the server's database, while the parts and the repair go
  // through a signed-in device, as the app would save them.
  await shop.context.database.transaction((tx) =>
    new ShopWriter(tx, sampleShop.id, Date.now()).create(suppliers, { name: 'Sonatel' }),
  );
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  const partIds = codes.map(() => newId());
  for (const [index, id] of partIds.entries()) {
    const part = {
      ...emptyPart,
      name: `Écran ${index}`,
      sku: codes[index]!,
      buyPrice: 90_000,
      sellPrice: 200_000,
    };
    await device.read(partApiProvider).create(part, { id, initialQty: 3, seesCosts: true });
  }
  const customer = { name: 'Zoubida', phone: '+213779912837' };
  const repair = {
    id: newId(),
    customer,
    devices: [{ problem: 'Écran cassé' }],
    priority: 'normal',
  } as const;
  await device
    .read(syncWriterProvider)
    .transaction(saveIntake, repair, { currency: 'DZD', isOffline: false });
  // The repair was saved on this device; the sync takes it to the server, from where the two
  // browsers can get it.
  await device.read(syncEngineProvider).requestSync();
  return { caseId: repair.id, partId: partIds[0]! };
}

const searchIn = (page: Page, testId: string) => page.getByTestId(testId).locator('input');

/**
 * Focuses without a click, so that the scan starts with the focus in this very field.
 */
async function scanInto(field: Locator, ...codes: readonly string[]): Promise<void> {
  await field.focus();
  await scan(field.page(), ...codes);
}

const expectStock = (page: Page, stock: number) => says(page, 'part-figure-stock', String(stock));

/** How many pieces came and went. */
async function movements(page: Page): Promise<string[]> {
  const texts = await page
    .getByTestId(/^part-movement-card/)
    .locator('bdi')
    .allTextContents();
  // Keeps texts that are nothing but a signed number, once the direction marks are taken off: +3
  // stays, while AV-12 gives null and so adds nothing. Sorting makes the result independent of the
  // order on the page.
  return texts.flatMap((text) => /^[+-]\d+$/.exec(withoutMarks(text)) ?? []).sort();
}
