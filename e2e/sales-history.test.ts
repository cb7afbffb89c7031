/*
 * Checks the sales history in a browser, on sales written straight into the shop's data. Two of
 * them contain the same used phone, and voiding the second must correct both turnover and count.
 * After that, scanned receipt numbers have to open a sale from two different pages, while the
 * number of a repair leads to the general search.
 */
import { expect, it } from 'vitest';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { DAY } from '#core/time/durations.ts';
import { inShop } from '../server/in-shop.ts';
import { sampleShop } from '../server/sample/sample-shops.ts';
import { type TestShop, testShop } from '../server/testing/test-shop.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press, says, scan } from './steps.ts';

it.skipIf(!hasBrowser)('finds the sale whose phone somebody else has, and takes it back', async () => {
  const shop = await testShop();
  shop.letTimePass();
  await sellTwice(shop);
  await sellYesterday(shop);
  const counter = await newDevice(shop.address, { width: 390 });

  await open(counter, '/sales/history');
  // Twice 12,000 DA. The 500 DA from the day before are not part of it.
  await says(counter, 'history-total-turnover', '24 000 DA');
  await counter.getByText('VTE-000002').click();
  await says(counter, 'sale-lacks-device', 'déjà vendu ailleurs');
  await press(counter, 'sale-void');
  await press(counter, 'void-confirm');
  // The first confirmation has no reason and is refused; the chip then supplies one.
  await counter.getByText('au moins 3 caractères').waitFor();
  await press(counter, 'void-chip-0');
  await press(counter, 'void-confirm');
  await says(counter, 'sale-voided-banner', 'Erreur de saisie');
  await counter.getByTestId('sale-void').waitFor({ state: 'detached' });
  // The button that led there is gone, but the keyboard stays with the sale.
  const isInSale = () =>
    document.activeElement?.closest('[role=dialog]')?.querySelector('[data-testid=sale-detail]') != null;
  // The function runs inside the page, so it can use nothing from the test around it. Polled,
  // because the focus may move a moment after the button has gone.
  await expect.poll(() => counter.evaluate(isInSale)).toBe(true);
  await press(counter, 'sale-close');
  // 24,000 DA less the voided 12,000 DA. The cancelled sale leaves the turnover but is still named
  // beside the count.
  await says(counter, 'history-total-turnover', '12 000 DA');
  await says(counter, 'history-total-count', '+ 1 annulée');

  // Whoever bought something yesterday comes back with the receipt.
  for (const path of ['/sales/history', '/customers']) {
    await open(counter, path);
    // The pattern fits the search field of either page. Waiting for it makes sure that the page is
    // there to receive the scan.
    await counter.getByTestId(/-search$/).waitFor();
    await scan(counter, 'VTE-000003');
    await says(counter, 'sale-detail', 'Coque');
  }

  // The label of a repair is looked up as everywhere else.
  await open(counter, '/sales/history');
  await counter.getByTestId('sales-history-search').waitFor();
  await scan(counter, 'MNT-000001');
  await counter.getByTestId('scan-search').waitFor();
});

/** Two devices without a connection sold the same phone. */
async function sellTwice({ context }: TestShop): Promise<void> {
  const currency = 'DZD';
  // Hundredths of a dinar: 12,000 DA for a phone that was bought for 9,000 DA.
  const price = 1_200_000;
  await inShop(context, sampleShop.id, async (shop) => {
    const at = shop.now;
    const bought = { purchasePrice: 900_000, currency, purchasedAt: at } as const;
    // Created once, before the loop, so that both sales refer to the same device. That is the
    // conflict the test is about.
    const usedDeviceId = await shop.create(usedDevices, { ...bought, reference: 'OCC-000001' });
    for (const number of ['VTE-000001', 'VTE-000002']) {
      const saleId = await shop.create(sales, {
        number,
        soldAt: at,
        currency,
        subtotal: price,
        total: price,
      });
      const phone = { name: 'Galaxy A54', qty: 1, unitPrice: price, lineTotal: price };
      await shop.create(saleLines, { ...phone, saleId, usedDeviceId });
      // Each sale is paid in full, so the conflict over the phone is all that is unusual about it.
      // Its payment number is derived from its own, as in PAY-VTE-000001.
      const paid = { amount: price, currency, type: 'final', method: 'cash', receivedAt: at } as const;
      await shop.create(payments, { ...paid, saleId, number: `PAY-${number}` });
    }
  });
}

async function sellYesterday({ context }: TestShop): Promise<void> {
  await inShop(context, sampleShop.id, async (shop) => {
    // Exactly one day before the shop's present time, which keeps the 500 DA out of the turnover
    // checked above.
    const sale = { number: 'VTE-000003', soldAt: shop.now - DAY, subtotal: 50_000, total: 50_000 };
    const saleId = await shop.create(sales, { ...sale, currency: 'DZD' });
    await shop.create(saleLines, { saleId, name: 'Coque', qty: 1, unitPrice: 50_000, lineTotal: 50_000 });
  });
}
