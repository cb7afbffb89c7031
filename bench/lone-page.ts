import { chromium, type Page } from 'playwright-core';
import { connectToTab } from './tab.ts';
import { withBrowserProcess } from './unwatched-browser.ts';

export interface LonePage {
  /** Controls the page for a moment. */
  visit<T>(work: (page: Page) => Promise<T>): Promise<T>;
  /** Runs a measurement in the page while no driver is connected. The function can only use what the page has. */
  measureAlone(work: () => Promise<number>): Promise<number>;
}

/**
 * Opens a page that runs without a driver most of the time. Playwright receives everything that a page sends and loads,
 * which doubles the time for copying a whole shop.
 */
export function withLonePage<T>(address: string, use: (page: LonePage) => Promise<T>): Promise<T> {
  return withBrowserProcess(async (browserAddress) => {
    const visit: LonePage['visit'] = async (work) => {
      const browser = await chromium.connectOverCDP(browserAddress);
      const [page] = browser.contexts()[0]!.pages();
      page!.setDefaultTimeout(300_000);
      try {
        return await work(page!);
      } finally {
        // Disconnects. The page keeps running.
        await browser.close();
      }
    };
    await visit((page) => page.goto(address));
    return use({
      visit,
      async measureAlone(work) {
        const tab = await connectToTab(await pageOf(browserAddress));
        return tab.run(work).finally(tab.close);
      },
    });
  });
}

async function pageOf(browserAddress: string): Promise<string> {
  const tabs = await (await fetch(`${browserAddress}/json`)).json();
  const isPage = ({ type }: { readonly type: string }) => type === 'page';
  return (tabs as { type: string; webSocketDebuggerUrl: string }[]).find(isPage)!.webSocketDebuggerUrl;
}
