/*
 * Drives a customer import in a real browser, from picking a CSV file to undoing the run. The
 * steps build on each other: the phone column is mapped by hand, the preview reports a bad number,
 * the run creates the remaining rows, and the undo takes them out again. Two reloads in between
 * check that neither the mapping nor a finished run lives only in the open page.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press, says } from './steps.ts';

const customers = [
  'Client;À joindre au;Ville',
  'Zoubida Aït-Kaci;0779 91 28 37;Alger',
  'Société Électro-Plus;+213 661 22 33 44;Oran',
  'Sans numéro;05 12;Blida',
].join('\r\n');

it.skipIf(!hasBrowser)(
  'brings customers in from a file, gives back what is wrong, and undoes it',
  async () => {
    const page = await newDevice(undefined, { width: 390 });
    await open(page, '/settings/import-export/import');
    await press(page, 'import-type-customers');
    await choose(page, 'clients.csv', customers);
    await says(page, 'import-missing', 'Téléphone');
    await press(page, 'import-map-À joindre au');
    await page.getByRole('option', { name: 'Téléphone (obligatoire)' }).click();
    // Whoever looks something up meanwhile finds it as it was.
    await page.reload();
    await press(page, 'import-validate');
    // The last row has 05 12 as its number, which is refused, so 2 of the 3 rows are created
    // below.
    await says(page, 'import-preview', 'Téléphone : numéro invalide');

    // The answer is lost, and the page with it.
    await page.route('**/run', async (route) => {
      // The server does its work, but the route is never fulfilled, so the page can learn the
      // result only through import-last.
      await route.fetch();
      await page.reload();
    });
    await press(page, 'import-run');
    await press(page, 'import-last');
    await says(page, 'import-total-created', '2');
    const download = page.waitForEvent('download');
    await press(page, 'import-errors-file');
    expect((await download).suggestedFilename()).toBe('import-customers-erreurs.xlsx');
    // An xlsx file is a ZIP archive, and those begin with PK.
    expect((await readFile(await (await download).path())).subarray(0, 2).toString()).toBe('PK');

    await open(page, '/customers');
    await page.getByText('Zoubida Aït-Kaci').waitFor();
    await open(page, '/settings/import-export/import');
    await press(page, 'import-last');
    await press(page, 'import-undo');
    await says(page, 'import-total-reverted', '2');
    await open(page, '/customers');
    await page.getByText('Zoubida Aït-Kaci').waitFor({ state: 'detached' });
  },
);

async function choose(page: Page, name: string, content: string): Promise<void> {
  const chooser = page.waitForEvent('filechooser');
  await press(page, 'import-pick');
  await (await chooser).setFiles({ name, mimeType: 'text/csv', buffer: Buffer.from(content) });
}
