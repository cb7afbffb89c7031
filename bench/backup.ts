/*
 * Switches on the automatic backup in a page of a busy shop and times the first backup, from the
 * confirmed password until a backup file is listed. A recorder of long tasks, started just before,
 * then tells how long the page was blocked during that time.
 */
import type { Browser } from 'playwright-core';
import { importExportPath } from '#features/settings/index.ts';
import { longestTask, watchLongTasks } from './long-tasks.ts';
import { measure } from './report.ts';
import { withPageOfBusyShop } from './run-busy-shop.ts';

const YEAR = { customers: 5000 };
const PASSWORD = 'brise-marine';

/** Measures the daily backup, which runs while people work and must not disturb them. */
export async function measureBackup(build: string, browser: Browser): Promise<void> {
  await withPageOfBusyShop(build, browser, YEAR, async (page) => {
    await page.goto(new URL(importExportPath, page.url()).href);
    await page.getByTestId('auto-backup-switch').click();
    await page.getByTestId('backup-password').fill(PASSWORD);
    await page.getByTestId('backup-password-confirmation').fill(PASSWORD);
    // Has to start before the confirming click, because the observer behind it does not report
    // tasks from before it began.
    await watchLongTasks(page);
    await measure('a backup of 50,000 rows, until it shows among the others', [10, 's'], async () => {
      const started = performance.now();
      await page.getByTestId('backup-password-confirm').click();
      await page.getByTestId(/^backup-file-/).waitFor();
      return (performance.now() - started) / 1000;
    });
    await measure('the longest that the page did not answer meanwhile, or 50', [50, 'ms'], () =>
      longestTask(page),
    );
  });
}
