import { readdir } from 'node:fs/promises';
import { expect, it } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { hasBrowser, openInBrowser, runApp } from './run-app.ts';

it.skipIf(!hasBrowser)('opens the encrypted database of a new device, and one window at a time', async () => {
  const folder = await testFolder();
  const { address } = await runApp(folder);
  const page = await openInBrowser(address);
  await page.getByTestId('auth.welcome.login').waitFor();
  expect(page.url()).not.toContain('open=');
  expect(await readdir(folder)).toContain('app.db');

  const second = await page.context().newPage();
  await second.goto(address);
  await second.getByRole('button', { name: 'Utiliser ici' }).click();
  await second.getByTestId('auth.welcome.login').waitFor();
  await page.getByText('continue dans une autre fenêtre').waitFor();
});
