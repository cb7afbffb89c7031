/*
 * Takes repairs in on one device while the shop's server is stopped, then starts the server again
 * and expects the whole repair on both devices. The loop does this twice with the roles swapped,
 * so that the phone and the desktop each work once without the server. Within a round the order is
 * fixed: the server closes, one device takes in, finds and diagnoses, the server returns, that
 * device synchronises, and only then does the other. The reference finds the repair in lists and
 * on the board, and the id opens it on the other device.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { sampleStaff } from '../server/sample/sample-shops.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice, synchronise } from './shop-device.ts';
import { closeNotice, open, press, scan } from './steps.ts';

/**
 * findByAll expects a single hit for each of these values, so they must differ from each other and
 * from what the shop's history holds.
 */
const zoubida = { name: 'Zoubida Aït-Kaci', phone: '0779 91 28 37', imei: '490154203237518' };
const mohand = { name: 'Mohand Ould-Slimane', phone: '0561 83 72 94', imei: '356938035643809' };

type Customer = typeof zoubida;

it.skipIf(!hasBrowser)(
  'takes devices in without the server, and shows them to the whole shop after',
  // Two devices copy a shop's whole year first.
  { timeout: 900_000 },
  async () => {
    const folder = await testFolder();
    // The variable is given a new server in each round. The cleanup reads it when the test ends,
    // and so closes the one started last.
    let server = await startShopServer({ folder, port: 0, hasHistory: true });
    // It may have ended already, where the test does.
    onTestFinished(() => server.close().catch(() => {}));
    const { address } = server;
    const [phone, desktop] = await Promise.all([
      newDevice(address, { width: 390 }),
      newDevice(address, { width: 1280 }),
    ]);
    // Both devices must have their list before the first round stops the server.
    await Promise.all([phone, desktop].map(openRepairs));

    for (const [here, there, customer] of [
      [phone, desktop, zoubida],
      [desktop, phone, mohand],
    ] as const) {
      await server.close();
      const { id, reference } = await takeIn(here, customer);
      await findByAll(here, reference, customer);
      await showBoard(here);
      await (await onBoard(here, reference, 'pending')).click();
      // Without the server, the unlock code can only be shown as pending; expectWhole reveals it
      // after the synchronisation.
      await here.getByTestId('case-item-1-secret-pending').waitFor();
      await diagnose(here);
      await here.goBack();
      // The diagnosis has to move the card from "pending" to "inspected" while the server is still
      // away.
      const inspected = await onBoard(here, reference, 'inspected');

      // The same folder brings back the shop's data, and the same port keeps the address that both
      // devices have open.
      server = await startShopServer({ folder, port: Number(new URL(address).port) });
      await synchronise(here);
      await openCard(here, inspected);
      // These are the dots that takeIn presses, in their order.
      await expectWhole(here, customer, '1 → 2 → 5 → 8');
      // The other device synchronises after this, so it has to show the corrected code and not the
      // pattern.
      await correctCode(here, '2580');
      await synchronise(there);
      await open(there, `/cases/${id}`);
      await expectWhole(there, customer, '2580');
      // In the next round this device takes in, and takeIn starts from the list.
      await open(there, '/cases');
    }
    await staysInSight(phone, zoubida.phone);
  },
);

/** Presses the label, as people do, once it takes presses: the word that the connection is lost has perhaps just moved it. */
const showBoard = (page: Page) =>
  page
    .locator('label')
    .filter({ has: page.getByTestId('cases-layout-board') })
    .click();

/** A phone's board shows one status at a time, and does not leave it when more is listed. */
async function staysInSight(page: Page, text: string): Promise<void> {
  const search = page.getByTestId('cases-search').getByTestId('scan-search.field');
  const inspected = page.getByTestId('case-board-list-inspected');
  const cards = inspected.getByRole('button');
  // The phone number narrows the board to one inspected card. Without it both rounds' repairs are
  // listed again, hence more than one card, and the same list must still be the visible one.
  await search.fill(text);
  await showBoard(page);
  await expect.poll(() => cards.count()).toBe(1);
  await search.fill('');
  await expect.poll(() => cards.count()).toBeGreaterThan(1);
  expect(await inspected.isVisible()).toBe(true);
}

/** What arrives meanwhile can move a card away from under the finger. */
async function openCard(page: Page, card: Locator): Promise<void> {
  // Matches the address of one repair but not the list at /cases.
  const ofRepair = /\/cases\/[^/]+$/;
  // Short limits let a press that missed end soon, so that it can be tried again.
  const tryOnce = async () => {
    await card.click({ timeout: 5000 });
    await page.waitForURL(ofRepair, { timeout: 5000 });
  };
  // A failed try gives the current address too instead of an error, so polling goes on. A page
  // that opened just after the limit still counts.
  await expect
    .poll(() =>
      tryOnce().then(
        () => page.url(),
        () => page.url(),
      ),
    )
    .toMatch(ofRepair);
}

async function openRepairs(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Réparations' }).click();
  await page.getByTestId('cases-list').waitFor();
}

/** Two devices of a new customer, one with a photo and its unlock pattern; they leave a deposit of 2,000 DA. */
async function takeIn(
  page: Page,
  { name, phone, imei }: Customer,
): Promise<{ id: string; reference: string }> {
  await page.getByTestId('cases-new').click();
  await page.getByTestId('intake-phone').fill(phone);
  await page.getByTestId('intake-name').fill(name);
  // Reloading before the draft is saved would lose what was typed.
  await page.getByTestId('intake-draft-saved').waitFor();
  await page.reload();
  expect(await page.getByTestId('intake-name').inputValue()).toBe(name);
  await closeNotice(page);
  await goOn(page);

  await page.getByTestId('intake-item-0-model').fill('Galaxy A54');
  const serial = page.getByTestId('intake-item-0-serial');
  await serial.focus();
  // Nobody heard the first time.
  await scan(page, imei, imei);
  // Two scans must leave the 15 digits once, not 30 in a row.
  expect(await serial.inputValue()).toBe(imei);
  await page.getByRole('button', { name: 'Écran cassé' }).click();
  await page.getByTestId('intake-item-0-secret-type-pattern').click();
  for (const dot of [1, 2, 5, 8]) await page.getByTestId(`intake-item-0-secret-dot-${dot}`).click();
  await page.getByTestId('intake-item-0-photo-add').click();
  // Waiting starts before the press and is awaited only later, or the file chooser could open
  // unnoticed.
  const asked = page.waitForEvent('filechooser');
  await page.getByTestId('take-photo.choose').click();
  // A picture of the page itself serves as the photo.
  const buffer = await page.screenshot();
  await (await asked).setFiles({ name: 'a54.png', mimeType: 'image/png', buffer });
  await page.getByTestId('intake-item-0-photo-0').waitFor();

  await page.getByTestId('intake-add-item').click();
  await page.getByTestId('intake-item-1-problem').fill('Ne charge plus');
  await goOn(page);
  await page.getByTestId('intake-deposit').fill('2000');
  await page.getByTestId('intake-notes').fill('Garder les données');
  // One repair, however often it is pressed.
  await page.getByTestId('intake-submit').dblclick();
  const title = await page.getByTestId('intake-success-title').textContent();
  // The address of the success page ends with the id of the new repair.
  const id = new URL(page.url()).pathname.split('/').at(-1)!;
  // Nobody comes back to what was created.
  await page.getByTestId('intake-success-open').click();
  await page.getByTestId('case-detail').waitFor();
  await page.goBack();
  await page.waitForURL((url) => url.pathname === '/cases');
  // The title has words around the reference; only "MNT-" and the digits and hyphens after it are
  // kept. A title without one fails here.
  return { id, reference: /MNT-[\d-]+/.exec(title ?? '')![0] };
}

/** A phone asks step by step. */
async function goOn(page: Page): Promise<void> {
  const next = page.getByTestId('intake-next');
  // isVisible() answers at once, so a layout without this button simply goes on.
  if (await next.isVisible()) await next.click();
}

async function findByAll(page: Page, reference: string, { name, phone, imei }: Customer): Promise<void> {
  const search = page.getByTestId('cases-search').getByTestId('scan-search.field');
  // The list has rows or cards, depending on the layout.
  const found = page.getByTestId('cases-list').getByTestId(/^tvx-data-list\.(row|card)\./);
  // The name is typed in small letters, so the search must not mind the case.
  for (const text of [reference, phone, name.toLowerCase(), imei]) {
    await search.fill(text);
    // The expected array has one element: a second hit fails as much as none.
    await expect.poll(() => found.allTextContents()).toEqual([expect.stringContaining(reference)]);
  }
  // Text left in the search would go on narrowing what is listed.
  await search.fill('');
}

async function onBoard(page: Page, reference: string, status: string): Promise<Locator> {
  const tab = page.getByTestId(`case-board-tab-${status}`);
  const column = page.getByTestId(`board-column-${status}`);
  // A narrow board has a tab for each status, a wide one has columns. Whichever comes up first
  // tells which layout this is, and only tabs need a press.
  await tab.or(column).waitFor();
  if (await tab.isVisible()) await tab.click();
  const cards = column.or(page.getByTestId(`case-board-list-${status}`)).getByRole('button');
  const card = cards.filter({ hasText: reference });
  await card.waitFor();
  // A locator looks the card up anew at each use, so the caller can keep it while the page is
  // drawn again.
  return card;
}

async function diagnose(page: Page): Promise<void> {
  await press(page, 'case-next');
  for (const device of [1, 2]) {
    await page.getByTestId(`diag-${device}-found`).fill('Connecteur oxydé');
    await page.getByTestId(`diag-${device}-price`).fill('4500');
  }
  await page.getByTestId('diag-save').click();
  // The form disappears once the diagnosis is saved; the caller leaves the page right after.
  await page.getByTestId('diag-save').waitFor({ state: 'detached' });
  await closeNotice(page);
}

/** The repair as it was taken in and diagnosed, with the unlock code that the server keeps. */
async function expectWhole(page: Page, { name }: Customer, unlockCode: string): Promise<void> {
  // The dots in the pattern accept whatever kind of space the amount is written with. Hidden
  // copies of a text don't count.
  for (const text of [name, 'Connecteur oxydé', 'Ne charge plus', 'Garder les données', /2.000.DA/]) {
    await page.getByText(text).locator('visible=true').first().waitFor();
  }
  // Only the first device was given a photo.
  await page.getByTestId('case-item-1').locator('img').waitFor();
  await page.getByTestId('case-item-1-reveal').click();
  await page.getByTestId('auth.proof.password').fill(sampleStaff.owner.password);
  await page.getByTestId('auth.proof.submit').click();
  const code = page.getByTestId('secret-value');
  expect(await code.textContent()).toBe(unlockCode);
  // It hides by itself only after a while.
  await page.keyboard.press('Escape');
  await code.waitFor({ state: 'detached' });
}

async function correctCode(page: Page, pin: string): Promise<void> {
  await page.getByTestId('case-item-1-replace-secret').click();
  await page.getByTestId('secret-retype-value').fill(pin);
  await press(page, 'secret-retype-save');
  // The caller turns to the other device next, so the dialog has to be done first.
  await page.getByTestId('secret-retype-save').waitFor({ state: 'detached' });
}
