/*
 * Takes a new shop through its first day in a browser, once in French at phone width and once in
 * Arabic at desktop width: sign-up, setup, sample data, one sale with the closing of the register,
 * and one repair whose receipt is printed. The helpers share one page, and each leaves it where
 * the next can begin, so their order matters. The test shop hands over the sign-up code, and the
 * test printer collects what is printed. Steps go by test ids where they can, so that they hold in
 * both languages.
 */
import type { Page } from 'playwright-core';
import { expect, it, onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { startPrinter } from '../printer/start-printer.ts';
import { type TestShop, testShop } from '../server/testing/test-shop.ts';
import { addPrinter } from './add-printer.ts';
import { hasBrowser, openInBrowser, runApp } from './run-app.ts';
import { open, press, says } from './steps.ts';

// The lists are buttons to press in turn: at 390 pixels the way to the sales leads through "Plus",
// at 1440 one press is enough.
it.skipIf(!hasBrowser).each([
  {
    language: 'fr',
    width: 390,
    lastSync: 'Dernière synchro',
    sales: ['Plus', 'Ventes'],
    payments: ['Plus', 'Paiements'],
  },
  { language: 'ar', width: 1440, lastSync: 'آخر مزامنة', sales: ['المبيعات'], payments: ['المدفوعات'] },
])('takes a new owner from the first page to the first receipt: %j', { timeout: 300_000 }, async (there) => {
  const [shop, printer] = await Promise.all([testShop(), startPrinter(0)]);
  onTestFinished(() => printer.close());
  shop.letTimePass();
  const { address } = await runApp(await testFolder(), shop.address);
  const page = await openInBrowser(address, there.width);
  await page.getByTestId(`auth.welcome.lang.${there.language}`).click();
  await signUp(page, shop);
  await setUp(page);
  // Whoever opens an address before the shop is on the device in full starts on the page of the first sync.
  await page.getByText(there.lastSync).waitFor();
  await tryTheSample(page);
  await sellAndClose(page, there);
  await addPrinter(page, { name: 'Comptoir', role: 'receipt', language: 'escpos' }, printer.address);
  await takeIn(page);
  await says(page, 'intake-success-title', 'MNT-');
  await press(page, 'case-print');
  await page.getByTestId('print-go').click();
  // The press returns before anything has reached the printer, so the prints are polled.
  await expect.poll(() => printer.prints).toHaveLength(1);
});

async function signUp(page: Page, shop: TestShop): Promise<void> {
  await page.getByTestId('auth.welcome.signup').click();
  await page.getByTestId('auth.phone').fill('0555 98 76 54');
  await page.getByTestId('auth.signup.terms').check();
  await page.getByTestId('auth.signup.phone.submit').click();
  // The code is sent before the page that asks for it shows.
  await page.getByTestId('auth.otp').waitFor();
  await page.getByTestId('auth.otp').fill(shop.sent());
  // Nothing submits the code here: filling in the name waits until its field has appeared.
  await page.getByTestId('auth.signup.name').fill('Yacine Kaci');
  await page.getByTestId('auth.signup.shop').fill('Phone Kouba');
  await page.getByTestId('auth.signup.password').fill('vert-atelier-88');
  await page.getByTestId('auth.signup.account.submit').click();
}

/** The connection is lost in each step, just before the answer: what was typed is still there, and is sent again. */
async function setUp(page: Page): Promise<void> {
  const next = page.getByTestId('setup.next');
  async function goOn(typed?: () => Promise<void>, button = next): Promise<void> {
    // fetch() carries the request to the server, and only then does abort() make it fail for the
    // page. The second press thus repeats a step that the server has already answered, and the
    // setup has to go on all the same.
    await page.route('**/onboarding/**', async (route) => {
      await route.fetch();
      await route.abort();
    });
    await button.click();
    await page.getByRole('alert').waitFor();
    await typed?.();
    // With the route still in place, the second answer would be lost as well.
    await page.unroute('**/onboarding/**');
    await button.click();
  }
  const name = page.getByTestId('setup.shop.name');
  await name.fill('Phone Kouba 2');
  await goOn(async () => expect(await name.inputValue()).toBe('Phone Kouba 2'));
  const phones = page.getByTestId('setup.preset.phone');
  await phones.click();
  await goOn(async () => expect(await phones.getAttribute('aria-pressed')).toBe('true'));
  // goOn returns right after its second press. This step has no field to fill that would wait for
  // it, so the wait is explicit, before the skip button is pressed.
  await page.getByTestId('setup.currency').waitFor();
  await goOn(undefined, page.getByTestId('setup.skip'));
  const narrow = page.getByTestId('setup.size.58mm');
  await narrow.check();
  await goOn(async () => expect(await narrow.isChecked()).toBe(true));
  await page.getByTestId('setup.team.alone').waitFor();
  await goOn();
  await page.getByTestId('setup.done').click();
  await press(page, 'tour-skip');
  await page.getByRole('navigation').waitFor();
}

async function tryTheSample(page: Page): Promise<void> {
  await open(page, '/cases');
  await page.getByTestId('cases-sample-load').click();
  await page.getByTestId('cases-list').getByText('MNT-DEMO-1').click({ button: 'right' });
  // count() answers at once, so the menu has to be open first, or a 0 would prove nothing.
  await page.getByTestId('case-context-open').waitFor();
  expect(await page.getByTestId('case-context-notify').count()).toBe(0);
  await page.keyboard.press('Escape');
  // Removing the sample leaves an empty list again, before the first real repair.
  await page.getByTestId('cases-sample-remove').click();
  await page.getByTestId('cases-empty').waitFor();
}

interface Ways {
  readonly sales: readonly string[];
  readonly payments: readonly string[];
}

/** From the first sale to the first closing of the register, by what the pages show alone. */
async function sellAndClose(page: Page, { sales, payments }: Ways): Promise<void> {
  // An exact name keeps a short label from matching longer ones too, and last() settles on one
  // button where several have that name.
  const go = async (way: readonly string[]) => {
    for (const name of way) await page.getByRole('button', { name, exact: true }).last().click();
  };
  await go(sales);
  const cart = page.getByTestId('pos-tab-cart');
  await cart.or(page.getByTestId('pos-free-line')).first().waitFor();
  // isVisible() doesn't wait, which is why the line before does: it ends as soon as either the tab
  // of the cart or the button for a free line is there. Only a layout with the tab needs this
  // press.
  if (await cart.isVisible()) await cart.click();
  await press(page, 'pos-free-line');
  await page.getByTestId('pos-free-name').fill('Coque');
  await page.getByTestId('pos-free-price').fill('1500');
  await press(page, 'pos-free-save');
  await page.getByTestId('register-float').fill('2000');
  await press(page, 'register-open');
  // The register is opened in the middle of the sale, and the checkout has to wait for that.
  await page.getByTestId('register-closed').waitFor({ state: 'detached' });
  await press(page, 'pos-checkout');
  await press(page, 'pos-new-sale');
  await press(page, 'tvx_page.back');
  await go(payments);
  await press(page, 'payments-cash-register');
  // The float of 2000 and the one sale of 1500 make 3500 in the drawer.
  await page.getByTestId('cash-counted').fill('3500');
  await press(page, 'cash-close-submit');
  await press(page, 'tvx-confirm-danger.confirm');
  await page
    .getByTestId(/^cash-history-/)
    .getByText('Z-000001')
    .waitFor();
}

/** A phone asks step by step. */
async function takeIn(page: Page): Promise<void> {
  const next = async () => {
    // Where all is asked on one page there is no such button, and this does nothing.
    if (await page.getByTestId('intake-next').isVisible()) await press(page, 'intake-next');
  };
  await open(page, '/cases/new');
  await page.getByTestId('intake-phone').fill('0779 91 28 37');
  await page.getByTestId('intake-name').fill('Zoubida Aït-Kaci');
  await next();
  await page.getByTestId('intake-item-0-model').fill('Galaxy A54');
  await page.getByTestId('intake-item-0-problem').fill('Écran cassé');
  await next();
  await press(page, 'intake-submit');
}
