/*
 * Takes two members of a shop through signing in, locking and switching on one device, on a narrow
 * and a wide screen. The server is stopped halfway, so that the PIN and the change of user have to
 * work without it, and is later started again for the technician to reconnect. Meanwhile the test
 * collects passwords, a PIN and access tokens, and at the end looks for them in the device's files
 * and the console output.
 */
import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Locator, Page } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { sampleStaff } from '../server/sample/sample-shops.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { hasBrowser, openInBrowser, runApp } from './run-app.ts';
import { lock, signIn } from './sign-in.ts';
import { press, says, scan } from './steps.ts';

const { owner, technician } = sampleStaff;

it.skipIf(!hasBrowser).each([390, 1280])(
  'lets two members share a device %i px wide, with the server and without it',
  async (width) => {
    const folder = await testFolder();
    let server = await startShopServer({ folder, port: 0 });
    onTestFinished(() => server.close());
    // Kept for the restart, since the app goes on calling the address it was started with.
    const port = Number(new URL(server.address).port);
    const device = await testFolder();
    const { address } = await runApp(device, server.address);
    const page = await openInBrowser(address, width);
    const logged: string[] = [];
    page.on('console', (message) => logged.push(message.text()));
    const secrets = new Set<string>([owner.password, owner.pin, technician.password]);
    page.on('request', (request) => {
      // An authorization header reads "scheme token"; the second word is kept. Requests without
      // the header add nothing.
      const [, token] = request.headers().authorization?.split(' ') ?? [];
      if (token) secrets.add(token);
    });

    await signIn(page, owner);
    await lock(page);
    await page.getByTestId('auth.lock.other_account').click();
    await signIn(page, technician);
    expect(await takingDevicesIn(page).isVisible()).toBe(false);

    await lock(page);
    await typePin(page, owner.id, '1234');
    await page.getByTestId('auth.lock.error').waitFor();
    await page.reload();
    await typePin(page, owner.id, owner.pin);
    await page.getByRole('navigation').waitFor();
    await takingDevicesIn(page).waitFor();

    await server.close();
    // The PIN of whoever is signed in opens the app without the server.
    await lock(page);
    await typePin(page, owner.id, '1234');
    // The wrong PIN entered before the last unlock no longer counts, or fewer tries would be left.
    await says(page, 'auth.lock.error', '4 essais');
    // What is scanned meanwhile is no wrong PIN.
    await scan(page, '6130001234567');
    await page.keyboard.type('1234');
    await page.getByTestId('auth.lock.ok').click();
    // One less than before, for the one PIN typed since. Had the scan counted as a try, it would
    // say 2.
    await says(page, 'auth.lock.error', '3 essais');
    await page.reload();
    await typePin(page, owner.id, owner.pin);
    await page.getByRole('navigation').waitFor();
    await lock(page);
    await page.getByTestId('auth.lock.other_account').click();
    // Without the server, leaving the owner's session for another account has to be confirmed
    // first.
    await press(page, 'tvx-confirm-danger.confirm');
    await signIn(page, technician);
    await page.getByTestId('auth.offline.banner').waitFor();

    await page.getByTestId('auth.offline.reconnect').click();
    await page.getByTestId('auth.again.password').fill(technician.password);
    await page.getByTestId('auth.again.submit').click();
    // The password is right, but the server is still down, so the attempt has to fail with a
    // message. The form keeps its entry for the second try.
    await page.getByTestId('form-error-summary').waitFor();
    server = await startShopServer({ folder, port });
    await page.getByTestId('auth.again.submit').click();
    await page.getByTestId('auth.offline.banner').waitFor({ state: 'detached' });

    const files = (await readdir(device, { withFileTypes: true })).filter((entry) => entry.isFile());
    // In latin1 each byte becomes one character, so binary files can be searched like text and
    // none fails to decode.
    const kept = await Promise.all(files.map(({ name }) => readFile(join(device, name), 'latin1')));
    const written = [...kept, ...logged].join('\n');
    // Three were put in at the start. More than that proves that at least one token was seen,
    // without which the search would say nothing about tokens.
    expect(secrets.size).toBeGreaterThan(3);
    // Looks for whole words, so that a short PIN does not match by chance inside a longer number.
    expect([...secrets].filter((secret) => new RegExp(`\\b${secret}\\b`).test(written))).toEqual([]);
  },
);

/**
 * Types on the keyboard without choosing a field, so the lock screen itself has to take the
 * digits.
 */
async function typePin(page: Page, userId: string, pin: string): Promise<void> {
  await page.getByTestId(`auth.lock.user.${userId}`).click();
  await page.keyboard.type(pin);
  await page.getByTestId('auth.lock.ok').click();
}

/** Tells the owner from the technician. */
function takingDevicesIn(page: Page): Locator {
  // Counts only a button that can be seen, as a hidden one may be in the page too.
  return page.getByRole('button', { name: 'Nouvelle réparation' }).locator('visible=true');
}
