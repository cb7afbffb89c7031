/*
 * Walks the chips of an Arabic toolbar by keyboard and compares the focused text with the names
 * read at the start.
 */
import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';

it.skipIf(!hasBrowser)('passes through chips with one Tab, and along them as they are read', async () => {
  const page = await openGallery('list-toolbar&lang=ar');
  const chips = page
    .getByRole('group')
    .filter({ has: page.getByTestId(/^tvx-filter/) })
    .first();
  const names = await chips.getByRole('button').allTextContents();
  const focused = () => chips.locator(':focus').allTextContents();

  await chips.getByRole('button').first().focus();
  // Arabic runs right to left, so ArrowLeft goes to the next chip.
  await page.keyboard.press('ArrowLeft');
  expect(await focused()).toEqual([names[1]]);
  await page.keyboard.press('Tab');
  expect(await focused()).toEqual([]);
  await page.keyboard.press('Shift+Tab');
  expect(await focused()).toEqual([names[1]]);
  await page.keyboard.press('ArrowRight');
  // From the second chip, the first press reaches the first one, and this one wraps round to the
  // last.
  await page.keyboard.press('ArrowRight');
  expect(await focused()).toEqual([names.at(-1)]);
});
