import type { Browser, Page } from 'playwright-core';
import { signIn } from '../e2e/sign-in.ts';
import { touchRepairs } from './busy-shop.ts';
import { withHostProcess } from './host-process.ts';
import { longestTask, watchLongTasks } from './long-tasks.ts';
import { measure } from './report.ts';
import { withBusyShop } from './run-busy-shop.ts';

const CUSTOMERS = 10_000;
const CHANGED = 5000;

/** A new device of a busy shop: how long until it can be used, and whether it can be touched meanwhile. */
export async function measureSync(build: string, browser: Browser): Promise<void> {
  await withBusyShop(build, CUSTOMERS, async (shopServer, database) => {
    process.env.TOLVANIX_SERVER = shopServer;
    await withHostProcess(build, async (address) => {
      const page = await browser.newPage();
      page.setDefaultTimeout(120_000);
      await page.goto(address);
      const firstByte = beginOf(page);
      await measure('the first copy of 100,000 rows, from its first byte', [15, 's'], async () => {
        await signIn(page);
        return since(await firstByte);
      });
      await measure('a pull of 5,000 changed repairs', [1, 's'], async () => {
        await touchRepairs(database, CHANGED);
        return timeSync(page);
      });
      await measure('the longest that the page did not answer meanwhile, or 50', [50, 'ms'], () =>
        longestTask(page),
      );
      await page.close();
    });
  });
}

const since = (start: number) => (performance.now() - start) / 1000;

/** Seconds from the tap on “synchronise now” until the panel says that all is here. */
export async function timeSync(page: Page): Promise<number> {
  await page.getByTestId('shell.sync').click();
  return page.getByRole('button', { name: 'Synchroniser maintenant' }).evaluate(syncNow);
}

/** Whoever reads the answers along would slow them. */
function syncNow(button: HTMLElement): Promise<number> {
  const started = performance.now();
  const headline = button.closest('[role=dialog]')!.querySelector('[role=status]')!;
  return new Promise((resolve) => {
    new MutationObserver(() => {
      if (headline.textContent === 'Synchronisé') resolve((performance.now() - started) / 1000);
    }).observe(headline, { characterData: true, childList: true, subtree: true });
    button.click();
  });
}

async function beginOf(page: Page): Promise<number> {
  await page.getByText('Téléchargement :').waitFor();
  await watchLongTasks(page);
  return performance.now();
}
