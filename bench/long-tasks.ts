import type { Page } from 'playwright-core';

interface Watching {
  longestTask?: number;
}

/** Starts recording for `longestTask`. */
export function watchLongTasks(page: Page): Promise<void> {
  return page.evaluate(() => {
    const watching = window as Watching;
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) {
        watching.longestTask = Math.max(watching.longestTask ?? 0, duration);
      }
    }).observe({ type: 'longtask' });
  });
}

/** The longest time for which the page did not react. Browsers only report tasks of 50 ms or more. */
export function longestTask(page: Page): Promise<number> {
  return page.evaluate(() => (window as Watching).longestTask ?? 50);
}
