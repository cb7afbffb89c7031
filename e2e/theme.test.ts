/*
 * Checks theme and layout on gallery pages by what the browser itself reports: the root element's
 * attribute, computed colours and measured boxes. Each test opens a page of its own, so none
 * relies on another.
 */
import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';

it.skipIf(!hasBrowser)('shows the theme chosen last, however soon after another', async () => {
  const page = await openGallery('theme&theme=light');
  // Both clicks run inside one `evaluate`: a round trip for each would let the browser draw in
  // between.
  const shown = await page.getByRole('button', { name: 'Sombre' }).evaluate(async (dark: HTMLElement) => {
    const light = dark.previousElementSibling as HTMLElement;
    dark.click();
    await undefined; // The app has answered, the browser has not drawn.
    light.click();
    await undefined;
    // It begins once those before it have changed what they change.
    await document.startViewTransition(() => {}).updateCallbackDone;
    return [light.textContent, document.documentElement.dataset.theme];
  });
  expect(shown).toEqual(['Clair', 'light']);
});

it.skipIf(!hasBrowser)('shows a part of a light page in dark colours, such as the camera', async () => {
  const page = await openGallery('theme&theme=light');
  const colors = await page.evaluate(() => {
    const part = document.createElement('div');
    // The same variable has to resolve twice on one page, to the light value on the body and to
    // the dark one in here.
    part.dataset.theme = 'dark';
    part.style.color = 'var(--text-primary)';
    document.body.append(part);
    return [getComputedStyle(document.body).color, getComputedStyle(part).color];
  });
  expect(colors).toEqual(['rgb(36, 36, 36)', 'rgb(255, 255, 255)']);
});

it.skipIf(!hasBrowser)('lays a page out with larger text as in a smaller window', async () => {
  const page = await openGallery('chips&theme=light');
  const browserSettings = await page.context().newCDPSession(page);
  const linesAt = async (width: number, textSize: number) => {
    await browserSettings.send('Page.setFontSizes', { fontSizes: { standard: textSize, fixed: textSize } });
    await page.setViewportSize({ width, height: 800 });
    const boxes = await page
      .locator('button')
      .evaluateAll((chips) => chips.map((c) => c.getBoundingClientRect()));
    // Dividing by the text size gives both layouts one unit: 64 px at size 32 and 32 px at size 16
    // are both 2.0.
    return boxes.map(({ top, height }) => [top, height].map((length) => (length / textSize).toFixed(1)));
  };
  // 1400 / 32 and 700 / 16 are both 43.75 text sizes, so the chips must wrap at the same places.
  expect(await linesAt(1400, 32)).toEqual(await linesAt(700, 16));
});
