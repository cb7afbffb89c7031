import type { Page } from 'playwright-core';

/** The time from pressing a button until an element whose name begins with `shown` appears, measured in the page. */
export function timeShowing(page: Page, pressed: string, shown: string): Promise<number> {
  return page.evaluate(
    async ({ pressed, shown }) => {
      const started = performance.now();
      document.querySelector<HTMLElement>(pressed)?.click();
      while (!document.querySelector(`[data-testid^="${shown}"]`)) await new Promise(requestAnimationFrame);
      return performance.now() - started;
    },
    { pressed, shown },
  );
}
