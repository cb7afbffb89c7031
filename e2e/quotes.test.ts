/*
 * Follows one quote through its life in a browser, on a desk and a phone that share a shop. The
 * desk writes it, with a reload in between, then shares, prints and exports it; the phone records
 * the customer's acceptance, which the desk must show by itself. The desk then copies the quote
 * and finds the first one again by scanning its number. Each stage relies on the state the one
 * before has left, so the order of the steps matters.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { parts } from '#core/db/tables/parts.ts';
import { inShop } from '../server/in-shop.ts';
import { openSampleShop, sampleShop } from '../server/sample/sample-shops.ts';
import { changeSettings } from '../server/store/change-settings.ts';
import { testShop } from '../server/testing/test-shop.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press, says, scan } from './steps.ts';

it.skipIf(!hasBrowser)(
  'offers three repairs on paper and by file, has the answer from another device, and offers them again',
  async () => {
    const shop = await testShop();
    shop.letTimePass();
    await openSampleShop(shop.context);
    const screenId = await inShop(shop.context, sampleShop.id, async (writer) => {
      // Tax is switched on before any quote exists, as the totals below include it. The part sells
      // for 480_000 hundredths, which is 4,800 DA.
      await changeSettings(writer, 'tax', { 'tax.enabled': true });
      return writer.create(parts, { name: 'Écran A54', sellPrice: 480_000, buyPrice: 300_000 });
    });
    const [desk, phone] = await Promise.all([
      newDevice(shop.address),
      newDevice(shop.address, { width: 390 }),
    ]);

    await open(desk, '/quotes');
    await press(desk, 'quotes-new');
    await desk.getByTestId('quote-customer-name').fill('Société Atlas');
    // Labor of 1,500 DA and a part for 4,800 DA make 6,300 DA; the 10 % discount below brings this
    // device to 5,670 DA.
    await describe(desk, 0, { problem: 'Écran cassé', labor: '1500', part: screenId });
    await giveDiscount(desk, 'quote-device-0-discount', { percent: '10' });
    await desk.getByTestId('quote-device-0-model').fill('Galaxy A54');
    // Somebody closes the window over it.
    await desk.getByTestId('quote-draft-saved').waitFor();
    await desk.reload();
    // The new device gets index 1 only if the first one has survived the reload.
    await press(desk, 'quote-add-device');
    await describe(desk, 1, { problem: 'Ne charge plus', labor: '2000' });
    await press(desk, 'quote-add-device');
    await describe(desk, 2, { problem: 'Écran noir', labor: '500', part: screenId });
    await giveDiscount(desk, 'quote-discount', { amount: '970' });
    // The devices come to 5,670, 2,000 and 5,300 DA, together 12,970 DA, and the discount of 970
    // DA leaves 12,000 DA. The tax is contained in that total, not added to it: 12,000 × 19 / 119
    // is 1,916 DA when rounded.
    await says(desk, 'quote-totals', 'TVA 19 % 1 916 DA');
    await says(desk, 'quote-total', '12 000 DA');
    await press(desk, 'quote-save');

    await press(desk, 'quote-print');
    await changeMindInShareSheet(desk);
    // Closing the share sheet hands nothing to the customer, so the quote has to remain a draft.
    await desk.getByTestId('quote-status-draft').waitFor();
    // Also brings back the browser's own share functions, since the replaced ones live only as
    // long as the loaded page.
    await desk.reload();
    await press(desk, 'quote-print');
    await press(desk, 'print-size-a4');
    // The abandoned attempt must not count as a first print, or this one would be marked as a
    // duplicate.
    expect(await desk.getByTestId('print-duplicate').count()).toBe(0);
    await press(desk, 'print-go');
    await desk.getByTestId('quote-status-sent').waitFor();
    await press(desk, 'quote-print');
    await press(desk, 'print-language-ar');
    const [file] = await Promise.all([desk.waitForEvent('download'), press(desk, 'print-send')]);
    // The name matches as a part of the heading, which holds the full number. It is needed later
    // for the phone, the search and the scans.
    const number = (await desk.getByRole('heading', { name: 'DEV-', level: 1 }).textContent())!;
    expect(file.suggestedFilename()).toContain(number);

    await open(phone, '/quotes');
    await phone.getByText(number).click();
    await says(phone, 'quote-header-total', '12 000 DA');
    await press(phone, 'quote-accept');
    await press(phone, 'quote-channel-call');
    await press(phone, 'quote-decision-submit');

    // The desk has not been reloaded since the phone's answer, so the new status must have reached
    // it through the server.
    await desk.getByTestId('quote-status-accepted').waitFor();
    await press(desk, 'quote-duplicate');
    await press(desk, 'quote-duplicate-submit');
    await desk.getByTestId('quote-status-draft').waitFor();
    await says(desk, 'quote-total', '12 000 DA');

    // The customer comes back with the paper.
    await open(desk, '/quotes');
    const search = desk.getByTestId('quotes-search').locator('input');
    await search.waitFor();
    await scan(desk, number);
    // In the list of quotes a scan fills the search; from the customers' page, below, it opens the
    // quote itself. The accepted status there tells the original from its copy, which is a draft.
    await expect.poll(() => search.inputValue()).toBe(number);
    await open(desk, '/customers');
    await desk.getByTestId('customers-search').waitFor();
    await scan(desk, number);
    await desk.getByTestId('quote-status-accepted').waitFor();
    await scan(desk, 'MNT-000099');
    await desk.getByText('MNT-000099').waitFor();
  },
);

/** As on a phone, whose user closes the system's sheet again. */
async function changeMindInShareSheet(page: Page): Promise<void> {
  // Not awaited here: the promise resolves only when the page calls `share`, which takes the press
  // below. Awaiting it at once would block forever.
  const isAsked = page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const match = window.matchMedia;
        // A query about a coarse pointer is answered as "all", which matches on any screen, so the
        // page takes itself to be on a touch device. Other queries keep their real answer.
        window.matchMedia = (query) => match(query.includes('coarse') ? 'all' : query);
        navigator.canShare = () => true;
        navigator.share = async () => {
          // Resolves before it throws, so the test learns that the sheet was asked for. AbortError
          // is what browsers report when a user dismisses it.
          resolve();
          throw new DOMException('', 'AbortError');
        };
      }),
  );
  await press(page, 'print-send');
  await isAsked;
}

interface Repair {
  readonly problem: string;
  readonly labor: string;
  readonly part?: string;
}

async function describe(page: Page, index: number, { problem, labor, part }: Repair): Promise<void> {
  const key = `quote-device-${index}`;
  await page.getByTestId(`${key}-problem`).fill(problem);
  await page.getByTestId(`${key}-labor`).fill(labor);
  if (!part) return;
  await press(page, `${key}-line-add-part`);
  await press(page, `quote-part-${part}`);
}

/**
 * Takes either a percentage or an amount. With `percent: '10'` the amount becomes '10' too and the
 * percent switch is clicked; with `amount: '970'` the switch is left alone. One of the two must be
 * given.
 */
async function giveDiscount(
  page: Page,
  button: string,
  { percent, amount = percent! }: { percent?: string; amount?: string },
): Promise<void> {
  await press(page, button);
  if (percent) await page.getByTestId('quote-discount-percent').click();
  await page.getByTestId('quote-discount-value').fill(amount);
  await page.getByTestId('quote-discount-reason').fill('Entreprise');
  await press(page, 'quote-discount-apply');
}
