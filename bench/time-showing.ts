import type { Page } from 'playwright-core';

/** From a press until the page shows something whose name begins like that, by the page's own clock. */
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
