import { chromium, type Page } from 'playwright-core';
import { signIn } from '../e2e/sign-in.ts';
import { findChromium } from '../scripts/chromium.mjs';
import { touchRepairs } from './busy-shop.ts';
import { withHostProcess } from './host-process.ts';
import { report } from './report.ts';
import { withBusyShop } from './run-busy-shop.ts';

const CUSTOMERS = 10_000;
const CHANGED = 5000;

/** A new device of a busy shop: how long until it can be used, and whether it can be touched meanwhile. */
export async function measureSync(build: string): Promise<void> {
  const executablePath = findChromium();
  if (!executablePath) return console.log('  the sync was not measured: there is no Chromium here');
  await withBusyShop(build, CUSTOMERS, async (shopServer, database) => {
    process.env.TOLVANIX_SERVER = shopServer;
    await withHostProcess(build, async (address) => {
      const browser = await chromium.launch({ executablePath });
      const page = await browser.newPage();
      await page.goto(address);
      const firstByte = beginOf(page);
      await signIn(page);
      report('the first copy of 100,000 rows, from its first byte', since(await firstByte), 's', 15);

      await touchRepairs(database, CHANGED);
      await page.getByTestId('shell.sync').click();
      const started = performance.now();
      await page.getByRole('button', { name: 'Synchroniser maintenant' }).click();
      await page.getByRole('status').getByText('Synchronisé').waitFor();
      report('a pull of 5,000 changed repairs', since(started), 's', 2);
      report('the longest that the page did not answer meanwhile, or 50', await longestTask(page), 'ms', 50);
      await browser.close();
    });
  });
}

const since = (start: number) => (performance.now() - start) / 1000;

interface Watching {
  longestTask?: number;
}

async function beginOf(page: Page): Promise<number> {
  await page.getByText('Téléchargement :').waitFor();
  await page.evaluate(watchLongTasks);
  return performance.now();
}

function watchLongTasks(): void {
  const page = window as Watching;
  new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) {
      page.longestTask = Math.max(page.longestTask ?? 0, duration);
    }
  }).observe({ type: 'longtask' });
}

/** The browser tells only of tasks of 50 ms and more. */
function longestTask(page: Page): Promise<number> {
  return page.evaluate(() => (window as Watching).longestTask ?? 50);
}
