/*
 * Follows customer records through the browser. The first test does all its work in the pages of
 * one narrow device: it makes two records, merges them and anonymizes what is left. The second
 * prepares its data behind the pages, with a reduced role on the server and a repair synced from
 * the owner's device, and then looks at the result as the cashier.
 */
import { expect, it, onTestFinished } from 'vitest';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { update } from '#core/db/write.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { customerPath } from '#features/customers/paths.ts';
import { testFolder } from '../host/test-host.ts';
import { sampleStaff } from '../server/sample/sample-shops.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { roles } from '../server/store/server-tables.ts';
import { testShop } from '../server/testing/test-shop.ts';
import { hasBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { open, press, scan } from './steps.ts';

it.skipIf(!hasBrowser)('knows a customer by their number, makes one of two, and forgets them', async () => {
  const server = await startShopServer({ folder: await testFolder(), port: 0 });
  onTestFinished(() => server.close());
  const page = await newDevice(server.address, { width: 390 });
  // A test id can be in the page more than once, so hidden copies are left out.
  const fill = (field: string, text: string) => page.getByTestId(field).locator('visible=true').fill(text);
  const header = page.getByTestId('customer-detail').locator('visible=true');

  await page.getByRole('navigation').getByRole('button', { name: 'Clients' }).click();
  await press(page, 'customers-new');
  // A code that is scanned where none is expected presses nothing.
  await page.getByTestId('tvx_page.back').locator('visible=true').focus();
  // If the scan pressed the focused back button, the form would close and the next step would find
  // no name to fill.
  await scan(page, '6130001234567');
  await fill('customer-name', 'Zoubida Aït-Kaci');
  // Nor does it become part of a name.
  await scan(page, '6130001234567');
  expect(await page.getByTestId('customer-name').inputValue()).toBe('Zoubida Aït-Kaci');
  await fill('customer-phone-0', '0779 91 28 37');
  await press(page, 'customer-phone-add');
  // These keys are aimed at no field, so the number is saved only if the added field has taken the
  // focus by itself.
  await page.keyboard.type('021 63 45 12');
  // The keyboard leaves a third of the height. The field in use stays above the buttons.
  const email = page.getByTestId('customer-email');
  await email.focus();
  await page.setViewportSize({ width: 390, height: 330 });
  // Asks which element is on top one pixel above the field's lower left corner. A button bar that
  // covers the field would be returned instead. The function runs inside the page, so it can't use
  // variables of the test.
  const isWhole = (field: Element) => {
    const { left, bottom } = field.getBoundingClientRect();
    return document.elementFromPoint(left, bottom - 1) === field;
  };
  await expect.poll(() => email.evaluate(isWhole)).toBe(true);
  await page.setViewportSize({ width: 390, height: 800 });
  await press(page, 'customer-save');
  await header.getByText('0779 91 28 37').waitFor();
  await header.getByText('021 63 45 12').waitFor();
  await press(page, 'tvx_page.back');

  await press(page, 'customers-new');
  await fill('customer-name', 'Zoubida A.');
  // The first customer's number is typed on purpose, to see its owner named. It is then replaced,
  // so that each record brings a number of its own to the merge.
  await fill('customer-phone-0', '0779 91 28 37');
  await page.getByTestId('customer-phone-owner-0').getByText('Aït-Kaci').first().waitFor();
  await fill('customer-phone-0', '0779 91 28 38');
  await press(page, 'customer-save');
  await header.getByText('0779 91 28 38').waitFor();

  // The other record stays, and has both numbers.
  await press(page, 'tvx_page.overflow');
  await press(page, 'customer-merge-open');
  await fill('customer-merge-search', 'zoubida');
  // A click fails when its locator matches several elements, so the search must offer one record
  // only, although both names begin with Zoubida.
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
  // Text that matches nothing counts as detached, so this waits until no Zoubida is left in the
  // list.
  await page.getByText('Zoubida').first().waitFor({ state: 'detached' });
});

it.skipIf(!hasBrowser)('leads nobody from a customer to repairs that they may not open', async () => {
  const shop = await testShop();
  // The role is cut down before the cashier's device signs in, so that device never works with the
  // wider permissions.
  const only = update(roles, { permissions: '["customers.view"]' }, sql`name = 'cashier'`);
  await shop.context.database.run(only);
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  // The owner's device writes both rows in one transaction, the customer first because the repair
  // needs its id.
  const customerId = await counter.read(syncWriterProvider).transaction(async (tx) => {
    const id = await tx.create(customers, { name: 'Yasmine' });
    await tx.create(cases, {
      customerId: id,
      reference: 'MNT-000001',
      trackingToken: 'token',
      currency: 'DZD',
      receivedAt: 1,
      statusChangedAt: 1,
    });
    return id;
  });
  // The rows exist only on the owner's device until this sends them to the server, where the
  // cashier's device gets them.
  await counter.read(syncEngineProvider).requestSync();
  await counter.read(syncEngineProvider).stop();

  const page = await newDevice(shop.address, { member: sampleStaff.cashier });
  await open(page, customerPath(customerId));
  await page.getByText('MNT-000001').waitFor();
  // A count doesn't wait, and on a page that is still loading it would be 0 as well. That is why
  // the reference has to show first.
  expect(await page.getByRole('button', { name: 'MNT-000001' }).count()).toBe(0);
});
