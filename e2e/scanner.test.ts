/*
 * Scans barcodes into the open dialogs of the component gallery, which must neither answer them
 * nor change their fields. The last part makes sure that quick typing by a person still gets
 * through.
 */
import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';
import { scan } from './steps.ts';

it.skipIf(!hasBrowser)('neither answers a question nor fills it in with what is scanned', async () => {
  const page = await openGallery('modal/modal');
  const dialog = page.getByRole('dialog');
  // Gives an empty list for a question without text fields, so the same comparison serves all
  // four.
  const typed = () =>
    dialog
      .getByRole('textbox')
      .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value));
  for (const question of ['confirm-danger', 'reason-optional', 'reason-required', 'discount']) {
    await page.getByTestId(question).click();
    // The focus may be on the dialog itself or on something in it. Keys sent before that would go
    // to the page behind.
    await dialog
      .locator(':focus')
      .or(dialog.and(page.locator(':focus')))
      .first()
      .waitFor();
    const before = await typed();
    await scan(page, '6130001234567', 'CAB USB');
    expect(await typed()).toEqual(before);
    await page.keyboard.press('Escape');
    await dialog.waitFor({ state: 'detached' });
    // Escape gives undefined or false, depending on the question. Any other answer would have come
    // from the scan.
    expect(await page.getByTestId('answer').textContent()).toMatch(/undefined|false/);
  }
  // A blank in a code presses no button.
  await page.getByTestId('confirm').focus();
  await scan(page, 'CAB USB');
  expect(await dialog.count()).toBe(0);

  // People can be fast, too.
  await page.getByTestId('reason-required').click();
  const reason = dialog.getByRole('textbox');
  await reason.pressSequentially('Trop cher');
  await page.waitForTimeout(50);
  await page.keyboard.press('Enter');
  await dialog.waitFor({ state: 'detached' });
  expect(await page.getByTestId('answer').textContent()).toBe('"Trop cher"');
});
