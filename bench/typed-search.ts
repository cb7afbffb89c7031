import type { Locator, Page } from 'playwright-core';

/**
 * Types into a list's search as a person does, without Enter: the list follows once the typing pauses. From the last key
 * until only what was meant is listed, by the page's own clock.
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
