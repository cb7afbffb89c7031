/*
 * Plays a queue of customers on two devices of one shop: a desk that is driven by scans and keys
 * and has a receipt printer, and a narrow phone in Arabic. Both sell the same three articles
 * twice, first with the server in reach and then with their requests to it aborted, and the desk
 * makes one more sale after that. Once the network is back, the server's own tables must add up to
 * all five sales. Amounts are stored in hundredths, so 70_000 shows as 700 DA.
 */
import type { Page } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { integer, money } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { startPrinter } from '../printer/start-printer.ts';
import { inShop } from '../server/in-shop.ts';
import { sampleShop, sampleStaff } from '../server/sample/sample-shops.ts';
import { type TestShop, testShop } from '../server/testing/test-shop.ts';
import { addPrinter } from './add-printer.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { lock, signIn } from './sign-in.ts';
import { open, press, says, scan, scanDuring } from './steps.ts';

/** What they cost together is 2,000 DA. */
const articles = [
  { name: 'Câble USB-C', barcode: '6130000000017', sellPrice: 70_000 },
  { name: 'Coque silicone', barcode: '6130000000024', sellPrice: 80_000 },
  { name: 'Verre trempé', barcode: '6130000000031', sellPrice: 50_000 },
];
const codes = articles.map(({ barcode }) => barcode);

it.skipIf(!hasBrowser)('sells to a queue by scanner and on a phone, with and without a network', async () => {
  const shop = await testShop();
  shop.letTimePass();
  const partIds = await addArticles(shop);
  const printer = await startPrinter(0);
  onTestFinished(() => printer.close());
  const { cashier } = sampleStaff;
  const [desk, phone] = await Promise.all([
    newDevice(shop.address),
    newDevice(shop.address, { member: cashier, width: 390 }),
  ]);
  // The printer is set up under the account that the desk starts with. Only then is the desk
  // locked and handed to the cashier, who makes the sales.
  await addPrinter(desk, { name: 'Comptoir', role: 'receipt', language: 'escpos' }, printer.address);
  await open(desk, '/settings/printers/documents');
  await press(desk, 'print-routing-auto-sale_receipt');
  await lock(desk);
  await press(desk, 'auth.lock.other_account');
  await signIn(desk, cashier);
  await open(phone, '/me');
  await press(phone, 'settings-ui-language-ar');

  for (const page of [desk, phone]) await open(page, '/sales');
  await desk.getByTestId('pos-search').locator('input:focus').waitFor();
  // A notice leaves the keyboard to the dialog that is opened while it shows.
  await scan(desk, '6130000000048');
  await desk.getByTestId('pos-unknown-code').waitFor();
  await desk.keyboard.press('F6');
  const discount = desk.getByTestId('pos-discount-value');
  // Waiting for the field alone is not enough: the key that follows goes to whatever has the
  // focus, so the dialog must have taken it.
  await discount.and(desk.locator(':focus')).waitFor();
  await desk.keyboard.press('Escape');
  await discount.waitFor({ state: 'detached' });
  // The next search takes the place of the unknown code.
  await desk.keyboard.press('F2');
  await desk.keyboard.insertText('Coque');
  expect(await desk.getByTestId('pos-search').locator('input').inputValue()).toBe('Coque');
  await desk.keyboard.press('Escape');
  // A dialog that opens cuts no code in two. What is scanned into it is sold once it is closed.
  await scanDuring(desk, codes.slice(0, 1), async () => {
    await desk.keyboard.press('F6');
    await discount.and(desk.locator(':focus')).waitFor();
  });
  await scan(desk, codes[1]!);
  // The digits of the second code must not have landed in the discount.
  expect(await discount.inputValue()).toBe('');
  await desk.keyboard.press('Escape');
  // Both codes count, the one that was cut across the opening dialog and the one scanned into it:
  // 70_000 + 80_000 is 1,500 DA.
  await says(desk, 'pos-total', '1 500 DA');
  // The loop expects a total of exactly 2,000 DA, so it has to begin with an empty cart.
  for (const { name } of articles.slice(0, 2))
    await desk.getByRole('button', { name: `Retirer la ligne ${name}` }).click();
  for (const network of ['there', 'gone']) {
    // In the first round this list is empty and nothing is blocked. In the second, the pages are
    // already loaded and only their requests to the shop fail.
    for (const page of network === 'gone' ? [desk, phone] : [])
      await page.context().route(`${shop.address}/**`, (route) => route.abort());
    await scan(desk, ...codes);
    await says(desk, 'pos-total', '2 000 DA');
    await payWithNote(desk);
    await desk.keyboard.press('F9');
    // 5% off 2,000 DA leaves 1,900 DA to pay, so 100 DA of the 2,000 DA go back.
    await says(desk, 'pos-done-change', '100 DA');
    // The sale that cannot be sent tells it.
    if (network === 'gone') await desk.getByTestId('pos-offline').waitFor();

    // The next customer finds all articles again.
    const search = phone.getByTestId('pos-search').locator('input');
    expect(await search.inputValue()).toBe('');
    for (const id of partIds) await press(phone, `pos-item-${id}`);
    // The search hides the second article while all three are in the cart. It is left filled on
    // purpose: the second round starts by checking that the new sale has emptied it.
    await search.fill(articles[0]!.name);
    await phone.getByTestId(`pos-item-${partIds[1]}`).waitFor({ state: 'detached' });
    await press(phone, 'pos-cart-bar');
    await payWithNote(phone);
    await press(phone, 'pos-checkout');
    await says(phone, 'pos-done-change', '100');
    await press(phone, 'pos-new-sale');
  }
  // The next customer has one article and the exact amount: a scan and a key, while the last sale still shows.
  await scan(desk, codes[0]!);
  await says(desk, 'pos-total', '700 DA');
  await desk.getByRole('button', { name: `Retirer la ligne ${articles[0]!.name}` }).waitFor();
  await desk.keyboard.press('F9');
  // One receipt a sale came out by itself.
  await expect.poll(() => printer.prints).toHaveLength(3);

  // What was sold without a network can reach the server only after this. It is sent in the
  // devices' own time, so the books are polled.
  for (const page of [desk, phone]) await page.context().unroute(`${shop.address}/**`);
  // Two devices in two rounds make four sales of 190_000, and the last one adds 70_000: 830_000 in
  // all. The pieces are 4 × 3 + 1 = 13.
  const total = 4 * 190_000 + 70_000;
  await expect.poll(() => books(shop)).toEqual({ sold: 5, total, paid: total, pieces: 4 * 3 + 1 });
});

/** Takes off what a cashier may, and hands over 2,000 DA. */
async function payWithNote(page: Page): Promise<void> {
  // Stops short of closing the sale, since the two devices do that differently: the desk with F9,
  // the phone with its checkout button.
  await press(page, 'pos-discount');
  await page.getByTestId('pos-discount-percent').click();
  await page.getByTestId('pos-discount-value').fill('5');
  await page.keyboard.press('Enter');
  await page.getByTestId('pos-discount-value').waitFor({ state: 'detached' });
  await page.getByTestId('pos-cash-received').fill('2000');
}

/**
 * Promise.all keeps the order of the articles, so partIds[1] belongs to articles[1], which the
 * search on the phone relies on.
 */
function addArticles({ context }: TestShop): Promise<string[]> {
  return inShop(context, sampleShop.id, (shop) =>
    Promise.all(articles.map((article) => shop.create(parts, article))),
  );
}

/** What the server knows of the sales. */
function books({ context: { database } }: TestShop) {
  // The sums run over whole tables with no condition on the shop, so a sale from anywhere else
  // would break the expected numbers. Stock that leaves has a negative quantity, hence the minus
  // sign.
  return database.first(
    sql`SELECT (SELECT count(*) FROM ${sales}) AS sold, (SELECT sum(total) FROM ${sales}) AS total,
          (SELECT sum(amount) FROM ${payments}) AS paid, (SELECT -sum(qty) FROM ${stockMovements}) AS pieces`,
    { sold: integer(), total: money(), paid: money(), pieces: integer() },
  );
}
