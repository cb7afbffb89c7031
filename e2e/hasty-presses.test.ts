import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';

const nothing = { step: 0, owed: 500_000, pieces: 0, isDeleted: false };
const done = async (page: Page) => JSON.parse(await page.getByTestId('done').innerText());
const wait = (page: Page, time: number) => page.waitForTimeout(time);

/** Presses a button several times as people do, who don't look what it has become. */
const hands = {
  async key(page: Page, testId: string, times: number, apart: number) {
    await page.getByTestId(testId).focus();
    for (let press = 0; press < times; press++) {
      await page.keyboard.press('Enter');
      await wait(page, apart);
    }
  },
  async mouse(page: Page, testId: string, times: number, apart: number) {
    const { x, y } = await middleOf(page, testId);
    for (let press = 0; press < times; press++) {
      await page.mouse.click(x, y);
      await wait(page, apart);
    }
  },
  async finger(page: Page, testId: string, times: number, apart: number) {
    const { x, y } = await middleOf(page, testId);
    const screen = await page.context().newCDPSession(page);
    await screen.send('Emulation.setTouchEmulationEnabled', { enabled: true });
    for (let press = 0; press < times; press++) {
      const touchPoints = [{ x: x + press * 4, y }];
      await screen.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
      await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
      await wait(page, apart);
    }
  },
};

async function middleOf(page: Page, testId: string) {
  const { x, y, width, height } = (await page.getByTestId(testId).boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}

it.skipIf(!hasBrowser)('does once what is pressed in a hurry, and all that is meant', async () => {
  const page = await openGallery('meant-presses');
  let step = 0;
  for (const [hand, press] of Object.entries(hands)) {
    for (const apart of [100, 500, 850]) {
      await press(page, 'next', 3, apart);
      expect(await done(page), `${hand}, ${apart} ms apart`).toEqual({ ...nothing, step: ++step });
      await wait(page, 1000);
    }
  }

  // A quantity stays one, however fast.
  let pieces = 0;
  for (const press of Object.values(hands)) {
    await press(page, 'more', 5, 90);
    pieces += 5;
  }
  expect(await done(page)).toEqual({ ...nothing, step, pieces });

  // A key that is held presses once, and confirms nothing.
  await page.getByTestId('delete').focus();
  for (let repeat = 0; repeat < 30; repeat++) await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await hands.key(page, 'edit-reason', 3, 1100);
  expect(await done(page)).toEqual({ ...nothing, step, pieces });
  await page.keyboard.press('Escape');
  await page.getByTestId('edit-reason').waitFor({ state: 'detached' });

  // Of 5,000 DA, somebody pays 2,000. The rest is not booked by the same key.
  await page.getByTestId('pay').click();
  await page.getByTestId('amount').fill('2000');
  for (let press = 0; press < 4; press++) {
    await page.keyboard.press('Enter');
    await wait(page, 700);
  }
  await wait(page, 1000);
  await page.keyboard.press('Enter');
  expect(await done(page)).toEqual({ ...nothing, step, pieces, owed: 300_000 });
  await page.getByTestId('amount').waitFor();
  await page.keyboard.press('Control+Enter');
  await expect.poll(() => done(page)).toEqual({ ...nothing, step, pieces, owed: 0 });
});
