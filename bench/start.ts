import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { firstLoad } from '../e2e/first-load.ts';
import { signIn } from '../e2e/sign-in.ts';
import { runShopServer } from '../scripts/shop-server.mjs';
import { withHostProcess } from './host-process.ts';
import { measure, medianOf } from './report.ts';
import { withUnwatchedBrowser } from './unwatched-browser.ts';

const STARTS = 7;

/** Measures the first start on a new device. */
export async function measureFirstStart(build: string): Promise<void> {
  await measure('what the browser must load before the first screen, compressed', [200, 'kB'], () =>
    firstLoad(build),
  );
  await measure('from a cold start to the first screen', [1500, 'ms'], () => medianStart(build, 'button'));
}

/** Measures the start on a device that is signed in to a shop with a year of data. */
export async function measureReturn(build: string, browser: Browser): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'tolvanix-bench-'));
  const device = join(folder, 'device');
  process.env.TOLVANIX_DATA = join(folder, 'server');
  process.env.TOLVANIX_SERVER_PORT = '0';
  process.env.TOLVANIX_SERVER = await runShopServer(build, { silent: true });
  await withHostProcess(
    build,
    async (address) => {
      const page = await browser.newPage();
      page.setDefaultTimeout(120_000);
      await page.goto(address);
      await signIn(page);
      await page.locator(navCounts).first().waitFor();
      await page.close();
    },
    device,
  );
  await measure('the same with a year of data, until its counts show', [800, 'ms'], () =>
    medianStart(build, navCounts, device),
  );
  await rm(folder, { recursive: true, force: true });
}

/** The counts in the navigation, such as the number of open repairs. */
const navCounts = 'nav [class*=badge]';

/** The time from starting the program until the awaited element is drawn, in a browser that is already running. */
function medianStart(build: string, awaited: string, device?: string): Promise<number> {
  return withUnwatchedBrowser(build, awaited, ({ build, timeShown }) =>
    medianOf(STARTS, async () => {
      const started = Date.now();
      return (await withHostProcess(build, timeShown, device)) - started;
    }),
  );
}
