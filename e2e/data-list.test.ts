import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';
import { pressEnter } from './steps.ts';

it.skipIf(!hasBrowser)('keeps its place in 5000 rows, and gives each of them to the keyboard', async () => {
  const page = await openGallery('data-list');
  const list = page.getByTestId('tvx-data-list.table').last();
  const row = (number: number) => list.getByTestId(`tvx-data-list.row.repair-${number}`);
  const placeOf = async (number: number) => (await row(number).boundingBox())?.y;
  const add = page.getByTestId('add');

  // A new row shows at the top, and moves nothing for somebody who reads further down.
  await add.click();
  await row(5001).waitFor();
  await list.evaluate((element) => element.scrollTo(0, 100_000));
  await row(2915).waitFor();
  const place = await placeOf(2915);
  await add.click();
  await add.click();
  expect(await placeOf(2915)).toBe(place);

  await row(2915).focus();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press(' ');
  await page.keyboard.press('End');
  await expect.poll(() => row(1).evaluate((last) => last === document.activeElement)).toBe(true);
  await page.keyboard.press('Home');
  await page.keyboard.press('ArrowDown');
  await pressEnter(row(5002));
  expect(await row(5002).getAttribute('aria-current')).toBe('true');

  // Whoever removes a row is at the next one, and Tab closes a menu.
  await row(5001).click({ button: 'right' });
  await page.getByTestId('remove').click();
  await expect.poll(() => row(5000).evaluate((next) => next === document.activeElement)).toBe(true);
  await row(5000).click({ button: 'right' });
  await page.locator('[role=menu]:focus-within').waitFor();
  await page.keyboard.press('Tab');
  await page.getByTestId('remove').waitFor({ state: 'hidden' });

  // Sorting starts at the top again, and keeps the selection.
  await list.getByTestId('tvx-data-list.header.reference').click();
  await row(1).waitFor();
  await list.evaluate((element) => element.scrollTo(0, 2913 * 48));
  expect(await row(2914).getAttribute('aria-selected')).toBe('true');

  // On a phone that is turned, the cards begin with the same row.
  await page.setViewportSize({ width: 390, height: 844 });
  await page.getByTestId('tvx-data-list.card.repair-2914').waitFor();

  // A finger selects the card it rests on, though another one comes in above it meanwhile.
  await page.reload();
  const held = page.getByTestId('tvx-data-list.card.repair-5000');
  await held.scrollIntoViewIfNeeded();
  const { x, y } = (await held.boundingBox())!;
  const touch = await page.context().newCDPSession(page);
  await touch.send('Input.dispatchTouchEvent', {
    type: 'touchStart',
    touchPoints: [{ x: x + 20, y: y + 20 }],
  });
  await add.dispatchEvent('click');
  await expect.poll(() => held.getByRole('button').getAttribute('aria-pressed')).toBe('true');
});

it.skipIf(!hasBrowser)('begins at its top when another filter is chosen', async () => {
  const page = await openGallery('list-page');
  const list = page.getByTestId('tvx-data-list.table').first();
  await list.evaluate((element) => element.scrollTo(0, 2000));
  await page.getByTestId('tvx-filter.owing').first().click();
  await expect.poll(() => list.evaluate(({ scrollTop }) => scrollTop)).toBe(0);
});

it.skipIf(!hasBrowser)('says how much of a list it shows, and shows more of it on request', async () => {
  const page = await openGallery('list/rest');
  const extent = (shown: number) => page.getByText(new RegExp(`\\b${shown}\\D+312`));
  // Below the rows of a section, and below those of a list.
  for (const first of [3, 4]) {
    await extent(first).locator('..').getByRole('button').click();
    await extent(first + 100).waitFor();
  }
});

it.skipIf(!hasBrowser)('shows amounts, dates and references whole', async () => {
  // Elsewhere than in tests, letters are not whole pixels wide.
  const page = await openGallery('data-list', ['--font-render-hinting=none']);
  const cells = page.getByRole('gridcell').filter({ hasText: /DA|\/2026|MNT-/ });
  await cells.first().waitFor();
  const cutOff = () =>
    cells.evaluateAll((all: HTMLElement[]) =>
      all.flatMap((cell) => {
        const text = document.createRange();
        text.selectNodeContents(cell);
        const room = cell.getBoundingClientRect().width - cell.offsetWidth + cell.clientWidth;
        return text.getBoundingClientRect().width > room + 0.05 ? cell.textContent : [];
      }),
    );
  await expect.poll(cutOff).toEqual([]);
});
