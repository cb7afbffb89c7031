/*
 * Plays one repair through with a phone and a desktop. The server is closed once both are signed
 * in and stays so until the device is handed over, so the phone works alone; afterwards the
 * desktop must show the same figures. The helpers are the steps of a repair, and each expects the
 * state that the one before has left. Several end by waiting until their dialog is gone, so that
 * the next can press what lay behind it.
 */
import type { Page } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice, synchronise } from './shop-device.ts';
import { prepareLock } from './sign-in.ts';
import { enterAfterScan, open, press } from './steps.ts';
import { takeIn } from './take-in.ts';

it.skipIf(!hasBrowser)(
  'takes a repair from the counter to its owner without the server, and back under warranty',
  async () => {
    const folder = await testFolder();
    // A second server takes this one's place later. The clean-up reads the variable when the test
    // ends, so it closes whichever was started last.
    let server = await startShopServer({ folder, port: 0 });
    // It may have ended already, where the test does.
    onTestFinished(() => server.close().catch(() => {}));
    const { address } = server;
    const [phone, desktop] = await Promise.all([
      newDevice(address, { width: 390 }),
      newDevice(address, { width: 1280 }),
    ]);

    await server.close();
    const path = await openNewRepair(phone);
    await noteCharger(phone);
    await beginNote(phone, 'Rappeler jeudi');
    await diagnose(phone, '6000');
    await diagnose(phone, '6500', 'case-diagnose'); // thought over before the customer is called
    await callCustomer(phone, { outcome: 'agreed', accepts: true });
    await nextStep(phone, 'Démarrer la réparation');
    await waitForPart(phone, 'Dalle, jeudi');
    await nextStep(phone, 'Reprendre la réparation');
    await nextStep(phone, 'Terminé');
    // It is offered for some seconds only.
    await Promise.all([
      phone.getByTestId('case-message-offer').waitFor(),
      callCustomer(phone, { outcome: 'no_answer' }),
    ]);
    await handOver(phone, '4000');
    // Billed, paid and open: the second diagnosis replaced 6 000 by 6 500, and 6 500 less 4 000
    // leaves 2 500.
    const owed = ['6 500 DA', '4 000 DA', '2 500 DA'];
    await expect.poll(() => amounts(phone)).toEqual(owed);

    // The same folder brings the shop's data back, and the same port keeps the address that both
    // devices already use.
    server = await startShopServer({ folder, port: Number(new URL(address).port) });
    await synchronise(phone);
    await open(desktop, path);
    await expect.poll(() => amounts(desktop)).toEqual(owed);
    await desktop.getByTestId('case-badge-warranty').waitFor();

    await press(phone, 'case-reopen');
    // The item is ticked beforehand, so the repair can be reopened without choosing anything.
    expect(await phone.getByTestId('reopen-item-1').isChecked()).toBe(true);
    await press(phone, 'reopen-submit');
    await phone.getByRole('heading', { name: /-R1$/ }).waitFor();
    await synchronise(phone);
    await desktop.getByRole('main', { name: /-R1$/ }).waitFor();
    // The new cycle under warranty adds nothing to the bill, so the three figures stay.
    await expect.poll(() => amounts(desktop)).toEqual(owed);

    await press(desktop, 'case-tab-timeline');
    await desktop.getByText('Cycle 2 ouvert').waitFor();
    await press(desktop, 'case-cycle-switcher');
    await press(desktop, 'case-cycle-1');
    await desktop
      .getByTestId('case-cycle-payments')
      .getByText(/4.000.DA/)
      .waitFor();

    await open(desktop, '/');
    await press(desktop, 'dashboard-total-due');
    const owing = desktop.getByRole('dialog').getByTestId('dashboard-repairs');
    await owing.getByText(/MNT-/).first().click();
    // The repair was opened from the list of debts, so going back must show that list again and
    // not the bare dashboard.
    await press(desktop, 'tvx_page.back');
    await owing.waitFor();
    // Whoever comes back after the lock finds the dashboard itself.
    await owing.getByText(/MNT-/).first().click();
    await prepareLock(desktop);
    await press(desktop, 'dashboard-total-due');
    await owing.waitFor();
  },
);

/** Leads on with what is usually next. A hasty finger that taps twice means one step all the same. */
async function nextStep(page: Page, label: string): Promise<void> {
  const button = page.getByTestId('case-next').filter({ hasText: label }).locator('visible=true');
  await button.dblclick({ delay: 100 });
  // The label going away shows that the step was taken. Had the second tap counted too, the repair
  // would be one step further and the next helper would not find its button.
  await button.waitFor({ state: 'detached' });
}

/** Returns where the new repair's page is. */
async function openNewRepair(page: Page): Promise<string> {
  await takeIn(page);
  await press(page, 'intake-success-open');
  await page.getByTestId('case-detail').waitFor();
  // Just the path, so that another device can open the page under its own address.
  return new URL(page.url()).pathname;
}

/** Nobody had thought of it at the intake. */
async function noteCharger(page: Page): Promise<void> {
  await press(page, 'case-item-1-menu');
  await press(page, 'case-item-1-edit');
  await press(page, 'intake-item-0-accessory-charger');
  await press(page, 'item-form-save');
  await page.getByTestId('item-form-save').waitFor({ state: 'detached' });
}

/** It waits for its writer while they look something up on another page. */
async function beginNote(page: Page, note: string): Promise<void> {
  await press(page, 'case-tab-notes');
  await page.getByTestId('case-note-input').fill(note);
  // Leaves with the note typed but not added. The page must be gone before going forward, or the
  // text would never have been put to the test.
  await page.goBack();
  await page.getByTestId('case-detail').waitFor({ state: 'detached' });
  await page.goForward();
  await press(page, 'case-tab-notes');
  expect(await page.getByTestId('case-note-input').inputValue()).toBe(note);
  await press(page, 'case-note-add');
  // Goes back to the items, since the notes were opened in their place.
  await press(page, 'case-tab-items');
}

/**
 * The first diagnosis is the usual next step. Once there is one, that button leads on to the
 * customer, so a second diagnosis needs its own button.
 */
async function diagnose(page: Page, price: string, button = 'case-next'): Promise<void> {
  await press(page, button);
  await page.getByTestId('diag-1-found').fill('Dalle morte');
  await page.getByTestId('diag-1-price').fill(price);
  await press(page, 'diag-save');
  await page.getByTestId('diag-save').waitFor({ state: 'detached' });
}

async function callCustomer(
  page: Page,
  { outcome, accepts = false }: { outcome: string; accepts?: boolean },
) {
  await press(page, 'case-next');
  await press(page, 'contact-channel-call');
  await press(page, `contact-outcome-${outcome}`);
  // A call that nobody answered is saved without a decision, so this is pressed just for callers
  // that ask for it.
  if (accepts) await press(page, 'decision-1-accept');
  await press(page, 'contact-save');
  await page.getByTestId('contact-save').waitFor({ state: 'detached' });
}

async function waitForPart(page: Page, note: string): Promise<void> {
  await press(page, 'case-move');
  await press(page, 'move-waiting_parts');
  // As slowly as people type: the dialog before must not take the focus back meanwhile.
  await page.getByTestId('waiting-parts-note').waitFor();
  // `keyboard.type` writes to whatever has the focus, where `fill` would set it itself. Twelve
  // characters at 120 ms take about 1.4 seconds, long enough for a focus taken away to spoil the
  // note.
  await page.keyboard.type(note, { delay: 120 });
  await page.keyboard.press('Enter');
  await page.getByTestId('waiting-parts-confirm').waitFor({ state: 'detached' });
}

/** The rest of what the repair costs stays open. */
async function handOver(page: Page, paid: string): Promise<void> {
  await press(page, 'case-next');
  await press(page, 'handover-item-1');
  // The charger that `noteCharger` added has to be among the things given back.
  await page.getByText(/Remis.*Chargeur/).waitFor();
  await press(page, 'handover-collect');
  await page.getByTestId('payment-amount').fill(paid);
  await press(page, 'payment-submit');
  await page.getByTestId('payment-submit').waitFor({ state: 'detached' });
  // The payment is less than the bill, so the rest has to be left as a debt on purpose before the
  // hand-over is confirmed.
  await press(page, 'handover-leave-debt');
  await press(page, 'handover-id-national_id');
  await page.getByTestId('handover-id-last4').fill('٤٥٦٧'); // as Arabic keyboards type it
  // Somebody scans the next receipt already: that must not hand this repair over.
  expect(await enterAfterScan(page)).toBe('ignored');
  // The mouse works in window coordinates, so the pad's place is read right before signing. The
  // steps in between make the move a line and not a single jump.
  const pad = (await page.getByTestId('handover-signature').boundingBox())!;
  await page.mouse.move(pad.x + 20, pad.y + 20);
  await page.mouse.down();
  await page.mouse.move(pad.x + 160, pad.y + 90, { steps: 5 });
  await page.mouse.up();
  await press(page, 'handover-confirm');
  await press(page, 'handover-close');
}

/** What is billed, paid and open; its blanks are not those of a keyboard. */
async function amounts(page: Page): Promise<string[]> {
  const figures = page
    .getByTestId(/^case-amount-/)
    .locator('dd')
    .locator('visible=true');
  // `allTextContents` does not wait and would give an empty list on a page that is still loading.
  await figures.first().waitFor();
  // Each run of characters other than unaccented letters, digits, underscores and plain spaces
  // becomes one plain space, so a no-break space in an amount reads like the one in "6 500 DA".
  return (await figures.allTextContents()).map((text) => text.replace(/[^\w ]+/g, ' ').trim());
}
