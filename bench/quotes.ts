/*
 * Opens one long quote in a small shop and types a model into it, reporting the median time from a
 * key event to the frame that shows it. The times are taken inside the page, so the way from
 * Playwright to the browser does not count.
 */
import type { Browser, Page } from 'playwright-core';
import { addLongQuote } from './busy-shop.ts';
import { measure, median } from './report.ts';
import { withPageOfBusyShop } from './run-busy-shop.ts';

const LONG = 'DEV-900000';

/** Measures typing in a very long quote. */
export async function measureQuotes(build: string, browser: Browser): Promise<void> {
  await withPageOfBusyShop(
    build,
    browser,
    { customers: 10, fill: (database) => addLongQuote(database, LONG) },
    async (page) => {
      await page.getByRole('navigation').getByText('Devis').click();
      await page.getByText(LONG).click();
      await page.getByTestId('quote-edit').click();
      await measure('a key in a quote of 100 lines, until it shows', [50, 'ms'], () => timeKeys(page));
    },
  );
}

async function timeKeys(page: Page): Promise<number> {
  const field = page.getByTestId('quote-device-0-model');
  await field.focus();
  // Not awaited here, as the promise resolves only after 20 keys, which are typed below.
  const times = page.evaluate(async (count) => {
    const shown: number[] = [];
    addEventListener(
      'keydown',
      ({ timeStamp }) => {
        // The timeout runs after the frame was drawn.
        requestAnimationFrame(() => setTimeout(() => shown.push(performance.now() - timeStamp)));
      },
      { capture: true },
    );
    while (shown.length < count) await new Promise(requestAnimationFrame);
    return shown;
  }, 20);
  // These are exactly 20 characters, one keydown each. With fewer, the page would wait until
  // `measure` gives up.
  await field.pressSequentially('Galaxy S23 Ultra 512', { delay: 100 });
  return median(await times);
}
