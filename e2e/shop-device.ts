import type { Page } from 'playwright-core';
import { testFolder } from '../host/test-host.ts';
import { openInBrowser, runApp } from './run-app.ts';
import { type Member, signIn } from './sign-in.ts';
import { press } from './steps.ts';

interface NewDevice {
  readonly width?: number;
  readonly member?: Member;
  readonly platform?: 'windows';
}

/** Another device of a shop, or the first one of a shop of its own, with the owner signed in unless told otherwise. */
export async function newDevice(server?: string, { width, member, platform }: NewDevice = {}): Promise<Page> {
  const { address } = await runApp(await testFolder(), server, platform);
  const page = await openInBrowser(address, width);
  await signIn(page, member);
  return page;
}

export async function synchronise(page: Page): Promise<void> {
  await press(page, 'shell.sync');
  // The dashboard behind the dialog has the same button.
  await page.getByRole('dialog').getByRole('button', { name: 'Synchroniser maintenant' }).click();
  await page.keyboard.press('Escape');
}
