import type { Page } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { startPrinter } from '../printer/start-printer.ts';
import { addPrinter } from './add-printer.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open } from './steps.ts';

it.skipIf(!hasBrowser)(
  'sticks a label on what is taken in, and prints its receipt once, though the printer was off',
  async () => {
    let printer = await startPrinter(0);
    onTestFinished(() => printer.close());
    const page = await newDevice();
    await addPrinter(page, { name: 'Comptoir', role: 'receipt', language: 'escpos' }, printer.address);
    await addPrinter(page, { name: 'Étiqueteuse', role: 'label', language: 'tspl' }, printer.address);
    const lines = () => printer.prints.map(({ paper }) => paper.texts.join(' '));

    const reference = await takeIn(page);
    await expect.poll(lines).toEqual([expect.stringContaining(reference)]);

    await printer.close();
    await page.getByTestId('case-print').waitFor();
    // One dialog, however often somebody asks before it is there.
    for (let press = 0; press < 2; press++) await page.keyboard.press('Control+KeyP');
    await page.getByTestId('print-go').click();
    await page.getByTestId('print-failed').getByText('Comptoir').waitFor();
    printer = await startPrinter(Number(printer.address.split(':')[1]));
    await page.getByTestId('print-go').click();
    await page.getByTestId('print-outcome').waitFor();
    await expect.poll(() => printer.prints).toHaveLength(1);

    await page.getByTestId('case-print').click();
    await page.getByTestId('print-duplicate').waitFor();
  },
);

async function takeIn(page: Page): Promise<string> {
  await open(page, '/cases/new');
  await page.getByTestId('intake-phone').fill('0779 91 28 37');
  await page.getByTestId('intake-name').fill('Zoubida Aït-Kaci');
  await page.getByTestId('intake-item-0-model').fill('Galaxy A54');
  await page.getByRole('button', { name: 'Écran cassé' }).click();
  await page.getByTestId('intake-submit').click();
  const title = await page.getByTestId('intake-success-title').textContent();
  return /MNT-[\d-]+/.exec(title ?? '')![0];
}
