/*
 * Times the counter of a shop in an open page, and writes the sales that such a shop has behind
 * it. `addSales` belongs to filling the shop, before `measureCounter` taps parts and records sales
 * in the page. Both timers run inside the page and wait there for the result, so the exchange with
 * the browser driver is not part of the time.
 */
import type { Page } from 'playwright-core';
import { newId } from '#core/data/new-id.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { DAY } from '#core/time/durations.ts';
import { sampleStaff } from '../server/sample/sample-shops.ts';
import type { ShopWriter } from '../server/store/shop-writer.ts';
import { measure, medianOf } from './report.ts';

const TIMES = 15;
const LINES = 20;

/** Measures a sale at the counter, in a shop with 10,000 parts and 50 sales a day. */
export async function measureCounter(page: Page): Promise<void> {
  await page.getByText('Ventes', { exact: true }).first().click();
  await page.getByTestId('pos-chip-all').click();
  const newSale = page.getByTestId('pos-new-sale');
  // `nth` counts from 0, so this waits for the 21st part. The sales below tap the parts 0 to 19,
  // which are then certain to be there.
  await page
    .getByTestId(/^pos-item-/)
    .nth(LINES)
    .waitFor();
  await measure('a tap on one of 10,000 parts, until it is in the cart', [50, 'ms'], () =>
    medianOf(TIMES, (turn) => timeTap(page, turn)),
  );
  await measure('recording a sale of 20 lines, until the change shows', [150, 'ms'], () =>
    medianOf(TIMES, async () => {
      // Fills the cart again for each turn. These times are thrown away, since only the recording
      // counts here.
      for (let part = 0; part < LINES; part++) await timeTap(page, part);
      const time = await timeRecording(page);
      await newSale.click();
      // The next turn must not tap parts while the finished sale is still on the screen.
      await newSale.waitFor({ state: 'detached' });
      return time;
    }),
  );
}

/** The time from a tap until its result is drawn, measured in the page. */
function timeTap(page: Page, index: number): Promise<number> {
  return page.evaluate(async (index) => {
    const part = document.querySelectorAll<HTMLElement>('[data-testid^="pos-item-"]')[index]!;
    const id = part.dataset.testid!.replace('pos-item-', '');
    // Gives undefined while the part is not in the cart. A first tap changes that to a text and a
    // later tap changes the quantity, so comparing with the state before covers both.
    const inCart = () => document.querySelector(`[data-testid^="pos-line-qty-part:${id}"]`)?.textContent;
    const before = inCart();
    const started = performance.now();
    part.click();
    // Looks once before waiting, so a cart that changes during the click costs no frame. Otherwise
    // it looks once per frame.
    while (inCart() === before) await new Promise(requestAnimationFrame);
    return performance.now() - started;
  }, index);
}

/**
 * The time until a sale is recorded. Does not wait for frames, because drawing them takes processor time on machines
 * without a graphics card.
 */
function timeRecording(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const started = performance.now();
    document.querySelector<HTMLElement>('[data-testid="pos-checkout"]')!.click();
    const isDone = () => document.querySelector('[data-testid="pos-done"]') !== null;
    await new Promise<void>((resolve) => {
      new MutationObserver((_, observer) => {
        if (!isDone()) return;
        observer.disconnect();
        resolve();
      }).observe(document.body, { childList: true, subtree: true });
    });
    // One frame after the sale is done still belongs to the time, because the limit is for the
    // change to show.
    await new Promise(requestAnimationFrame);
    return performance.now() - started;
  });
}

const SALES_A_DAY = 50;

/** Adds sales of the last month, from which the counter calculates the best-selling products. */
export async function addSales(
  shop: ShopWriter,
  catalogue: readonly { id: string; name: string }[],
): Promise<void> {
  const { id: soldBy } = sampleStaff.cashier;
  // Makes 30 * 50 = 1500 sales. Dividing the index by 50 sets them 28.8 minutes apart: sale 0 is
  // now, sale 50 a day ago.
  const lately = Array.from({ length: 30 * SALES_A_DAY }, (_, index) => ({
    id: newId(),
    createdAt: shop.now,
    currency: 'DZD',
    subtotal: 450_000,
    total: 450_000,
    soldBy,
    number: `VTE-${index}`,
    soldAt: shop.now - (index / SALES_A_DAY) * DAY,
  }));
  await shop.createAll(sales, lately);
  const lines = lately.map(({ id: saleId }, index) => {
    // Squares modulo 997 return to the same parts, so that some sell repeatedly and others not at
    // all. Sale 32 gets part 1024 - 997 = 27. The catalogue must hold at least 997 parts.
    const { id: partId, name } = catalogue[(index * index) % 997]!;
    const sold = { name, qty: 1, unitPrice: 450_000, lineTotal: 450_000 };
    return { id: newId(), createdAt: shop.now, saleId, partId, ...sold };
  });
  await shop.createAll(saleLines, lines);
}
