/*
 * Drives the app in a real browser through printing, first on a printer started by the test
 * itself, then as a PDF download. The first test registers one address as both receipt and label
 * printer, takes a device in, and switches the printer off and on again between two attempts at
 * the receipt. The second writes a finished repair straight into the shop's data, then holds back
 * what the page pushes at the hand-over, so that the invoice can be compared before and after the
 * server has it.
 */
import type { Page } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { startPrinter } from '../printer/start-printer.ts';
import { inShop } from '../server/in-shop.ts';
import { sampleShop } from '../server/sample/sample-shops.ts';
import { type TestShop, testShop } from '../server/testing/test-shop.ts';
import { addPrinter } from './add-printer.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press } from './steps.ts';

it.skipIf(!hasBrowser)(
  'sticks a label on what is taken in, and prints its receipt once, though the printer was off',
  async () => {
    let printer = await startPrinter(0);
    // The hook reads the variable only when the test ends, so it closes the printer that is
    // running then, not the one started first.
    onTestFinished(() => printer.close());
    const page = await newDevice();
    await addPrinter(page, { name: 'Comptoir', role: 'receipt', language: 'escpos' }, printer.address);
    await addPrinter(page, { name: 'Étiqueteuse', role: 'label', language: 'tspl' }, printer.address);
    // Looks the printer up at each call, and makes one string of all texts on a print, so that a
    // test need not know how the paper is laid out.
    const lines = () => printer.prints.map(({ paper }) => paper.texts.join(' '));

    const reference = await takeIn(page);
    // The array has one entry, so the label must come out alone: a receipt printed unasked would
    // fail here.
    await expect.poll(lines).toEqual([expect.stringContaining(reference)]);

    await printer.close();
    await page.getByTestId('case-print').waitFor();
    // One dialog, however often somebody asks before it is there.
    for (let press = 0; press < 2; press++) await page.keyboard.press('Control+KeyP');
    await page.getByTestId('print-go').click();
    await page.getByTestId('print-failed').getByText('Comptoir').waitFor();
    // Takes the port out of "host:port" and listens there again, because the app still has the old
    // address stored for both printers.
    printer = await startPrinter(Number(printer.address.split(':')[1]));
    await page.getByTestId('print-go').click();
    await page.getByTestId('print-outcome').waitFor();
    // Counts the prints of the second printer. The failed attempt must not come out in addition to
    // the repeated one.
    await expect.poll(() => printer.prints).toHaveLength(1);

    await page.getByTestId('case-print').click();
    await page.getByTestId('print-duplicate').waitFor();
  },
);

it.skipIf(!hasBrowser)(
  'gives the invoice its number while it is looked at, right after the hand-over',
  async () => {
    const shop = await testShop();
    const caseId = await addRepaired(shop);
    const page = await newDevice(shop.address);
    await open(page, `/cases/${caseId}`);
    await press(page, 'case-next');
    await press(page, 'handover-item-1');
    await press(page, 'handover-leave-debt');
    let answer = () => {};
    // The promise runs its function at once, so `answer` is the real resolver before anything can
    // call it.
    const isAnswered = new Promise<void>((resolve) => {
      answer = resolve;
    });
    // Must be in place before the hand-over is confirmed, or the push could be through before the
    // first picture is taken. Once answered, the promise stays resolved, and later pushes pass
    // without delay.
    await page.context().route('**/sync/push', (route) => isAnswered.then(() => route.continue()));
    await press(page, 'handover-confirm');
    await page.getByRole('dialog').getByTestId('case-print').click();
    const paper = page.getByTestId('print-preview').locator('canvas');
    // The whole canvas as one string: a single changed pixel makes it differ.
    const picture = () => paper.evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL());
    const proForma = await picture();
    answer();
    await expect.poll(picture).not.toBe(proForma);
    // Starts to wait before the button is pressed, so that a quick download is not missed.
    const [file] = await Promise.all([page.waitForEvent('download'), press(page, 'print-send')]);
    expect(file.suggestedFilename()).toBe('Facture_FAC-000001.pdf');
  },
);

/** A repair for 6,000 DA that waits for its owner. */
function addRepaired({ context }: TestShop): Promise<string> {
  // Amounts are stored in hundredths of a dinar: 600_000 is 6,000 DA. The customer comes first,
  // then the case, then its item, as each needs the id of the one before.
  const { now } = context;
  return inShop(context, sampleShop.id, async (shop) => {
    const branchId = sampleShop.branches[0].id;
    const customerId = await shop.create(customers, { name: 'Zoubida' });
    const repair = {
      reference: 'MNT-000001',
      status: 'ready_for_pickup',
      trackingToken: 't',
      currency: 'DZD',
    } as const;
    const times = { receivedAt: now(), statusChangedAt: now() };
    const caseId = await shop.create(cases, { ...repair, ...times, customerId, branchId });
    const device = { caseId, caseCycleId: caseId, itemIndex: 1, labelCode: 'MNT-000001-1', branchId };
    const agreed = { decision: 'accepted', agreedPrice: 600_000, reportedProblem: 'Écran cassé' } as const;
    await shop.create(caseItems, { ...device, ...agreed });
    return caseId;
  });
}

async function takeIn(page: Page): Promise<string> {
  await open(page, '/cases/new');
  await page.getByTestId('intake-phone').fill('0779 91 28 37');
  await page.getByTestId('intake-name').fill('Zoubida Aït-Kaci');
  await page.getByTestId('intake-item-0-model').fill('Galaxy A54');
  await page.getByRole('button', { name: 'Écran cassé' }).click();
  await page.getByTestId('intake-submit').click();
  const title = await page.getByTestId('intake-success-title').textContent();
  // Takes the digits and hyphens after "MNT-" from the title. Without a reference there is no
  // match, and the test fails here rather than later.
  return /MNT-[\d-]+/.exec(title ?? '')![0];
}
