import { expect, it, onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { startPrinter } from '../printer/start-printer.ts';
import { hasBrowser, openInBrowser, runApp } from './run-app.ts';
import { signIn } from './sign-in.ts';

it.skipIf(!hasBrowser)('adds a printer, tries it out, and says when it is off', async () => {
  const printer = await startPrinter(0);
  onTestFinished(() => printer.close());
  const page = await openInBrowser((await runApp(await testFolder())).address);
  await signIn(page);
  await page.goto(new URL('/settings', page.url()).href);
  await page.getByTestId('tvx_page.primary').click();
  await page.getByTestId('printer-test').click();
  expect(await page.locator('input[aria-invalid=true]').count()).toBe(2);
  await page.getByTestId('printer-name').fill('Comptoir');
  await page.getByTestId('printer-address').fill(printer.address);
  await page.getByTestId('printer-test').click();
  await page.getByText('Page de test envoyée à').waitFor();
  await page.getByTestId('printer-save').click();

  printer.power = 'breaks';
  await page.getByTestId(/^printer-test-/).click();
  const again = page.getByRole('button', { name: 'Réessayer' });
  await again.waitFor();
  printer.power = 'on';
  await again.click();
  await expect.poll(() => printer.prints.at(-1)?.problem).toBeUndefined();
  // The last is as long as the first: nothing of it is missing.
  const heights = printer.prints.filter(({ problem }) => !problem).map(({ paper }) => paper.height);
  expect(heights).toEqual([heights[0], heights[0]]);
});
