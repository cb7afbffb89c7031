/*
 * Fills in one repair form and interrupts it with a reload and a lock before saving it, then tries
 * a short form and a customer who is already known. What the page shows is compared with the app's
 * folder on disk, where photos lie under `drafts` and `preferences.json` must not give the name or
 * the code away. All steps share one page and one folder, so each starts from what the step before
 * has left.
 */
import { readdir, readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { newCasePath } from '#features/cases/paths.ts';
import { testFolder } from '../host/test-host.ts';
import { hasBrowser, openInBrowser, runApp } from './run-app.ts';
import { lockAndReturn, prepareLock, signIn } from './sign-in.ts';
import { open, press } from './steps.ts';

it.skipIf(!hasBrowser)(
  'keeps what was not saved yet through the lock, and a whole repair with its photos through a reload too, sealed',
  async () => {
    const folder = await testFolder();
    const page = await openInBrowser((await runApp(folder)).address);
    await signIn(page);
    await prepareLock(page);
    await openIntake(page);
    await page.getByTestId('intake-phone').fill('0779 91 28 37');
    await page.getByTestId('intake-name').fill('Zoubida Aït-Kaci');
    await page.getByTestId('intake-item-0-problem').fill('Écran cassé');
    await takePhoto(page);
    // Itself and its thumbnail.
    await expect.poll(() => filesIn(join(folder, 'drafts'))).toHaveLength(2);
    await page.getByTestId('intake-item-0-secret-type-pin').click();
    await page.getByTestId('intake-item-0-secret-value').fill('258036');
    // Nobody waits until it is kept.
    await page.reload();
    await expectAll(page);
    // The name is back on the page, yet it cannot be found as plain text on disk, and neither can
    // the code.
    expect(await readFile(join(folder, 'preferences.json'), 'utf8')).not.toMatch(/258036|Zoubida/);

    // Somebody talks for a while.
    await lockAndReturn(page);
    await openIntake(page);
    await expectAll(page);

    await press(page, 'intake-submit');
    await press(page, 'intake-success-open');
    await page.getByTestId('case-item-1').locator('img').waitFor();
    // The code was kept nowhere. Whoever may see codes can still type it.
    await press(page, 'case-item-1-type-secret');
    await page.getByTestId('secret-retype-value').fill('258036');
    await press(page, 'secret-retype-save');
    await page.getByTestId('case-item-1-secret').waitFor();
    // Saving the repair clears the draft up: both photo files are gone, and so is its entry in the
    // preferences.
    expect(await filesIn(join(folder, 'drafts'))).toEqual([]);
    expect(await readFile(join(folder, 'preferences.json'), 'utf8')).not.toContain('intake_draft');

    // A short form has no draft, and waits for its author all the same.
    const found = page.getByTestId('diag-1-found');
    await press(page, 'case-diagnose');
    await found.fill('Dalle et nappe');
    await lockAndReturn(page);
    await page.getByRole('navigation').getByRole('button', { name: 'Réparations' }).click();
    // The name may be in the page more than once, so the click goes to one in sight.
    await page.getByText('Zoubida Aït-Kaci').locator('visible=true').click();
    await press(page, 'case-diagnose');
    expect(await found.inputValue()).toBe('Dalle et nappe');

    // New numbers of somebody who turns out to be known are offered for their record, in sight also in a low window.
    await page.setViewportSize({ width: 1280, height: 420 });
    await open(page, newCasePath);
    await page.getByTestId('intake-phone').fill('0661 00 00 01');
    await page.getByTestId('intake-second-phone').fill('0661 00 00 02');
    await page.getByTestId('intake-name').fill('Zoubida');
    // Both numbers are typed before the known customer is picked, so both are offered for the
    // record, which makes two buttons.
    await page.locator('[data-testid^=intake-match-]').click();
    await expect.poll(() => page.getByTestId('intake-add-phone').count()).toBe(2);
    // `y` counts from the top of the window. Above 0, the offer has not been scrolled out over the
    // upper edge.
    expect((await page.getByTestId('intake-add-phone').first().boundingBox())!.y).toBeGreaterThan(0);
  },
);

async function openIntake(page: Page): Promise<void> {
  await page.getByRole('navigation').getByRole('button', { name: 'Réparations' }).click();
  await press(page, 'cases-new');
}

async function takePhoto(page: Page): Promise<void> {
  await page.getByTestId('intake-item-0-photo-add').click();
  // The wait begins before the click that opens the chooser. Begun after it, the event could
  // already be over.
  const asked = page.waitForEvent('filechooser');
  await page.getByTestId('take-photo.choose').click();
  // A screenshot of the page serves as the photo, so the app gets a real PNG without a file of its
  // own.
  await (await asked).setFiles({ name: 'a54.png', mimeType: 'image/png', buffer: await page.screenshot() });
  await page.getByTestId('intake-item-0-photo-0').waitFor();
}

/**
 * Expects the form as it must look after an interruption: photo drawn, name back, code empty. The
 * image is awaited first because the values are read once, without polling.
 */
async function expectAll(page: Page): Promise<void> {
  await page.getByTestId('intake-item-0-photo-0').locator('img').waitFor();
  expect(await page.getByTestId('intake-name').inputValue()).toBe('Zoubida Aït-Kaci');
  // The kind of code is there, and asks for the code.
  await page.getByText('Le code de déverrouillage est à saisir de nouveau').waitFor();
  expect(await page.getByTestId('intake-item-0-secret-value').inputValue()).toBe('');
}

/**
 * Names the files at any depth and leaves folders out. A folder that cannot be read, such as one
 * not made yet, counts as empty, so callers can poll before the first photo is stored.
 */
async function filesIn(folder: string): Promise<string[]> {
  const entries = await readdir(folder, { recursive: true, withFileTypes: true }).catch(() => []);
  return entries.filter((entry) => entry.isFile()).map(({ name }) => name);
}
