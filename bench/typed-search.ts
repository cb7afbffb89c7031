import type { Locator, Page } from 'playwright-core';

/**
 * Types into the search of a list, without Enter. Measures in the page, from the last key until the list contains only
 * matches.
 */
export async function timeSearch(page: Page, search: Locator, text: string): Promise<number> {
  const found = page.evaluate(async (meant) => {
    let lastKey = 0;
    addEventListener(
      'input',
      () => {
        lastKey = performance.now();
      },
      { capture: true },
    );
    const rows = () => [...document.querySelectorAll('[data-testid^="tvx-data-list.row"]')];
    while (rows().length !== 1 || !rows()[0]?.textContent?.includes(meant))
      await new Promise(requestAnimationFrame);
    return performance.now() - lastKey;
  }, text);
  await search.fill('');
  await search.pressSequentially(text.toLowerCase(), { delay: 30 });
  return found;
}
