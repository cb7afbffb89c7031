/*
 * Fills in the form for a new printer and saves it, with role, connection and language each picked
 * from a list of options. The connection is always the network, which is chosen before the address
 * is filled in. It returns once the save button has left the page, so a caller can go on from
 * there.
 */
import type { Page } from 'playwright-core';
import { open } from './steps.ts';

interface NewPrinter {
  readonly name: string;
  readonly role: string;
  readonly language: string;
}

/** Tells the app of a printer in the network, as on its own page. */
export async function addPrinter(
  page: Page,
  { name, ...choices }: NewPrinter,
  address: string,
): Promise<void> {
  const choose = async (field: string, option: string) => {
    await page.getByTestId(`printer-${field}`).click();
    await page.getByTestId(`option-${option}`).click();
  };
  await open(page, '/settings/printers/new');
  await page.getByTestId('printer-name').fill(name);
  await choose('role', choices.role);
  await choose('connection', 'network');
  await choose('language', choices.language);
  await page.getByTestId('printer-address').fill(address);
  await page.getByTestId('printer-save').click();
  await page.getByTestId('printer-save').waitFor({ state: 'detached' });
}
