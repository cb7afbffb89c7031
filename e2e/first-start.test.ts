/*
 * Runs the program on fresh folders and looks at it from the browser: a first start, a second
 * window that takes over from the first, a browser that comes without the full address, and a page
 * asked for after the program has stopped.
 */
import { readdir } from 'node:fs/promises';
import { expect, it } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { hasBrowser, openInBrowser, runApp, stop } from './run-app.ts';
import { signIn } from './sign-in.ts';

it.skipIf(!hasBrowser)('opens the encrypted database of a new device, and one window at a time', async () => {
  const folder = await testFolder();
  const { address } = await runApp(folder);
  const page = await openInBrowser(address);
  await page.getByTestId('auth.welcome.login').waitFor();
  expect(page.url()).not.toContain('open=');
  expect(await readdir(folder)).toContain('app.db');

  // A browser keeps what lets it in, though not where other ports of this machine would be sent it.
  await page.reload();
  await page.getByTestId('auth.welcome.login').waitFor();
  expect(await page.context().cookies()).toEqual([]);
  // The origin is the address without its path and query, so the second window, which shares the
  // first one's browser context, gets in by what that browser has kept.
  const { origin } = new URL(address);
  const second = await page.context().newPage();
  await second.goto(origin);
  await second.getByRole('button', { name: 'Utiliser ici' }).click();
  await second.getByTestId('auth.welcome.login').waitFor();
  await page.getByText('continue dans une autre fenêtre').waitFor();

  // The same bare origin lets nobody in who has not opened the full address before.
  const stranger = await openInBrowser(origin);
  await stranger.getByText("Ouvrez Tolvanix par l'adresse qu'il affiche").waitFor();
});

it.skipIf(!hasBrowser)(
  'stays on the screen when a page is tried again while its program is stopped',
  async () => {
    const { address, process } = await runApp(await testFolder());
    const page = await openInBrowser(address);
    await signIn(page);
    await stop(process, 'SIGTERM');
    // This page is first opened after the stop, so it can't be shown, and trying again must end in
    // a notice with the app still there.
    await page.getByRole('navigation').getByRole('button', { name: 'Rapports' }).click();
    await page.getByText("Cette page n'a pas pu s'afficher").waitFor();
    await page.getByRole('button', { name: 'Réessayer' }).click();
    await page.getByRole('region', { name: 'Notifications' }).getByText('Tolvanix ne répond plus').waitFor();
  },
);
