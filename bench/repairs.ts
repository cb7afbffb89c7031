/*
 * Fills a shop with open repairs and times a search, the opening of a repair found by it, and the
 * opening of a very large one. A search that is not counted precedes each opening, because
 * `timeOpening` clicks the first row, whichever it is. Going back and waiting for the search field
 * restores the list for the next turn.
 */
import type { Browser, Page } from 'playwright-core';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { addLongRepair } from './busy-shop.ts';
import { measure, medianOf } from './report.ts';
import { withPageOfBusyShop } from './run-busy-shop.ts';
import { timeSearch } from './typed-search.ts';

const REPAIRS = 5000;
const TIMES = 15;
const LONG = 'MNT-900000';

/** Measures the most frequent work, finding and opening repairs, in a shop where all of them are still open. */
export async function measureRepairs(build: string, browser: Browser): Promise<void> {
  await withPageOfBusyShop(
    build,
    browser,
    {
      customers: REPAIRS,
      fill: async (database) => {
        // Runs before the long repair is added, so that one keeps the status that `addLongRepair`
        // gives it.
        await database.run(sql`UPDATE ${cases} SET status = 'in_progress', closed_at = NULL`);
        await addLongRepair(database, LONG);
      },
    },
    async (page) => {
      await page.getByText('Réparations actives').first().click();
      const search = page.getByTestId('cases-search').locator('input');
      await search.waitFor();
      await measure('a typed search in 5,000 repairs, from the last key', [400, 'ms'], () =>
        medianOf(TIMES, async (turn) => {
          return timeSearch(page, search, referenceOf(turn));
        }),
      );
      await measure('opening one of 5,000 repairs, until it shows', [150, 'ms'], () =>
        medianOf(TIMES, async (turn) => {
          await timeSearch(page, search, referenceOf(turn));
          const time = await timeOpening(page, referenceOf(turn));
          await page.goBack();
          await search.waitFor();
          return time;
        }),
      );
      await measure('opening one with 5 devices, 3 cycles and 200 events', [150, 'ms'], () =>
        medianOf(TIMES, async () => {
          await timeSearch(page, search, LONG);
          const time = await timeOpening(page, LONG);
          await page.goBack();
          await search.waitFor();
          return time;
        }),
      );
    },
  );
}

/**
 * Spreads the turns over the repairs: turn 0 gives MNT-000321 and turn 14 gives MNT-004815, so the
 * 15 turns stay below 5,000.
 */
const referenceOf = (turn: number) => `MNT-${String((turn + 1) * 321).padStart(6, '0')}`;

function timeOpening(page: Page, reference: string): Promise<number> {
  return page.evaluate(async (reference) => {
    const started = performance.now();
    document.querySelector<HTMLElement>('[data-testid^="tvx-data-list.row"]')?.click();
    // Looks for the reference too, so that the details of another repair do not end the wait. If
    // there was no row to click, this goes on until `measure` gives up.
    while (!document.querySelector('[data-testid="case-detail"]')?.textContent?.includes(reference))
      await new Promise(requestAnimationFrame);
    return performance.now() - started;
  }, reference);
}
