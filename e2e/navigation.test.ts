import type { Locator } from 'playwright-core';
import { expect, it } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { sampleStaff } from '../server/sample/sample-shops.ts';
import { hasBrowser, openInBrowser, runApp } from './run-app.ts';
import { signIn } from './sign-in.ts';
import { open, press, pressEnter, scan } from './steps.ts';

it.skipIf(!hasBrowser)('follows the history, and brings every page back as it was left', async () => {
  const { address } = await runApp(await testFolder());
  const page = await openInBrowser(address);
  const isAt = (path: string) => page.waitForURL((url) => url.pathname + url.search === path);
  const menu = page.getByRole('navigation');
  await signIn(page);

  // A tablet that is turned has the other navigation at once, each time.
  const topRow = page.getByTestId('shell.top_row');
  for (const [width, state] of [
    [390, 'detached'],
    [1280, 'visible'],
  ] as const) {
    await page.setViewportSize({ width, height: 800 });
    await topRow.waitFor({ state });
  }

  // Whoever asks for the search types at once, each time.
  for (const key of ['F2', '/', 'F2']) {
    await menu.getByRole('button', { name: 'Clients' }).click();
    // Keys that follow each other faster come from a scanner.
    await page.waitForTimeout(100);
    await page.keyboard.press(key);
    await page.locator('[data-testid="scan-search.field"]:focus').waitFor();
    await page.keyboard.press('n');
    expect(new URL(page.url()).pathname).toBe('/scan');
  }

  // Also while another page is on its way, and the search still in sight.
  const path = await menu.getByRole('button', { name: 'Clients' }).evaluate((clients: HTMLElement) => {
    clients.click();
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'F2', bubbles: true }));
    return location.pathname;
  });
  expect(path).toBe('/scan');

  // A menu goes with its page, even when a code leads to another.
  await menu.getByRole('button', { name: 'Clients' }).click();
  await press(page, 'users.account.menu');
  await scan(page, 'MNT-000001');
  await page.waitForURL('**/scan?*');
  await page.getByRole('menu').waitFor({ state: 'detached' });
  await menu.getByRole('button', { name: 'Tableau de bord' }).click();

  // The last page stays in sight until a new one is loaded.
  const emptyFrames = page.evaluate(async () => {
    const titles = document.getElementsByTagName('h1');
    const shownTitle = () => [...titles].find((title) => title.checkVisibility());
    const last = shownTitle();
    let empty = 0;
    while (!shownTitle() || shownTitle() === last) {
      if (!shownTitle()) empty++;
      await new Promise(requestAnimationFrame);
    }
    return empty;
  });
  await menu.getByRole('button', { name: 'Réparations' }).click();
  expect(await emptyFrames).toBe(0);

  // Whoever opens a repair and presses the navigation at once gets what they pressed last.
  await page.getByRole('button', { name: 'Charger un exemple' }).click();
  const repair = page.locator('[data-testid^="tvx-data-list.row."]').first();
  await repair.click();
  await page.getByTestId('case-detail').waitFor();
  await page.goBack();
  // By then its data have to be read anew.
  await page.waitForTimeout(600);
  const dashboard = await menu.getByRole('button', { name: 'Tableau de bord' }).elementHandle();
  await repair.evaluate((row: HTMLElement, elsewhere) => {
    row.click();
    setTimeout(() => (elsewhere as HTMLElement).click());
  }, dashboard);
  await isAt('/');
  await menu.getByRole('button', { name: 'Réparations' }).click();
  await press(page, 'tvx_page.back');
  await menu.getByRole('button', { name: 'Tableau de bord' }).click();

  // The ring around a row with the focus reaches over its card.
  const row = page.getByTestId('dashboard-collected');
  const { x, y, height: rowHeight } = (await row.boundingBox())!;
  const besideCard = { clip: { x: x - 4, y: y + rowHeight / 2, width: 2, height: 2 } };
  const withoutRing = await page.screenshot(besideCard);
  await row.press('Shift');
  expect(withoutRing.equals(await page.screenshot(besideCard))).toBe(false);

  // What a tile leads to is filtered for that visit only.
  const filter = page.getByTestId('tvx-filter.pending').locator('visible=true');
  await press(page, 'dashboard-counter-pending');
  await expect.poll(() => filter.getAttribute('aria-pressed')).toBe('true');
  await menu.getByRole('button', { name: 'Clients' }).click();
  await menu.getByRole('button', { name: 'Réparations' }).click();
  await expect.poll(() => filter.getAttribute('aria-pressed')).toBe('false');
  await menu.getByRole('button', { name: 'Tableau de bord' }).click();

  // A search is still there after a form that covered it.
  await menu.getByRole('button', { name: 'Clients' }).click();
  const search = page.getByTestId('customers-search').locator('input');
  await search.fill('Amine');
  await page.getByTestId('customers-no-results').waitFor();
  await press(page, 'customers-new');
  // By then, nothing would keep it by itself.
  await page.waitForTimeout(600);
  await press(page, 'tvx_page.back');
  expect(await search.inputValue()).toBe('Amine');
  await menu.getByRole('button', { name: 'Tableau de bord' }).click();

  // Where the sections have no room beside a page, they come first.
  await page.setViewportSize({ width: 1100, height: 800 });
  await menu.getByRole('button', { name: 'Paramètres' }).click();
  await press(page, 'settings-section-language');
  await isAt('/settings/language');
  await press(page, 'tvx_page.back');
  await isAt('/settings');
  await page.setViewportSize({ width: 1280, height: 800 });

  // What is typed stays where its page stays open, and is not lost to another page without a question.
  await open(page, '/settings/printers/new');
  const printer = page.getByTestId('printer-name');
  await printer.fill('Comptoir');
  await menu.getByRole('button', { name: 'Clients' }).click();
  await isAt('/customers');
  await menu.getByRole('button', { name: 'Paramètres' }).click();
  const reload = page.waitForEvent('dialog');
  await page.evaluate(() => void setTimeout(() => location.reload()));
  await (await reload).dismiss();
  await press(page, 'settings-section-language');
  await page.getByRole('dialog').getByRole('button', { name: 'Annuler' }).click();
  expect(await printer.inputValue()).toBe('Comptoir');
  await press(page, 'settings-section-language');
  await page.getByRole('dialog').getByRole('button', { name: 'Quitter' }).click();
  await isAt('/settings/language');
  await menu.getByRole('button', { name: 'Tableau de bord' }).click();

  // Who counts the drawer and looks something up meanwhile sees what would be lost before it is.
  await open(page, '/cash-register');
  await press(page, 'cash-open-submit');
  const notes = page.getByTestId('cash-count-200000');
  await notes.fill('3');
  await menu.getByRole('button', { name: 'Tableau de bord' }).click();
  await press(page, 'dashboard-collected');
  await isAt('/cash-register');
  await page.getByRole('dialog').getByRole('button', { name: 'Annuler' }).click();
  expect(await notes.inputValue()).toBe('3');
  await menu.getByRole('button', { name: 'Tableau de bord' }).click();
  await press(page, 'dashboard-collected');
  await page.getByRole('dialog').getByRole('button', { name: 'Quitter' }).click();
  await isAt('/payments');
  await page.goBack();
  await isAt('/');

  // A link into the app has the pages that lead there below it.
  await page.goto(new URL(`/users/${sampleStaff.technician.id}`, address).href);
  await press(page, 'tvx_page.back');
  await isAt('/users');
  await press(page, 'staff-roles');
  await isAt('/users/roles');

  // So low that the page scrolls.
  await page.setViewportSize({ width: 1280, height: 200 });
  const content = page.getByTestId('roles-perm-roles.manage');
  const height = async () => (await content.boundingBox())?.y;
  const unscrolled = await height();
  await content.scrollIntoViewIfNeeded();
  const scrolled = await height();
  expect(scrolled).not.toBe(unscrolled);

  await menu.getByRole('button', { name: 'Réparations' }).click();
  await isAt('/cases');
  await page.keyboard.press('n');
  await isAt('/cases/new');
  await page.goBack();
  await isAt('/cases');
  await page.goBack();
  await isAt('/users/roles');
  expect(await height()).toBeCloseTo(scrolled!, 1);

  // Back closes what is open before it leaves the page.
  await page.keyboard.press('?');
  const help = page.getByTestId('shortcuts.dialog');
  await help.waitFor();
  await page.goBack();
  await help.waitFor({ state: 'detached' });
  await isAt('/users/roles');

  await page.goForward();
  await isAt('/cases');

  // Dialogs and pages that close leave the keyboard where it was, or to the page.
  const hasFocus = (element: Locator) => element.evaluate((button) => button === document.activeElement);
  await page.locator(':focus').blur();
  await page.keyboard.press('?');
  await help.press('Escape');
  await page.locator('main:focus').waitFor();
  await pressEnter(page.getByTestId('users.account.menu'));
  await pressEnter(page.getByTestId('users.account.profile'));
  await isAt('/me');
  const choosePin = page.getByTestId('users.profile.pin').getByRole('button');
  await pressEnter(choosePin);
  await page.getByTestId('users.profile.pin.new').press('Escape');
  await expect.poll(() => hasFocus(choosePin)).toBe(true);
  const devices = page.getByTestId('users.profile.devices');
  await devices.press('Enter');
  await isAt('/me/devices');
  await page.goBack();
  await expect.poll(() => hasFocus(devices)).toBe(true);

  // A page that was loaded again still lies on the one it was opened from.
  await page.reload();
  await press(page, 'tvx_page.back');
  await isAt('/cases');

  await page.reload();
  await menu.waitFor();
  await page.goBack();
  await isAt('/users/roles');
  await page.goBack();
  await isAt('/users');

  // From its first page back leaves the app: here, for what the tab showed before.
  await page.goBack();
  await isAt('/');
});
