/*
 * Checks in a browser when a notice goes, which one shows after another, and where it sits. The
 * tests open the gallery's snack page and take over the browser's clock or add to the page, so
 * that seconds of waiting or a dialog on its way out can be had at will. The second test holds the
 * clock still, and from then on timers fire when the test runs it on.
 */
import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';

it.skipIf(!hasBrowser)(
  'ends a notice under a pointer that rests there, unless it is on its button',
  async () => {
    const page = await openGallery('snack');
    const notice = page.getByText('PAY-000412');
    const show = () => page.getByRole('button', { name: 'Encaisser' }).click();
    await page.clock.install();

    await show();
    // Both halves hover and let 5 seconds pass: on the text the notice has to go, on its button it
    // has to stay.
    await notice.hover();
    await page.clock.runFor(5000);
    await notice.waitFor({ state: 'detached', timeout: 20_000 });

    await show();
    await page.getByRole('button', { name: 'Imprimer le reçu' }).hover();
    await page.clock.runFor(5000);
    expect(await notice.isVisible()).toBe(true);
  },
);

it.skipIf(!hasBrowser)('shows a notice that was put away no more when the next one comes', async () => {
  const page = await openGallery('snack');
  const notices = page.getByRole('region', { name: 'Notifications' });
  await page.clock.install();
  // Pausing needs a moment that is still ahead, hence the added minute.
  await page.clock.pauseAt(Date.now() + 60_000);
  await page.getByRole('button', { name: 'Encaisser' }).click();
  const close = notices.getByRole('button', { name: 'Fermer' });
  await letAppear(close);
  await close.click();
  await page.getByRole('button', { name: 'Déplacer' }).click();
  await page.clock.runFor(100);
  // It is still on its way out.
  expect(await notices.locator('[role=dialog]:not([data-ending-style])').count()).toBe(0);
  await letAppear(notices.getByText('Le déplacement a échoué'));
});

it.skipIf(!hasBrowser)(
  'shows a notice at once where it stays when the dialog before it has closed',
  async () => {
    const page = await openGallery('snack');
    await page.evaluate(() => {
      // A bar at the bottom edge that carries the mark of something closing: the notice must not
      // make room for it.
      const closing =
        '<footer data-ending-style style="position: fixed; inset: auto 0 0"><button>OK</button></footer>';
      document.body.insertAdjacentHTML('beforeend', closing);
    });
    await page.getByRole('button', { name: 'Encaisser' }).click();
    const notices = page.getByRole('region', { name: 'Notifications' });
    await notices.getByText('PAY-000412').waitFor();
    // 16 pixels from the bottom of the window, so the footer has not lifted it.
    expect(await notices.evaluate((bar) => innerHeight - bar.getBoundingClientRect().bottom)).toBe(16);
  },
);

/** Lets the page's stopped clock go on until this is there: the app may set its timer only after the press has been sent. */
const letAppear = (shown: Locator) =>
  expect
    .poll(async () => {
      await shown.page().clock.runFor(100);
      return shown.isVisible();
    })
    .toBe(true);
