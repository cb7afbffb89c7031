/*
 * Fills a server with 50,000 repairs, connects a new device to it and times the first copy, then a
 * search in the history. The copy has to come first, because the search is meant to run on the
 * full data.
 */
import { withHostProcess } from './host-process.ts';
import { type LonePage, withLonePage } from './lone-page.ts';
import { measure, medianOf } from './report.ts';
import { withBusyShop } from './run-busy-shop.ts';
import { timeFirstCopy } from './sync.ts';
import { timeSearch } from './typed-search.ts';

const REPAIRS = 50_000;
/**
 * Keeps the searched references within the shop: even 10 * 4321 = 43,210 is below 50,000.
 */
const TIMES = 9;

/** Measures a shop with five busy years of data. */
export async function measureLargeShop(build: string): Promise<void> {
  await withBusyShop(build, REPAIRS, async (shopServer) => {
    // Must be set before the host starts, which receives a copy of this environment.
    process.env.TOLVANIX_SERVER = shopServer;
    await withHostProcess(build, (address) => withLonePage(address, measurePage));
  });
}

async function measurePage(lonePage: LonePage): Promise<void> {
  await measure('the first copy of 500,000 rows, from its first byte', [20, 's'], () =>
    timeFirstCopy(lonePage),
  );
  await lonePage.visit(async (page) => {
    await page.setViewportSize({ width: 1440, height: 900 });
    await page.getByText('Historique', { exact: true }).first().click();
    const search = page.getByTestId('history-search').locator('input');
    await measure('a typed search in 50,000 repairs, from the last key', [400, 'ms'], () =>
      medianOf(TIMES, (turn) =>
        timeSearch(page, search, `MNT-${String((turn + 1) * 4321).padStart(6, '0')}`),
      ),
    );
  });
}
