import type { Page } from 'playwright-core';
import { press } from './steps.ts';

/** Takes in a Galaxy A54 on a phone, whose steps come one after another. What the customer gets is offered then. */
export async function takeIn(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Réparations' }).click();
  await press(page, 'cases-new');
  await page.getByTestId('intake-phone').fill('0779 91 28 37');
  await page.getByTestId('intake-name').fill('Zoubida Aït-Kaci');
  await press(page, 'intake-next');
  await page.getByTestId('intake-item-0-model').fill('Galaxy A54');
  await page.getByTestId('intake-item-0-problem').fill('Écran cassé');
  await press(page, 'intake-next');
  await press(page, 'intake-submit');
}
