import { expect, it } from 'vitest';
import { axeFaults } from '../scripts/windows/axe-faults.mjs';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open } from './steps.ts';
import { takeIn } from './take-in.ts';

const paths = ['/', '/cases', '/customers', '/parts', '/sales', '/payments', '/cash-register', '/cases/new'];

it.skipIf(!hasBrowser)('leaves nobody out on its main pages, on a phone and a desktop', async () => {
  const page = await newDevice(undefined, { width: 390 });
  await takeIn(page);
  const faults: string[] = [];
  for (const width of [390, 1280]) {
    await page.setViewportSize({ width, height: 800 });
    for (const path of paths) {
      await open(page, path);
      await page.locator('main:visible').first().waitFor();
      // What only screen readers find must not lie below the window, which would then scroll away with its bars.
      const hasMoreBelow = await page
        .locator('main:visible')
        .first()
        .evaluate((main) => main.scrollHeight > main.clientHeight + 1);
      if (hasMoreBelow) faults.push(`${path} at ${width}: scrolls as a whole`);
      for (const fault of await axeFaults(page)) faults.push(`${path} at ${width}: ${fault}`);
    }
  }
  expect(faults).toEqual([]);

  // Whoever chooses a page with the keyboard goes on in the page, and not through the rest of the navigation.
  await open(page, '/');
  // The page takes the focus as it appears.
  await page.locator('main:visible').waitFor();
  await page.getByRole('navigation').getByRole('button', { name: 'Clients' }).press('Enter');
  await page.locator('main[aria-label=Clients]:focus').waitFor();
});
