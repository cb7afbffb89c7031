/*
 * Fills a shop with 10,000 parts and a month of sales, then measures a search, scrolling and the
 * counter in the same page, in that order. The search is timed by the clock, whereas scrolling is
 * judged by the processor time that the browser counts for the page.
 */
import type { Browser, Page } from 'playwright-core';
import { newId } from '#core/data/new-id.ts';
import type { Database } from '#core/db/database.ts';
import { parts } from '#core/db/tables/parts.ts';
import { sampleShop } from '../server/sample/sample-shops.ts';
import { ShopWriter } from '../server/store/shop-writer.ts';
import { addSales, measureCounter } from './counter.ts';
import { measure, medianOf } from './report.ts';
import { withPageOfBusyShop } from './run-busy-shop.ts';
import { timeSearch } from './typed-search.ts';

const PARTS = 10_000;
const TIMES = 15;

/** Measures the catalogue of a large shop: finding a part, scrolling through the list, and selling. */
export async function measureParts(build: string, browser: Browser): Promise<void> {
  await withPageOfBusyShop(build, browser, { customers: 100, fill: fillCatalogue }, async (page) => {
    await page.getByText('Pièces & stock').first().click();
    const search = page.getByTestId('parts-search').locator('input');
    // Includes the 300 ms that the list waits for further typing.
    await measure('a typed search in 10,000 parts, from the last key', [400, 'ms'], () =>
      medianOf(TIMES, (turn) => timeSearch(page, search, nameOf((turn + 1) * 321))),
    );
    // Scrolling needs the whole list again. The row of part 0 shows that the last search no longer
    // filters it.
    await search.fill('');
    await page
      .getByTestId(/^tvx-data-list.row/)
      .filter({ hasText: nameOf(0) })
      .waitFor();
    // If a frame takes longer than a sixtieth of a second, scrolling is no longer smooth.
    await measure('the work of one picture while 10,000 parts scroll by', [16, 'ms'], () =>
      medianOf(5, () => workOfScrolling(page)),
    );
    await measureCounter(page);
  });
}

/**
 * Five digits for each number, so that sorting by name gives the order of the index and a search
 * finds one part. Without the zeros, `Écran 32` would also match `Écran 321`.
 */
const nameOf = (index: number) => `Écran ${String(index).padStart(5, '0')}`;

async function fillCatalogue(database: Database): Promise<void> {
  // One transaction for everything, so that the parts and the sales that refer to them are stored
  // together or not at all.
  await database.transaction(async (tx) => {
    const shop = new ShopWriter(tx, sampleShop.id, Date.now());
    const catalogue = Array.from({ length: PARTS }, (_, index) => ({
      id: newId(),
      createdAt: shop.now,
      name: nameOf(index),
      sku: `ECR-${index}`,
      brand: 'Samsung',
      buyPrice: 250_000,
      avgCost: 250_000,
      sellPrice: 450_000,
      qtyCache: index % 9,
      alertThreshold: 2,
    }));
    // Ten writes of 1000 parts each, which keeps a single write from growing with the catalogue.
    for (let done = 0; done < PARTS; done += 1000) {
      await shop.createAll(parts, catalogue.slice(done, done + 1000));
    }
    // Needs the ids and names of the parts, and at least 997 of them.
    await addSales(shop, catalogue);
  });
}

const PICTURES = 180;

/** The page's own work for each frame, however busy the machine is otherwise. */
async function workOfScrolling(page: Page): Promise<number> {
  const tools = await page.context().newCDPSession(page);
  // Makes the counters measure processor time of the thread instead of time on the clock, so that
  // waiting for the next frame does not count.
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' });
  // The counter is a running total in seconds. Only the difference between two readings, here in
  // milliseconds, says anything about the scrolling.
  const worked = async () => {
    const { metrics } = await tools.send('Performance.getMetrics');
    return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
  };
  const before = await worked();
  await page.evaluate(async (pictures) => {
    let list = document.querySelector('[data-testid^="tvx-data-list.row"]')!.parentElement!;
    // Climbs from the row to the nearest ancestor that overflows and scrolls. Setting `scrollTop`
    // on an element that does not scroll would have no effect, and nothing would be measured.
    while (list.scrollHeight <= list.clientHeight || getComputedStyle(list).overflowY !== 'auto') {
      list = list.parentElement!;
    }
    list.scrollTop = 0;
    for (let picture = 0; picture < pictures; picture++) {
      // 60 pixels in each of 180 frames, 10,800 pixels in all, so that new rows keep coming into
      // view.
      list.scrollTop += 60;
      await new Promise(requestAnimationFrame);
    }
  }, PICTURES);
  const work = await worked();
  await tools.detach();
  // If the work grew by 1440 ms, each of the 180 frames took 8 ms, half of the limit.
  return (work - before) / PICTURES;
}
