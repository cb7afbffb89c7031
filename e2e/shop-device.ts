import type { Page } from 'playwright-core';
import { testFolder } from '../host/test-host.ts';
import { openInBrowser, runApp } from './run-app.ts';
import { signIn } from './sign-in.ts';

/** Another device of the shop, as wide as told, with the owner signed in. */
export async function newDevice(server: string, width: number): Promise<Page> {
  const page = await openInBrowser((await runApp(await testFolder(), server)).address, width);
  await signIn(page);
  return page;
}

export async function synchronise(page: Page): Promise<void> {
  await page.getByTestId('shell.sync').locator('visible=true').click();
  await page.getByRole('button', { name: 'Synchroniser maintenant' }).click();
  await page.keyboard.press('Escape');
}
