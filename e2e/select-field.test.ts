/*
 * Checks that a closed select field ignores a letter typed on it, as a scanner would send, both
 * for a short list and for a searchable one.
 */
import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';

it.skipIf(!hasBrowser)('keeps its choice when a barcode is scanned over it', async () => {
  const page = await openGallery('choice-fields');
  const few = page.getByTestId('few');
  await few.click();
  await page.getByRole('option', { name: 'Écrans' }).click();
  // A select that jumps to options by their first letter would change its choice here.
  await few.press('B');
  expect(await few.textContent()).toBe('Écrans');

  const many = page.getByTestId('many');
  await many.click();
  await page.getByPlaceholder('Rechercher').last().fill('xia');
  await page.keyboard.press('Enter');
  await expect.poll(() => many.textContent()).toBe('Xiaomi');
  await many.press('S');
  expect(await many.textContent()).toBe('Xiaomi');
});
