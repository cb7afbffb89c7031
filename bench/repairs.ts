import { chromium, type Page } from 'playwright-core';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { signIn } from '../e2e/sign-in.ts';
import { findChromium } from '../scripts/chromium.mjs';
import { withHostProcess } from './host-process.ts';
import { median, report } from './report.ts';
import { withBusyShop } from './run-busy-shop.ts';

const REPAIRS = 5000;
const TIMES = 15;

/** What staff do all day, in a shop whose repairs are all still open: find one, and open it. */
export async function measureRepairs(build: string): Promise<void> {
  const executablePath = findChromium();
  if (!executablePath) return console.log('  repairs were not measured: there is no Chromium here');
  await withBusyShop(build, REPAIRS, async (shopServer, database) => {
    await database.run(sql`UPDATE ${cases} SET status = 'in_progress', closed_at = NULL`);
    process.env.TOLVANIX_SERVER = shopServer;
    await withHostProcess(build, async (address) => {
      const browser = await chromium.launch({ executablePath });
      const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
      await page.goto(address);
      await signIn(page);
      await page.getByText('Réparations actives').first().click();
      await findAndOpen(page);
      await browser.close();
    });
  });
}

async function findAndOpen(page: Page): Promise<void> {
  const [searches, openings]: [number[], number[]] = [[], []];
  for (let count = 1; count <= TIMES; count++) {
    const reference = `MNT-${String(count * 321).padStart(6, '0')}`;
    const field = page.getByTestId('cases-search').locator('input');
    await field.fill(reference.toLowerCase());
    searches.push(await timeInPage(page, 'search', reference));
    openings.push(await timeInPage(page, 'open', reference));
    await page.goBack();
    await field.waitFor();
    await field.fill('');
  }
  report('a typed search in a list of 5,000 repairs, until it shows', median(searches), 'ms', 100);
  report('opening one of 5,000 repairs, until it shows', median(openings), 'ms', 150);
}

/** From a key or a click to the frame that answers it, by the page's own clock. */
function timeInPage(page: Page, action: 'search' | 'open', reference: string): Promise<number> {
  return page.evaluate(
    async ([action, reference]) => {
      const rows = () => [...document.querySelectorAll<HTMLElement>('[data-testid^="tvx-data-list.row"]')];
      const isFound = () => rows().length === 1 && rows()[0]?.textContent?.includes(reference);
      const isOpen = () =>
        document.querySelector('[data-testid="case-detail"]')?.textContent?.includes(reference);
      const started = performance.now();
      if (action === 'open') rows()[0]?.click();
      else {
        const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true });
        document.querySelector('[data-testid="cases-search"] input')?.dispatchEvent(enter);
      }
      while (!(action === 'open' ? isOpen() : isFound())) await new Promise(requestAnimationFrame);
      return performance.now() - started;
    },
    [action, reference] as const,
  );
}
