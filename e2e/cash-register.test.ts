/*
 * Plays one day at a till and checks the sum in its drawer after each kind of movement: payments,
 * a refund, an expense, the count and a late payment. A second device looks at the day only after
 * it was closed, so what it shows has come through the server. The steps build on each other, and
 * each expected sum contains all the cash moved before it.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { inShop } from '../server/in-shop.ts';
import { sampleShop, sampleStaff } from '../server/sample/sample-shops.ts';
import { type TestShop, testShop } from '../server/testing/test-shop.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press, says } from './steps.ts';

it.skipIf(!hasBrowser)('counts the drawer of a day, and tells the owner why 200 DA are missing', async () => {
  const shop = await testShop();
  shop.letTimePass();
  // The repair is on the server before either device starts, so both can open it by its id.
  const caseId = await addRepair(shop);
  const [till, office] = await Promise.all([
    newDevice(shop.address, { member: sampleStaff.cashier }),
    newDevice(shop.address),
  ]);

  await open(till, '/cash-register');
  await till.getByTestId('cash-open-float').fill('5000');
  await till.getByTestId('cash-open-submit').click();
  await says(till, 'cash-expected', '5 000 DA');

  await open(till, `/cases/${caseId}`);
  await till.getByTestId('case-tab-payments').click();
  await changeMind(till);
  // The three payments make up the price of 6,000 DA, but only the first two, 3,000 DA, go into
  // the drawer.
  await collect(till, '2000', 'cash', 'deposit');
  await collect(till, '1000', 'cash', 'partial');
  await collect(till, '3000', 'bank_transfer', 'final');
  await till.getByTestId('case-payments-refund').click();
  await till.getByTestId('correction-amount').fill('500');
  await till.getByTestId('payment-method-cash').click();
  await till.getByTestId('correction-reason').fill('Geste commercial');
  // The server gets the request and makes the refund, but the page sees a broken connection, as
  // when only the answer is lost.
  await till.route('**/refunds', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await till.getByTestId('correction-submit').click();
  await till.getByTestId('correction-error').getByText('Réessayez').waitFor();
  await till.unroute('**/refunds');
  // The refund was made all the same, and its form says so before there is another.
  await till.getByTestId('correction-amount').fill('400');
  await till.getByTestId('correction-submit').click();
  await till.getByTestId('correction-error').getByText('a bien été enregistré').waitFor();
  // 6,000 DA paid less one refund of 500. Had the second try gone through as well, 5,100 would be
  // left.
  await till.getByText(/^Remboursable.*5.500/).waitFor();
  await till.getByTestId('correction-cancel').click();

  await open(till, '/cash-register');
  await till.getByTestId('cash-out').click();
  await till.getByTestId('expense-label').fill('Café');
  await till.getByTestId('expense-amount').fill('150');
  await till.getByTestId('expense-receipt-add').click();
  const asked = till.waitForEvent('filechooser');
  await till.getByTestId('take-photo.choose').click();
  // Any picture will do as a receipt, so the page's own screenshot is taken.
  const buffer = await till.screenshot();
  await (await asked).setFiles({ name: 'recu.png', mimeType: 'image/png', buffer });
  await till.getByTestId('expense-receipt-preview').waitFor();
  await till.getByTestId('expense-save').click();
  // 5,000 at the start and 3,000 of payments, less 500 refunded and 150 for coffee, are 7,350.
  await says(till, 'cash-expected', '7 350 DA');

  // The ids name the notes and coins in hundredths of a dinar: three of 2,000 DA, then one each of
  // 1,000, 100 and 50 make 7,150 DA.
  await till.getByTestId('cash-count-200000').fill('3');
  for (const value of [100_000, 10_000, 5000]) await till.getByTestId(`cash-more-${value}`).click();
  await says(till, 'cash-difference', missing);
  // The first try has no note and is refused because of the difference. Only the second one gets
  // to the confirmation.
  await till.getByTestId('cash-close-submit').click();
  await till.getByText("Expliquez l'écart avant de clôturer.").waitFor();
  await till.getByTestId('cash-close-note').fill('Erreur de rendu de monnaie');
  await till.getByTestId('cash-close-submit').click();
  await till.getByTestId('tvx-confirm-danger.confirm').click();
  await till.getByTestId('cash-closed-print').click();
  await till.getByTestId('print-preview').locator('canvas').waitFor();
  await till.getByTestId('print-cancel').click();
  // Playwright refuses to click when several elements match, so this also shows that just one day
  // is in the history.
  await till.getByTestId(/^cash-history-/).click();
  await tellsTheDay(till);

  await open(office, '/cash-register');
  await office.getByTestId(/^cash-history-/).click();
  await tellsTheDay(office);
  await open(office, '/expenses');
  await office
    .getByTestId(/^expense-receipt-/)
    .locator('img')
    .waitFor();
  await voidWithReason(office);

  // Cash that is given back now would be in no report.
  await open(office, `/cases/${caseId}`);
  await office.getByTestId('case-tab-payments').click();
  await office
    .getByTestId(/^payment-tile-/)
    .filter({ hasText: 'Acompte' })
    .click();
  await office.getByTestId('payment-detail-reverse').click();
  await office.getByTestId('register-closed').waitFor();

  // Somebody pays after the count: the register opens on the spot, with what was counted.
  await open(till, `/cases/${caseId}`);
  await till.getByTestId('case-tab-payments').click();
  await till.getByTestId('case-payments-add').click();
  await till.getByTestId('register-open').click();
  await till.getByTestId('register-closed').waitFor({ state: 'detached' });
  await till.getByTestId('payment-submit').click();
  await till.getByTestId('payment-submit').waitFor({ state: 'detached' });
  await open(till, '/cash-register');
  // It opened again with the 7,150 DA that were counted, not the 7,350 expected. The payment adds
  // the 500 DA that the refund had left open.
  await says(till, 'cash-expected', '7 650 DA');

  // What the office takes meanwhile cannot arrive here.
  await till.route('**/api/v1/**', (route) => route.abort());
  await open(till, '/cash-register');
  await till.getByTestId('cash-others-unheard').waitFor();
});

const missing = 'Manquant — attendu 7 350 DA, compté 7 150 DA';

async function tellsTheDay(page: Page): Promise<void> {
  await says(page, 'cash-difference', missing);
  await says(page, 'cash-report-note', 'Erreur de rendu de monnaie');
  await says(page, 'cash-in', '3 000 DA');
  // The refund of 500 and the coffee for 150. The bank transfer appears below, apart from the
  // cash.
  await says(page, 'cash-out-total', '-650 DA');
  await says(page, 'cash-other-methods', '3 000 DA');
}

/** Takes an expense back, and reads later why. */
async function voidWithReason(page: Page): Promise<void> {
  // A locator searches anew at each use, so it can be set up before the row exists, and serves
  // again after the row has gone and come back.
  const taxi = page.getByRole('row').filter({ hasText: 'Taxi' });
  await press(page, 'expense-new');
  await page.getByTestId('expense-label').fill('Taxi');
  await page.getByTestId('expense-amount').fill('600');
  // Paid by card, so it moves no cash: the register is already closed at this point.
  await page.getByTestId('payment-method-card_tpe').click();
  await page.getByTestId('expense-save').click();
  await taxi.click();
  await page.getByTestId('expense-void').click();
  await page.getByTestId('expense-void-reason').fill('Saisie en double');
  await page.getByTestId('expense-void-confirm').click();
  // A voided expense leaves the list, and is found again only after the voided ones are shown.
  await taxi.waitFor({ state: 'detached' });
  await press(page, 'expenses-show-voided');
  await taxi.click();
  await page.getByRole('dialog').getByText('Saisie en double').waitFor();
}

/** A repair for 6,000 DA that its customer has agreed to. */
async function addRepair({ context }: TestShop): Promise<string> {
  const { now } = context;
  return inShop(context, sampleShop.id, async (shop) => {
    const branchId = sampleShop.branches[0].id;
    const customerId = await shop.create(customers, { name: 'Zoubida' });
    const intake = { receivedAt: now(), statusChangedAt: now(), currency: 'DZD', trackingToken: 't' };
    const repair = { reference: 'MNT-000001', status: 'quote_accepted', customerId, branchId } as const;
    const caseId = await shop.create(cases, { ...intake, ...repair });
    const device = { caseId, caseCycleId: caseId, itemIndex: 1, labelCode: 'MNT-000001-1', branchId };
    // Prices are stored in hundredths, so 600,000 is 6,000 DA, while the forms in this test take
    // whole dinars.
    const agreed = { reportedProblem: 'Écran cassé', decision: 'accepted', agreedPrice: 600_000 } as const;
    await shop.create(caseItems, { ...device, ...agreed });
    return caseId;
  });
}

/** Leaves a payment, and has the keyboard where it was right before. */
async function changeMind(page: Page): Promise<void> {
  const add = page.getByTestId('case-payments-add');
  // The menu gets the keyboard first and gives it up again. If the app returned to an older place
  // than the last button, the check at the end would notice.
  await page.getByTestId('tvx_page.overflow').locator('visible=true').press('Enter');
  await page.getByRole('menu').press('Escape');
  await add.press('Enter');
  // Something has to be typed, so that Escape asks before it discards the payment.
  await page.getByTestId('payment-amount').fill('1');
  await page.keyboard.press('Escape');
  const leave = page.getByTestId('tvx-confirm-danger.confirm');
  // Somebody reads the question first.
  await leave.evaluate(() => Promise.all(document.getAnimations().map(({ finished }) => finished)));
  await leave.press('Enter');
  await page.getByTestId('payment-amount').waitFor({ state: 'detached' });
  // Polled, because the focus may come back a moment after the form has gone.
  await expect.poll(() => add.evaluate((button) => button === document.activeElement)).toBe(true);
}

async function collect(page: Page, amount: string, method: string, type: string): Promise<void> {
  await page.getByTestId('case-payments-add').click();
  await page.getByTestId('payment-amount').fill(amount);
  await page.getByTestId(`payment-method-${method}`).click();
  await page.getByTestId(`payment-type-${type}`).click();
  // Somebody leans on the key: that is one payment, and opens no other.
  await page.getByTestId('payment-amount').focus();
  // Without an `up` in between, Playwright reports each further `down` as a repeat of a held key.
  // 30 times 30 ms hold it for about a second, long enough for the form to close under it.
  for (let time = 0; time < 30; time++) {
    await page.keyboard.down('Enter');
    await page.waitForTimeout(30);
  }
  await page.keyboard.up('Enter');
  // If the held key had opened the form again, its button would still be there and this wait would
  // run out.
  await page.getByTestId('payment-submit').waitFor({ state: 'detached' });
}
