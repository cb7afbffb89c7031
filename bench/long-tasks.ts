import type { Page } from 'playwright-core';

interface Watching {
  longestTask?: number;
}

/** From now on, so that `longestTask` can tell. */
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

/** How long the page did not answer at most. The browser tells only of tasks of 50 ms and more. */
export function longestTask(page: Page): Promise<number> {
  return page.evaluate(() => (window as Watching).longestTask ?? 50);
}
