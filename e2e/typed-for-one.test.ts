/*
 * Types into forms, then locks the screen, reloads or changes branch, and looks at which text
 * comes back and where. The first test stays on one device, the second lets another device close
 * the register meanwhile, and the third moves between two branches until one of them is closed.
 * The helpers at the end reach the pages through menus, as a member would. `lockAndReturn` is used
 * on a page after `prepareLock` has run there.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { branches } from '#core/db/tables/branches.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { openCashSessionsProvider } from '#features/cash-register/data/sessions/cash-sessions.ts';
import {
  closeRegister,
  openRegister as openRegisterWith,
} from '#features/cash-register/data/sessions/run-register.ts';
import { inShop } from '../server/in-shop.ts';
import { sampleShop, sampleStaff } from '../server/sample/sample-shops.ts';
import { testShop } from '../server/testing/test-shop.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { lockAndReturn, prepareLock } from './sign-in.ts';
import { press, says } from './steps.ts';

const { owner } = sampleStaff;
const [centre, suburb] = sampleShop.branches;

it.skipIf(!hasBrowser)(
  'gives what was typed back for the same record alone, and never a secret',
  async () => {
    const page = await newDevice();
    await prepareLock(page);

    const roles = page.getByTestId('roles-list');
    const saveBar = page.getByTestId('tvx-save-bar');
    await openRoles(page);
    await roles.getByText('Caissier').click();
    await page.getByTestId('roles-perm-cash.manage').click();
    // The bar shows that the change is pending. It is not saved, so the lock meets an edited role.
    await saveBar.waitFor();
    await lockAndReturn(page);
    await openRoles(page);
    await roles.getByText('Technicien').click();
    // The heading proves that the other role is on the page. Without this wait, the count of 0
    // could be taken before anything was shown.
    await page.getByRole('heading', { name: 'Technicien' }).waitFor();
    expect(await saveBar.count()).toBe(0);
    await roles.getByText('Caissier').click();
    // Back on the first role the pending change turns up again, so it was kept for that role and
    // not dropped.
    await saveBar.waitFor();

    const phone = page.getByTestId('users.phone.new');
    await openNumber(page);
    await phone.fill('0661 22 33 44');
    await page.getByTestId('users.phone.secret').fill(owner.password);
    await lockAndReturn(page);
    await openNumber(page);
    // The notice comes before the fields are read, since `inputValue` returns what is there at
    // that moment.
    await page.getByText('Les codes et mots de passe sont à saisir de nouveau').waitFor();
    expect(await phone.inputValue()).toBe('0661 22 33 44');
    expect(await page.getByTestId('users.phone.secret').inputValue()).toBe('');
    await lockAndReturn(page);

    const part = page.getByTestId('part-form-name');
    await openNewPart(page);
    await part.fill('Écran A12');
    await lockAndReturn(page);
    await openNewPart(page);
    // Polled, as the text may be put back a little after the field appears.
    await expect.poll(() => part.inputValue()).toBe('Écran A12');
  },
);

it.skipIf(!hasBrowser)("leaves last night's count out of today's closing", async () => {
  const shop = await testShop();
  shop.letTimePass();
  const page = await newDevice(shop.address);
  await prepareLock(page);
  const note = page.getByTestId('cash-close-note');
  await openRegister(page);
  await page.getByTestId('cash-open-float').fill('5000');
  await press(page, 'cash-open-submit');
  // The note is typed for closing the session that was just opened, and stays unsent.
  await note.fill('Billet déchiré');
  await lockAndReturn(page);

  const office = shop.newDevice();
  // This `office` is no browser page: it is a second device of the shop, worked directly through
  // its providers.
  await shop.signIn(office, 'owner');
  const sync = () => office.read(syncEngineProvider).requestSync();
  const openSessions = async () => {
    await sync();
    return office.load(openCashSessionsProvider);
  };
  // The session was opened in the page and has to travel through the server, so each try
  // synchronises before it looks.
  await expect.poll(openSessions).toHaveLength(1);
  const [session] = await openSessions();
  const writer = office.read(syncWriterProvider);
  // Amounts are in hundredths here: 500_000 is the 5000 typed as the opening float, so the count
  // matches it.
  await writer.transaction(closeRegister, { sessionId: session!.id, countedCash: 500_000 });
  // Opened again after the closing, so the register is open as before but with another session
  // behind it.
  await writer.transaction(openRegisterWith, { openingFloat: 700_000, currency: 'DZD' });
  await sync();

  await openRegister(page);
  // 700_000 hundredths are 7 000 DA. Seeing them proves that the page has the new session before
  // the note is read.
  await says(page, 'cash-opening-float', '7 000 DA');
  expect(await note.inputValue()).toBe('');
  await office.dispose();
});

it.skipIf(!hasBrowser)('keeps what was typed in one branch out of another', async () => {
  const shop = await testShop();
  shop.letTimePass();
  const page = await newDevice(shop.address);
  const name = page.getByTestId('intake-name');
  // This button is offered in one branch for a draft that was begun in another.
  const goOn = page.getByRole('button', { name: 'Y continuer' });
  await workIn(page, suburb);
  await openIntake(page);
  await name.fill('Zoubida');
  // The draft is marked as saved before the reload, so the result does not hang on timing.
  await page.getByTestId('intake-draft-saved').waitFor();
  await page.reload();
  // After a reload, members work in their usual branch.
  await goOn.waitFor();
  expect(await name.inputValue()).toBe('');
  await goOn.click();
  await expect.poll(() => name.inputValue()).toBe('Zoubida');
  await press(page, 'intake-cancel');
  // Going on with the draft must have changed the branch as well, not just brought the text over.
  await isIn(page, suburb);

  // Changes that would be lost are asked about, and a cart as well.
  await openRoles(page);
  await page.getByTestId('roles-perm-cash.manage').click();
  await workIn(page, centre);
  // Turned down, the member stays where they were and the change stays pending, which is why the
  // next attempt asks again.
  await press(page, 'tvx-confirm-danger.cancel');
  await isIn(page, suburb);
  await workIn(page, centre);
  await press(page, 'tvx-confirm-danger.confirm');
  await page.getByTestId('tvx-save-bar').waitFor({ state: 'detached' });
  await isIn(page, centre);

  await page.getByRole('navigation').getByRole('button', { name: 'Ventes' }).click();
  await press(page, 'pos-free-line');
  await page.getByTestId('pos-free-name').fill('Coque');
  await page.getByTestId('pos-free-price').fill('500');
  await press(page, 'pos-free-save');
  await page.getByTestId('pos-cart-empty').waitFor({ state: 'detached' });
  // The cart is left filled on a page that is no longer in front. Changing the branch has to ask
  // about it even from here.
  await page.goBack();
  await workIn(page, suburb);
  await press(page, 'tvx-confirm-danger.confirm');
  await page.getByRole('navigation').getByRole('button', { name: 'Ventes' }).click();
  // After the confirmed change of branch the sales page starts with an empty cart.
  await page.getByTestId('pos-cart-empty').waitFor();

  // The branch is closed while somebody writes.
  await page.goBack();
  // Done before the form is opened, so that nothing comes between the typing and the closing of
  // the branch.
  await prepareLock(page);
  await invite(page);
  await page.getByTestId('staff-form-name').fill('Yacine Brahimi');
  await page.getByTestId('staff-form-phone').fill('0661 22 33 44');
  await press(page, 'staff-form-role-technician');
  const version = await inShop(shop.context, sampleShop.id, (writer) =>
    writer.update(branches, suburb.id, { isActive: false }),
  );
  // The update was written on the server's side, past any device, so the shop's channels are
  // nudged with its version.
  shop.context.channels.nudge(sampleShop.id, version, undefined);
  // `attached` asks that the notice be in the page, not that it can be seen. Saving earlier could
  // still meet an open branch.
  await page.getByTestId('tenancy.closed').waitFor({ state: 'attached' });
  await press(page, 'staff-form-save');
  // The form was begun in the suburb, so saving must ask before it puts the invitation elsewhere.
  // The name stands between two invisible characters, U+2068 and U+2069, which keep its writing
  // direction apart; the text does not match without them.
  await page.getByText('Enregistrer dans la succursale ⁨Alger-Centre⁩ ?').waitFor();
  // The question is left unanswered. The lock comes over it, and the form must still have its
  // text.
  await lockAndReturn(page);
  await invite(page);
  await expect.poll(() => page.getByTestId('staff-form-name').inputValue()).toBe('Yacine Brahimi');
});

/** The first part of a shop, which somebody wants to count. */
async function openNewPart(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Stock' }).click();
  await press(page, 'count-open');
  await press(page, 'count-new-part');
}

async function invite(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Utilisateurs' }).click();
  await press(page, 'staff-invite');
}

async function openRoles(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Utilisateurs' }).click();
  await press(page, 'staff-roles');
}

async function openNumber(page: Page): Promise<void> {
  await press(page, 'users.account.menu');
  await press(page, 'users.account.profile');
  await page.getByTestId('users.profile.phone').getByRole('button').click();
}

async function openRegister(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Paiements' }).click();
  await press(page, 'payments-cash-register');
}

async function openIntake(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Réparations' }).click();
  await press(page, 'cases-new');
}

async function workIn(page: Page, { id }: { id: string }): Promise<void> {
  await press(page, 'tenancy.branch.switcher');
  await press(page, `tenancy.branch.${id}`);
}

/**
 * The tick can be read while the switcher is open, so this opens it and closes it with Escape to
 * leave the page free. It is polled because a change of branch takes a moment.
 */
async function isIn(page: Page, { id }: { id: string }): Promise<void> {
  await press(page, 'tenancy.branch.switcher');
  await expect.poll(() => page.getByTestId(`tenancy.branch.${id}`).getAttribute('aria-checked')).toBe('true');
  await page.keyboard.press('Escape');
}
