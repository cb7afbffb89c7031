/*
 * Takes one second-hand phone through a shop: bought on a narrow device cut off from the server,
 * sold by the cashier at a desk, and looked up again on the first device. The cash is followed all
 * the way: 50 000 DA at the opening, 30 000 after buying for 20 000, and 58 000 after selling for
 * 28 000. `buy` fills in the purchase and `papers` reads from the server's database what has
 * arrived. The order matters, as the desk can sell the phone once the purchase has been
 * synchronised.
 */
import type { Page, Route } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { startPrinter } from '../printer/start-printer.ts';
import { inShop } from '../server/in-shop.ts';
import { sampleShop, sampleStaff } from '../server/sample/sample-shops.ts';
import { type TestShop, testShop } from '../server/testing/test-shop.ts';
import { addPrinter } from './add-printer.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice, synchronise } from './shop-device.ts';
import { open, press, says, scan } from './steps.ts';

/**
 * Typed at the purchase and scanned at the sale, so both must use this one value. It passes the
 * Luhn check of an IMEI: with every second digit doubled, the digits add up to 70, a multiple of
 * ten.
 */
const imei = '356938035643809';

it.skipIf(!hasBrowser)(
  'buys a phone without a network, hands out its slips, and sells it at the counter',
  async () => {
    const shop = await testShop();
    shop.letTimePass();
    // Gives back the id of the second category, which the filter further down is built from. Its
    // `sortOrder` puts it first although it is created last.
    const smartphones = await inShop(shop.context, sampleShop.id, async (writer) => {
      await writer.create(deviceCategories, { name: 'Tablette', sortOrder: 2 });
      return writer.create(deviceCategories, { name: 'Smartphone', sortOrder: 1 });
    });
    const printer = await startPrinter(0);
    onTestFinished(() => printer.close());
    const [phone, desk] = await Promise.all([
      newDevice(shop.address, { width: 390 }),
      newDevice(shop.address, { member: sampleStaff.cashier }),
    ]);
    await addPrinter(phone, { name: 'Comptoir', role: 'receipt', language: 'escpos' }, printer.address);
    await open(phone, '/settings/printers/documents');
    await press(phone, 'print-routing-printer-used_device_purchase_slip');
    await phone.getByRole('option', { name: 'Comptoir' }).click();
    await open(phone, '/cash-register');
    await phone.getByTestId('cash-open-float').fill('50000');
    await press(phone, 'cash-open-submit');
    await says(phone, 'cash-expected', '50 000 DA');

    // Cuts off the shop's address alone. The printer has an address of its own and goes on
    // printing.
    await phone.context().route(`${shop.address}/**`, (route) => route.abort());
    await buy(phone);
    await press(phone, 'used-device-price-edit');
    await phone.getByTestId('used-device-asking-price').fill('28000');
    await press(phone, 'used-device-price-save');
    // Nobody has asked for a print yet: these two come with the purchase. The slip asked for in
    // Arabic brings the count to four.
    await expect.poll(() => printer.prints).toHaveLength(2);
    await press(phone, 'tvx_page.overflow');
    await press(phone, 'purchase-slip');
    await press(phone, 'print-language-ar');
    await press(phone, 'print-go');
    await expect.poll(() => printer.prints).toHaveLength(4);
    await open(phone, '/cash-register');
    // 50 000 in the drawer less the 20 000 paid to the seller, known while the server is still out
    // of reach.
    await says(phone, 'cash-expected', '30 000 DA');

    await phone.context().unroute(`${shop.address}/**`);
    // The phone has to notice that the server is back and send its files, hence the long limit.
    await expect.poll(() => papers(shop), { timeout: 60_000 }).toEqual(['id_document', 'signature_intake']);
    await synchronise(desk);
    await open(desk, '/sales');
    await press(desk, 'pos-chip-used-devices');
    await desk.getByTestId(/^pos-device-/).waitFor();
    await scan(desk, imei);
    // The corrected price has reached the desk, not the 2800 typed at first.
    await says(desk, 'pos-total', '28 000 DA');
    await desk.keyboard.press('F9');
    await desk.getByTestId('pos-done').waitFor();

    await open(phone, '/used-devices');
    // Sold for 28 000 and bought for 20 000, which leaves 8 000.
    await says(phone, 'used-devices-kpis', '8 000 DA');
    await press(phone, 'used-devices-category');
    // `buy` chooses no category, yet the phone has to be found under this one.
    await press(phone, `tvx-filter.${smartphones}`);
    await phone.getByText('Galaxy A54').locator('visible=true').click();
    await press(phone, 'used-device-sale');
    await says(phone, 'sale-detail', '28 000 DA');
    await phone.goBack();
    await press(phone, 'seller-id-show');
    await says(phone, 'seller-id-number', '109876543');
    // Nobody meets the number on a page that they come back to, nor one that comes while they are away.
    const number = phone.getByTestId('seller-id-number').locator('visible=true');
    const customers = phone.getByRole('navigation').getByRole('button', { name: 'Clients' });
    await customers.click();
    await number.waitFor({ state: 'hidden' });
    await phone.goBack();
    expect(await number.innerText()).not.toContain('10987');
    // Catches the next request for the number and holds it, so that the page can be left before
    // the answer comes.
    const asked = new Promise<Route>((resolve) => void phone.route('**/seller-id', resolve));
    await press(phone, 'seller-id-show');
    await customers.click();
    await number.waitFor({ state: 'hidden' });
    // Listens before the request is let go, or the answer could slip past.
    const answer = phone.waitForResponse('**/seller-id');
    await (await asked).continue();
    // `finished` waits for the body too, so the number has fully arrived while another page is in
    // front.
    await (await answer).finished();
    await phone.goBack();
    // A button that is no longer busy shows that the late answer has been dealt with. Reading
    // sooner would prove nothing.
    await phone.locator('button[data-testid^=seller-id]:not([aria-busy]):visible').waitFor();
    expect(await number.innerText()).not.toContain('10987');
    await open(phone, '/cash-register');
    // The desk's sale counts in the same register: 30 000 + 28 000.
    await says(phone, 'cash-expected', '58 000 DA');

    // Its seller comes back with the slip.
    await open(phone, '/used-devices');
    const slip = await phone.getByText(/^OCC-/).first().innerText();
    await open(phone, '/customers');
    await phone.getByTestId(/-search$/).waitFor();
    // Scanned among the customers, the slip's number must still lead to the device.
    await scan(phone, slip);
    await says(phone, 'used-device-detail', slip);
  },
);

/** What the server has of the seller. */
async function papers({ context: { database } }: TestShop) {
  // Sorted by kind, since the files may arrive in either order and the test compares the whole
  // list.
  const ofSeller = sql`SELECT kind FROM ${attachments} WHERE attachable_type = 'used_device' ORDER BY kind`;
  return (await database.all(ofSeller, pick(attachments, 'kind'))).map(({ kind }) => kind);
}

/** As at the counter of a shop: the device, who sells it, and their word for it. */
async function buy(page: Page): Promise<void> {
  const fill = (field: string, text: string) => page.getByTestId(`used-device-${field}`).fill(text);
  await open(page, '/used-devices/buy');
  await fill('brand', 'Samsung');
  await fill('model', 'Galaxy A54');
  await fill('imei', imei);
  await press(page, 'used-device-check-all-ok');
  await fill('price', '20000');
  // One nought short. The test corrects it to 28000 after the purchase is saved.
  await fill('asking-price', '2800');
  await press(page, 'used-device-buy-next');

  await fill('seller-name', 'Omar Belkacem');
  await fill('id-number', '109876543');
  const asked = page.waitForEvent('filechooser');
  await press(page, 'used-device-id-photo-add');
  await press(page, 'take-photo.choose');
  const buffer = await page.screenshot();
  await (await asked).setFiles({ name: 'carte.png', mimeType: 'image/png', buffer });
  await page.getByTestId('used-device-id-photo-0').waitFor();
  await press(page, 'used-device-buy-next');

  // A drag from one point of the pad to another leaves a stroke, which stands for the signature.
  await page.getByTestId('used-device-signature').dragTo(page.getByTestId('used-device-signature'), {
    sourcePosition: { x: 40, y: 40 },
    targetPosition: { x: 200, y: 80 },
  });
  await press(page, 'used-device-declaration');
  await press(page, 'used-device-buy-save');
  await page.getByTestId('used-device-detail').waitFor();
}
