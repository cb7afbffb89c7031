import type { Page } from 'playwright-core';
import { sampleShop, sampleStaff } from '../server/sample/sample-shops.ts';
import { press } from './steps.ts';

export interface Member {
  readonly phone: string;
  readonly password: string;
}

/** Signs a member of the sample shop in on the login page, as they would. */
export async function signIn(page: Page, { phone, password }: Member = sampleStaff.owner): Promise<void> {
  await page.getByTestId('auth.welcome.login').click();
  await page.getByTestId('auth.phone').fill(phone);
  await page.getByTestId('auth.login.password').fill(password);
  await page.getByTestId('auth.login.submit').click();
  // The owner has a second shop.
  if (phone === sampleStaff.owner.phone) await page.getByTestId(`auth.shop.${sampleShop.id}`).click();
  await page.getByRole('navigation').waitFor();
}

export async function lock(page: Page): Promise<void> {
  await press(page, 'users.account.menu');
  await page.getByTestId('users.account.switch_user').click();
}

/** Once somebody has opened it with a PIN, the app locks itself. */
export async function prepareLock(page: Page): Promise<void> {
  await lock(page);
  await press(page, 'auth.lock.other_way');
  // For a moment it shows 1970. An open app takes that for a lost clock, and locks itself.
  await page.clock.install();
  await unlock(page);
}

/** Nobody touches the app for a while, then its user comes back. */
export async function lockAndReturn(page: Page): Promise<void> {
  await page.clock.fastForward('11:00');
  await unlock(page);
}

async function unlock(page: Page): Promise<void> {
  await page.getByTestId('auth.lock.ok').waitFor();
  await page.keyboard.type(sampleStaff.owner.pin);
  await page.getByTestId('auth.lock.ok').click();
  await page.getByRole('navigation').waitFor();
}
