/*
 * Fills a shop with 10,000 customers and one regular with 200 repairs, then takes the median times
 * of the dashboard, the search and a customer's page. All of it happens in one page, and each turn
 * ends with the search field of the customers on the screen, because the next one starts from
 * there.
 */
import type { Browser } from 'playwright-core';
import { addRegular } from './busy-shop.ts';
import { measure, medianOf } from './report.ts';
import { withPageOfBusyShop } from './run-busy-shop.ts';
import { timeShowing } from './time-showing.ts';
import { timeSearch } from './typed-search.ts';

const CUSTOMERS = 10_000;
/**
 * Keeps the searched numbers within the shop: even (15 + 4) * 321 = 6099 is below 10,000.
 */
const TIMES = 15;
const REGULAR = 'Garage El Amel';
const REPAIRS = 200;

/** Measures the dashboard and the customers' pages in a shop with many customers. */
export async function measureCustomers(build: string, browser: Browser): Promise<void> {
  await withPageOfBusyShop(
    build,
    browser,
    { customers: CUSTOMERS, fill: (database) => addRegular(database, REGULAR, REPAIRS) },
    async (page) => {
      const search = page.getByTestId('customers-search').locator('input');
      const openCustomers = async () => {
        await page.getByText('Clients', { exact: true }).first().click();
        await search.waitFor();
      };
      await openCustomers();
      await measure('the first figures of the day among 100,000 rows', [300, 'ms'], () =>
        medianOf(TIMES, async () => {
          // Pages keep their data for a moment after they are closed.
          await page.waitForTimeout(LINGERING_MS);
          const time = await timeShowing(page, 'nav li button', 'dashboard-received');
          // Leaves the dashboard again outside the measured time, so that the next turn has to
          // open it anew.
          await openCustomers();
          return time;
        }),
      );
      // Includes the 300 ms that the list waits for further typing.
      await measure('a typed search in 10,000 customers, from the last key', [400, 'ms'], () =>
        medianOf(TIMES, (turn) => timeSearch(page, search, `Client ${(turn + 4) * 321}`)),
      );
      await measure('opening a customer with 200 repairs, until they show', [150, 'ms'], () =>
        medianOf(TIMES, async () => {
          // Narrows the list to the regular customer, whose row is clicked next. The time of this
          // search is not used.
          await timeSearch(page, search, REGULAR);
          const time = await timeShowing(page, '[data-testid^="tvx-data-list.row"]', 'customer-case-');
          await page.goBack();
          await search.waitFor();
          return time;
        }),
      );
    },
  );
}

const LINGERING_MS = 600;
