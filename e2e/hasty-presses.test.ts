import type { CDPSession, Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';

const nothing = { step: 0, page: 0, owed: 500_000, pieces: 0, invitations: 0, isDeleted: false };
const done = async (page: Page) => JSON.parse(await page.getByTestId('done').innerText());

interface Place {
  readonly x: number;
  readonly y: number;
}

/** One press, at a moment in seconds that the machine's load does not change. */
const hands: Record<string, (input: CDPSession, place: Place, timestamp: number) => Promise<unknown>> = {
  async key(input, _place, timestamp) {
    const enter = { key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 13, timestamp };
    await input.send('Input.dispatchKeyEvent', { type: 'keyDown', text: '\r', ...enter });
    await input.send('Input.dispatchKeyEvent', { type: 'keyUp', ...enter });
  },
  async mouse(input, place, timestamp) {
    const click = { ...place, button: 'left', clickCount: 1, timestamp } as const;
    await input.send('Input.dispatchMouseEvent', { type: 'mousePressed', ...click });
    await input.send('Input.dispatchMouseEvent', { type: 'mouseReleased', ...click });
  },
  async finger(input, place, timestamp) {
    await input.send('Emulation.setTouchEmulationEnabled', { enabled: true });
    await input.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [place], timestamp });
    await input.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [], timestamp });
  },
};

/** Presses a button several times, as people do who don't look what it has become. */
async function press(
  page: Page,
  hand: string,
  testId: string,
  { times, apart }: { times: number; apart: number },
) {
  const button = page.getByTestId(testId);
  await button.focus();
  const { x, y, width, height } = (await button.boundingBox())!;
  const input = await page.context().newCDPSession(page);
  const start = Date.now();
  for (let nth = 0; nth < times; nth++) {
    await hands[hand]!(
      input,
      { x: x + width / 2 + nth * 3, y: y + height / 2 },
      (start + nth * apart) / 1000,
    );
    await page.waitForTimeout(Math.max(0, start + (nth + 1) * apart - Date.now()));
  }
  await input.detach();
}

it.skipIf(!hasBrowser)('does once what is pressed in a hurry, and all that is meant', async () => {
  const page = await openGallery('meant-presses');
  let step = 0;
  for (const hand of Object.keys(hands)) {
    for (const apart of [100, 500, 900]) {
      await press(page, hand, 'next', { times: 3, apart });
      expect(await done(page), `${hand}, ${apart} ms apart`).toEqual({ ...nothing, step: ++step });
      await page.waitForTimeout(1100);
    }
  }

  // Whoever scrolls in between aims at what comes up.
  await press(page, 'mouse', 'next', { times: 1, apart: 800 });
  await page.mouse.wheel(0, 10);
  await press(page, 'mouse', 'next', { times: 1, apart: 1100 });
  step += 2;
  expect(await done(page)).toEqual({ ...nothing, step });

  // Who knows a form by heart goes on without waiting, but not by a double click.
  let formPage = 0;
  for (const hand of Object.keys(hands)) {
    for (const [apart, pages] of [
      [120, 1],
      [700, 2],
    ] as const) {
      await press(page, hand, 'go-on', { times: 2, apart });
      formPage += pages;
      expect(await done(page), `${hand}, ${apart} ms apart`).toEqual({ ...nothing, step, page: formPage });
      await page.waitForTimeout(1100);
    }
  }
  const gone = { ...nothing, step, page: formPage };

  // What stays as it is counts each time.
  for (const hand of Object.keys(hands)) await press(page, hand, 'more', { times: 5, apart: 90 });
  expect(await done(page)).toEqual({ ...gone, pieces: 15 });

  // What takes the place of a busy button can be pressed once somebody has read it.
  await page.getByTestId('save').click();
  await page.getByTestId('close').click({ timeout: 20_000 });
  await page.getByTestId('close').waitFor({ state: 'detached' });

  // What takes a moment is not done again meanwhile.
  await press(page, 'key', 'invite', { times: 3, apart: 100 });
  await page.waitForTimeout(1500);
  expect(await done(page)).toEqual({ ...gone, pieces: 15, invitations: 1 });
  gone.invitations = 1;

  // A key that is held presses once, and confirms nothing that can't be taken back.
  await page.getByTestId('delete').focus();
  for (let repeat = 0; repeat < 30; repeat++) await page.keyboard.down('Enter');
  await page.keyboard.up('Enter');
  await press(page, 'key', 'edit-reason', { times: 3, apart: 1100 });
  expect(await done(page)).toEqual({ ...gone, pieces: 15 });
  await page.keyboard.press('Escape');
  await page.getByTestId('edit-reason').waitFor({ state: 'detached' });

  // Somebody pays 2,000 of 5,000 DA. Neither hasty nor later keys book the rest, as nobody has typed that.
  await page.getByTestId('pay').click();
  await page.getByTestId('amount').fill('2000');
  await press(page, 'key', 'amount', { times: 3, apart: 700 });
  await page.waitForTimeout(1100);
  for (let later = 0; later < 2; later++) {
    await page.keyboard.press('Enter');
    await page.waitForTimeout(1100);
  }
  expect(await done(page)).toEqual({ ...gone, pieces: 15, owed: 300_000 });
  await page.getByTestId('amount').press('Control+Enter');
  await expect.poll(() => done(page)).toEqual({ ...gone, pieces: 15, owed: 0 });

  // On a phone, what a form asks while it saves is answered where it was saved, and the form waits for that.
  await page.setViewportSize({ width: 390, height: 800 });
  await page.getByTestId('pay').click();
  await page.getByTestId('amount').fill('100');
  for (const title of [/^Encaisser$/, /plus que le reste/]) {
    const dialog = page.getByRole('dialog').filter({ has: page.getByRole('heading', { name: title }) });
    await dialog.getByRole('button', { name: 'Encaisser' }).click();
  }
  await expect.poll(() => done(page)).toEqual({ ...gone, pieces: 15, owed: -10_000 });
});
