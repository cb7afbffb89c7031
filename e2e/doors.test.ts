/*
 * Interrupts people at the points where a session begins, ends or moves, and checks that they get
 * back in with what they had typed. The causes are a reload during sign-up, a lock without a
 * network, a server that stays silent, a password changed on another device, and a second window
 * of the same browser. Requests to the shop are blocked or left hanging in the browser, while the
 * shop itself keeps running.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { changePassword } from '#core/auth/change-password.ts';
import { testFolder } from '../host/test-host.ts';
import { sampleStaff } from '../server/sample/sample-shops.ts';
import { minute, testShop } from '../server/testing/test-shop.ts';
import { hasBrowser, openInBrowser, runApp } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { lock, signIn } from './sign-in.ts';
import { open, press, says } from './steps.ts';

it.skipIf(!hasBrowser)(
  'lets an owner without a password in, whenever their phone drops the page',
  async () => {
    const shop = await testShop();
    shop.letTimePass();
    // The page comes from its own host and talks to the shop at another address. Blocking the shop
    // later on therefore leaves the page itself in reach.
    const { address } = await runApp(await testFolder(), shop.address);
    const page = await openInBrowser(address, 390);
    await page.getByTestId('auth.welcome.login').waitFor();

    // There is nobody yet to make an account for.
    await open(page, '/signup/account');
    // The account step has led back to the phone number, since none is confirmed yet.
    await page.getByTestId('auth.phone').fill('0555 98 76 54');
    await page.getByTestId('auth.signup.terms').check();
    await page.getByTestId('auth.signup.phone.submit').click();
    await page.getByTestId('auth.otp').waitFor();
    // Reading a message can cost a phone its page. The step that waits for the code must come
    // back, and the code already sent must still do.
    await page.reload();
    await page.getByTestId('auth.otp').fill(shop.sent());
    await page.getByTestId('auth.signup.name').waitFor();
    // The code is used up by now, so the confirmed number has to outlast this reload too.
    await page.reload();
    await page.getByTestId('auth.signup.name').fill('Yacine Kaci');
    await page.getByTestId('auth.signup.shop').fill('Phone Kouba');
    // With a PIN in place of a password, a code to the phone is the owner's other way in, which
    // the next part takes.
    await page.getByTestId('auth.signup.use_pin').click();
    await page.getByTestId('auth.signup.pin').fill('2846');
    await page.getByTestId('auth.signup.pin_confirm').fill('2846');
    await page.getByTestId('auth.signup.account.submit').click();
    await page.getByTestId('setup.next').waitFor();
    await open(page, '/');
    await press(page, 'tour-skip');

    await lock(page);
    // Moves the shop's clock on, so that the second code is asked for a minute after the first.
    shop.pass(minute);
    await page.getByTestId('auth.lock.code').click();
    await page.getByRole('button', { name: 'Recevoir le code' }).click();
    await page.getByTestId('auth.otp').waitFor();
    // Keys that are pressed, unlike a value that is set, could go to the PIN behind the dialog.
    await page.getByTestId('auth.otp').pressSequentially(shop.sent());
    await page.getByRole('navigation').waitFor();

    // Without the server, nobody could come back in here.
    await lock(page);
    await page.context().route(`${shop.address}/**`, (route) => route.abort());
    await page.getByTestId('auth.lock.other_account').click();
    // Leaving for another account needs the server, so the page warns first. After cancelling, the
    // PIN must still open the lock with no server at all.
    await press(page, 'tvx-confirm-danger.cancel');
    await page.keyboard.type('2846');
    await page.getByTestId('auth.lock.ok').click();
    await page.getByRole('navigation').waitFor();
  },
);

it.skipIf(!hasBrowser)(
  'says soon that a server does not answer, before the first copy of a shop',
  async () => {
    const shop = await testShop();
    const { address } = await runApp(await testFolder(), shop.address);
    const page = await openInBrowser(address);
    // The handler neither answers nor aborts, so these requests stay open. An abort would fail at
    // once and test something else. Signing in is not under this path and still works.
    await page.route(/\/sync\//, () => {});
    await page.getByTestId('auth.welcome.login').click();
    await page.getByTestId('auth.phone').fill(sampleStaff.technician.phone);
    await page.getByTestId('auth.login.password').fill(sampleStaff.technician.password);
    await page.getByTestId('auth.login.submit').click();
    await page.getByTestId('first-sync-continue').waitFor();
    const began = Date.now();
    // The click waits for its button, so the time measured covers how long the page takes to offer
    // a way out and to act on it.
    await page.getByRole('button', { name: 'Se déconnecter' }).click();
    expect(Date.now() - began).toBeLessThan(30_000);
    await page.getByTestId('auth.welcome.login').waitFor();
  },
);

it.skipIf(!hasBrowser)(
  'keeps a half-filled form for whose session a new password ended elsewhere',
  async () => {
    const shop = await testShop();
    shop.letTimePass();
    const phone = shop.newDevice();
    const { owner } = sampleStaff;
    const counter = await newDevice(shop.address);
    await open(counter, '/customers/new');
    await counter.getByTestId('customer-name').fill('Yasmine Haddad');
    // The phone needs a session of its own before it can change the password. The counter is
    // signed in already and has the form half filled.
    await shop.signIn(phone, 'owner');
    await changePassword(phone, 'quite another one', { current_password: owner.password });

    // Nothing is pressed on the counter: it has to find out by itself that its session is over.
    await says(counter, 'auth.welcome.why', 'a été changé sur un autre appareil');
    await signIn(counter, { ...owner, password: 'quite another one' });
    await counter.getByRole('navigation').getByRole('button', { name: 'Clients' }).click();
    await counter.getByRole('button', { name: 'Nouveau client' }).first().click();
    // Polled, because the kept text may come in after the form shows.
    await expect.poll(() => counter.getByTestId('customer-name').inputValue()).toBe('Yasmine Haddad');
  },
);

it.skipIf(!hasBrowser)(
  'takes a half-filled dialog along to the window that takes the device over, and leaves the shop to that',
  async () => {
    const first = await newDevice();
    // Listening starts before the reload, or the socket could open unnoticed. It is awaited only
    // afterwards, since nothing would open it before.
    const channel = first.waitForEvent('websocket', (socket) => socket.url().includes('/app/'));
    await first.reload();
    const toShop = await channel;
    await invite(first);
    await first.getByTestId('staff-form-name').fill('Yacine Brahimi');
    // A browser that is driven looks at all of its windows at once.
    await first.evaluate(() => dispatchEvent(new Event('blur')));
    // A page in the same context shares its storage, which makes it another window of the same
    // device.
    const second = await first.context().newPage();
    await second.goto(new URL('/', first.url()).href);
    await second.getByRole('button', { name: 'Utiliser ici' }).click();
    // The address says nothing of the dialog, so it is opened again by hand and must then hold the
    // name typed in the first window.
    await invite(second);
    await expect.poll(() => second.getByTestId('staff-form-name').inputValue()).toBe('Yacine Brahimi');
    // Two windows must not both stay connected for one device, so the first one has to close its
    // socket.
    await expect.poll(() => toShop.isClosed()).toBe(true);
  },
);

async function invite(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Utilisateurs' }).click();
  await press(page, 'staff-invite');
}
