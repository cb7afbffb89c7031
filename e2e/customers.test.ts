import { expect, it, onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { press, scan } from './steps.ts';

it.skipIf(!hasBrowser)('knows a customer by their number, makes one of two, and forgets them', async () => {
  const server = await startShopServer({ folder: await testFolder(), port: 0 });
  onTestFinished(() => server.close());
  const page = await newDevice(server.address, { width: 390 });
  const fill = (field: string, text: string) => page.getByTestId(field).locator('visible=true').fill(text);
  const header = page.getByTestId('customer-detail').locator('visible=true');

  await page.getByRole('navigation').getByRole('button', { name: 'Clients' }).click();
  await press(page, 'customers-new');
  // A code that is scanned where none is expected presses nothing.
  await page.getByTestId('tvx_page.back').locator('visible=true').focus();
  await scan(page, '6130001234567');
  await fill('customer-name', 'Zoubida Aït-Kaci');
  await fill('customer-phone-0', '0779 91 28 37');
  // The keyboard leaves a third of the height. The field in use stays above the buttons.
  const email = page.getByTestId('customer-email');
  await email.focus();
  await page.setViewportSize({ width: 390, height: 330 });
  const isWhole = (field: Element) => {
    const { left, bottom } = field.getBoundingClientRect();
    return document.elementFromPoint(left, bottom - 1) === field;
  };
  await expect.poll(() => email.evaluate(isWhole)).toBe(true);
  await page.setViewportSize({ width: 390, height: 800 });
  await press(page, 'customer-save');
  await header.getByText('0779 91 28 37').waitFor();
  await press(page, 'tvx_page.back');

  await press(page, 'customers-new');
  await fill('customer-name', 'Zoubida A.');
  await fill('customer-phone-0', '0779 91 28 37');
  await page.getByTestId('customer-phone-owner-0').getByText('Aït-Kaci').first().waitFor();
  await fill('customer-phone-0', '0779 91 28 38');
  await press(page, 'customer-save');
  await header.getByText('0779 91 28 38').waitFor();

  // The other record stays, and has both numbers.
  await press(page, 'tvx_page.overflow');
  await press(page, 'customer-merge-open');
  await fill('customer-merge-search', 'zoubida');
  await page.locator('[data-testid^=customer-merge-pick-]').click();
  await page.getByTestId('customer-merge-counts').waitFor();
  await press(page, 'customer-merge-confirm');
  await header.getByText('0779 91 28 37').waitFor();
  await header.getByText('0779 91 28 38').waitFor();

  await press(page, 'tvx_page.overflow');
  await press(page, 'customer-anonymize-open');
  await fill('customer-anonymize-reason', 'Demande du client');
  await fill('customer-anonymize-word', 'anonymiser');
  await press(page, 'customer-anonymize-confirm');
  await header.getByText('0779 91 28 37').waitFor({ state: 'detached' });
  await press(page, 'tvx_page.back');
  await page.getByText('Zoubida').first().waitFor({ state: 'detached' });
});
