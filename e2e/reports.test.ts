/*
 * Checks the reports on a narrow screen, from a shop with nothing in it to one repair taken in.
 * The intake must show up under its problem, the report must download as a PDF, and the debts
 * filter must refuse an amount that is no number.
 */
import { expect, it } from 'vitest';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press, says } from './steps.ts';
import { takeIn } from './take-in.ts';

it.skipIf(!hasBrowser)('tells what a repair came in for, and hands that out as a file', async () => {
  // Without a server address the device gets a shop of its own, which is why the first two reports
  // can be expected empty.
  const page = await newDevice(undefined, { width: 390 });
  await open(page, '/reports/top-problems');
  await page.getByTestId('report-empty').waitFor();
  await open(page, '/reports/stock');
  await says(page, 'stock-parts', '0');

  await takeIn(page);
  // A device that is so new may have no number of the shop's yet, but one of its own.
  await page.getByText(/MNT-/).first().waitFor();
  await open(page, '/reports');
  await press(page, 'report-card-top-problems');
  await says(page, 'report-section-top-problems-problems', 'Écran cassé');

  await press(page, 'tvx_page.overflow');
  await press(page, 'report-export-top-problems');
  // Waits from before the press, so the file cannot arrive unnoticed.
  const download = page.waitForEvent('download');
  await press(page, 'report-export-pdf');
  expect((await download).suggestedFilename()).toMatch(/^top-problems_[\d-]+_[\d-]+\.pdf$/);

  await open(page, '/reports/debts');
  await press(page, 'report-filter-min-amount');
  await page.getByTestId('report-filter-min-amount-field').fill('12a');
  await press(page, 'report-filter-min-amount-apply');
  await page.getByText('Montant invalide.').waitFor();
});
