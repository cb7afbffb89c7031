/*
 * Runs the chosen measurements one after another, so that they do not compete for the processor.
 * The database needs only the host and is measured before a Chromium is looked for; the others
 * share one browser.
 */
import { chromium } from 'playwright-core';
import { findChromium } from '../scripts/chromium.mjs';
import { measureBackup } from './backup.ts';
import { measureCustomers } from './customers.ts';
import { measureDatabase } from './database.ts';
import { withHost } from './host-process.ts';
import { measureImports } from './imports.ts';
import { measureLargeShop } from './large-shop.ts';
import { measurePaper } from './paper.ts';
import { measureParts } from './parts.ts';
import { measurePhone } from './phone.ts';
import { measureQuotes } from './quotes.ts';
import { measureRepairs } from './repairs.ts';
import { reportFailure } from './report.ts';
import { measureReports } from './reports.ts';
import { measureFirstStart, measureReturn } from './start.ts';
import { measureSync } from './sync.ts';
import { measureYears } from './years.ts';

/** Runs the measurements that the words name, such as `reports`, or all of them. */
export async function runBenchmarks(build: string, words: readonly string[]): Promise<void> {
  // Compares with the names of the functions themselves, so renaming one changes which words
  // choose it. `rep` chooses both `measureRepairs` and `measureReports`.
  const isChosen = ({ name }: { readonly name: string }) =>
    words.length === 0 || words.some((word) => name.toLowerCase().includes(word.toLowerCase()));
  if (isChosen(measureDatabase)) await withHost(build, measureDatabase);
  const executablePath = findChromium();
  if (!executablePath) return console.log('  the rest was not measured: there is no Chromium here');
  const browser = await chromium.launch({ executablePath });
  for (const measureScreens of [
    measureFirstStart,
    measureReturn,
    measureSync,
    measureLargeShop,
    measurePhone,
    measureRepairs,
    measureCustomers,
    measureParts,
    measureReports,
    measureQuotes,
    measurePaper,
    measureImports,
    measureBackup,
    measureYears,
  ].filter(isChosen)) {
    // A failure is reported under the name of its measurement, and the loop goes on with the next.
    // Some of these functions ignore the browser, but all can be called in the same way.
    await measureScreens(build, browser).catch((error) => reportFailure(measureScreens.name, error));
  }
  await browser.close();
}
