import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { withoutMarks } from '#core/l10n/isolate.ts';

/** Opens a path of the app as its address bar would. */
export const open = (page: Page, path: string) => page.goto(new URL(path, page.url()).href);

/** Presses what can be seen: the pages below stay in the document. */
export const press = (page: Page, testId: string) => page.getByTestId(testId).locator('visible=true').click();

/** Presses Enter as soon as a hand can mean it: one that follows another sooner on something else is taken for half of a double one. */
export async function pressEnter(control: Locator): Promise<void> {
  await control.page().waitForTimeout(400);
  await control.press('Enter');
}

/** Puts away the notice that comes now, as people do who have read it and need what is under it. */
export const closeNotice = (page: Page) =>
  page.getByRole('region', { name: 'Notifications' }).getByRole('button', { name: 'Fermer' }).click();

/** Waits until these words are shown there, whatever blanks and marks are between them. */
export const says = (page: Page, testId: string | RegExp, words: string) =>
  expect
    .poll(async () => plain((await page.getByTestId(testId).allInnerTexts()).join('\n')))
    .toContain(words);

/**
 * Types codes as a barcode scanner does, on a French keyboard: its keys follow each other fast, however long the app takes
 * over each.
 */
export const scan = (page: Page, ...codes: readonly string[]) => scanDuring(page, codes, async () => {});

/** The same, while something else happens after the first keys, such as a dialog that opens. */
export async function scanDuring(
  page: Page,
  codes: readonly string[],
  happen: () => Promise<unknown>,
): Promise<void> {
  const keyboard = await page.context().newCDPSession(page);
  const start = Date.now();
  const keys = codes.flatMap((code) => [...code].flatMap((key) => ['Shift', key]).concat('Enter'));
  const press = (key: string, index: number) =>
    keyboard.send('Input.dispatchKeyEvent', {
      type: 'keyDown',
      key,
      text: { Shift: '', Enter: '\r' }[key] ?? key,
      timestamp: (start + index * 5) / 1000,
    });
  const first = 8;
  await Promise.all(keys.slice(0, first).map(press));
  await happen();
  await Promise.all(keys.slice(first).map((key, index) => press(key, first + index)));
}

/** What becomes of the Enter that ends a scan, where the focus is. */
export function enterAfterScan(page: Page): Promise<'ignored' | 'pressed'> {
  return page.evaluate(
    (keys) => {
      const press = (key: string) =>
        document.activeElement!.dispatchEvent(
          new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
        );
      return keys.map(press).at(-1) ? 'pressed' : 'ignored';
    },
    [...'MNT-000002', 'Enter'],
  );
}

const plain = (text: string) => withoutMarks(text).replace(/\s/g, ' ');
