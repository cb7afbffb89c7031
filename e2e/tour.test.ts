/*
 * Walks through the tour bubble by bubble in a narrow window, then signs in on a second app to see
 * that the tour stays away. At each stop the light is measured against the control it belongs to,
 * and the focus is sent round the bubble. The two apps have separate folders and share just the
 * test server, so the second can learn from nowhere else that the tour is done.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { users } from '#core/db/tables/users.ts';
import { testFolder } from '../host/test-host.ts';
import { testShop } from '../server/testing/test-shop.ts';
import { hasBrowser, openInBrowser, runApp } from './run-app.ts';
import { signIn } from './sign-in.ts';
import { pressEnter } from './steps.ts';

it.skipIf(!hasBrowser)('shows an owner around a phone once, in Arabic and by keyboard', async () => {
  const shop = await testShop();
  shop.letTimePass();
  // Without a condition this clears the mark for all users, whoever signs in below.
  await shop.context.database.run(sql`UPDATE ${users} SET tour_completed_at = NULL`);
  const { address } = await runApp(await testFolder(), shop.address);
  const page = await openInBrowser(address, 390);
  await page.getByTestId('auth.welcome.lang.ar').click();
  await signIn(page);

  const bubble = page.getByTestId('tour-bubble');
  const { keyboard } = page;
  for (const [place, message] of [
    ['مسح', 'ابحث أو امسح'],
    ['إصلاح جديد', 'أنشئ إصلاحًا'],
    ['الإصلاحات', 'تابع كل الإصلاحات'],
    ['حالة المزامنة', 'هنا حالة المزامنة'],
    ['المزيد', 'أضف طابعاتك'],
  ] as const) {
    await bubble.getByText(message).waitFor();
    // Whoever turns the phone misses nothing.
    await page.setViewportSize({ width: 800, height: 390 });
    await page.setViewportSize({ width: 390, height: 800 });
    // Polled, because the light may still be on its way after the window has changed its size
    // twice.
    await expect.poll(() => distanceOfLight(page, place), { message: place }).toBeLessThan(4);
    // Round and round, and never out.
    for (const key of ['Tab', 'Tab', 'Tab', 'Shift+Tab', 'Shift+Tab']) {
      await keyboard.press(key);
      expect(await bubble.locator(':focus').count(), key).toBe(1);
    }
    const focused = bubble.locator(':focus');
    // The round above leaves the focus anywhere in the bubble. This loop ends because Tab comes
    // past each control again.
    while ((await focused.getAttribute('data-testid')) !== 'tour-next') await keyboard.press('Tab');
    await pressEnter(focused);
  }
  await bubble.waitFor({ state: 'detached' });

  // Another device of hers asks the server.
  const told = () => shop.requests.includes('PATCH /api/v1/me');
  await expect.poll(told).toBe(true);
  // Requests up to here are the first device's. The search starts at this index and gives -1 until
  // the tablet has asked.
  const asked = shop.requests.length;
  const tablet = await openInBrowser((await runApp(await testFolder(), shop.address)).address, 820);
  await signIn(tablet);
  await expect.poll(() => shop.requests.indexOf('GET /api/v1/me', asked)).toBeGreaterThan(0);
  // `count()` does not wait, so the dashboard must be there before a missing bubble means
  // anything.
  await tablet.getByTestId('dashboard').waitFor();
  expect(await tablet.getByTestId('tour-bubble').count()).toBe(0);
});

/** How far the light is from the middle of the control of that name, in pixels. */
async function distanceOfLight(page: Page, name: string): Promise<number> {
  const control = page.locator(`button[aria-label="${name}"], button:has-text("${name}")`);
  const places = [control.locator('visible=true').last(), page.getByTestId('tour-light')];
  const [wanted, lit] = await Promise.all(places.map((place) => place.boundingBox()));
  // Compares middles, not corners: a light at x 100 that is 40 wide and a control at x 110 that is
  // 20 wide both centre on 120, which is no distance across.
  return Math.hypot(
    lit!.x + lit!.width / 2 - wanted!.x - wanted!.width / 2,
    lit!.y + lit!.height / 2 - wanted!.y - wanted!.height / 2,
  );
}
