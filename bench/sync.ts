import type { Page } from 'playwright-core';
import { signIn } from '../e2e/sign-in.ts';
import { touchRepairs } from './busy-shop.ts';
import { withHostProcess } from './host-process.ts';
import { type LonePage, withLonePage } from './lone-page.ts';
import { longestTask, watchLongTasks } from './long-tasks.ts';
import { measure } from './report.ts';
import { withBusyShop } from './run-busy-shop.ts';

const CUSTOMERS = 10_000;
const CHANGED = 5000;

/** Measures how long a new device needs until it can be used, and whether it reacts in the meantime. */
export async function measureSync(build: string): Promise<void> {
  await withBusyShop(build, CUSTOMERS, async (shopServer, database) => {
    process.env.TOLVANIX_SERVER = shopServer;
    const onPage = async (page: LonePage) => {
      await measure('the first copy of 100,000 rows, from its first byte', [15, 's'], () =>
        timeFirstCopy(page),
      );
      await measure('a pull of 5,000 changed repairs', [1, 's'], async () => {
        await page.visit(openSync);
        await touchRepairs(database, CHANGED);
        return page.measureAlone(syncNow);
      });
      await measure('the longest that the page did not answer meanwhile, or 50', [50, 'ms'], () =>
        page.visit(longestTask),
      );
    };
    await withHostProcess(build, (address) => withLonePage(address, onPage));
  });
}

/** What `watchCopy` leaves in the page. */
interface Copying {
  copyBegan?: number;
  copySeconds?: number;
}

/** Signs the owner in, and measures from the first byte of the copy until they can work. */
export async function timeFirstCopy({ visit, measureAlone }: LonePage): Promise<number> {
  await visit(async (page) => {
    await watchLongTasks(page);
    await page.evaluate(watchCopy);
    // Not awaited, because Playwright would then receive the whole copy, too.
    signIn(page).catch(() => {});
    await page.waitForFunction(() => (window as Copying).copyBegan !== undefined);
  });
  return measureAlone(async () => {
    const copying = window as Copying;
    while (copying.copySeconds === undefined) await new Promise((resolve) => setTimeout(resolve, 20));
    return copying.copySeconds;
  });
}

/** Runs in the page, which notes the time itself: a small copy is over before a driver has seen that it began. */
function watchCopy(): void {
  const copying = window as Copying;
  const timer = setInterval(() => {
    const now = performance.now();
    if (/Téléchargement\s:/.test(document.body.textContent)) copying.copyBegan ??= now;
    if (copying.copyBegan === undefined || location.pathname === '/sync/first') return;
    copying.copySeconds = (now - copying.copyBegan) / 1000;
    clearInterval(timer);
  }, 10);
}

/** The seconds from pressing "synchronise now" until the panel says that everything is up to date. */
export async function timeSync(page: Page): Promise<number> {
  await openSync(page);
  return page.evaluate(syncNow);
}

async function openSync(page: Page): Promise<void> {
  await page.getByTestId('shell.sync').click();
  await page.getByRole('button', { name: 'Synchroniser maintenant', disabled: false }).waitFor();
}

/** Runs in the page. */
function syncNow(): Promise<number> {
  const started = performance.now();
  const panel = document.querySelector('[role=dialog]')!;
  return new Promise((resolve) => {
    new MutationObserver(() => {
      // Its headline is a status once somebody has asked for a sync.
      const headline = panel.querySelector('[role=status]')?.textContent;
      if (headline === 'Synchronisé') resolve((performance.now() - started) / 1000);
    }).observe(panel, { characterData: true, childList: true, subtree: true });
    const buttons = [...panel.querySelectorAll('button')];
    buttons.find(({ textContent }) => textContent === 'Synchroniser maintenant')!.click();
  });
}
