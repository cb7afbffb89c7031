/*
 * Runs one shop server with two signed-in browsers against it: `office`, which manages the staff,
 * and `bench`, where the technician works. A change made in the office is awaited as an effect, on
 * its own pages or on the bench, before the next one begins. The steps build on each other: the
 * invitation sets the password with which the bench signs in, and the role change and both
 * sign-outs need the session opened there.
 */
import { expect, it, onTestFinished } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { startShopServer } from '../server/start-shop-server.ts';
import { hasBrowser, openInBrowser } from './run-app.ts';
import { newDevice } from './shop-device.ts';
import { signIn } from './sign-in.ts';
import { open, press } from './steps.ts';

it.skipIf(!hasBrowser)('takes a technician on, lets him do less, and shuts him out', async () => {
  const server = await startShopServer({ folder: await testFolder(), port: 0 });
  onTestFinished(() => server.close());
  const yacine = { phone: '0661 22 33 44', password: 'atelier-yacine' };
  const office = await newDevice(server.address);

  await open(office, '/users');
  await press(office, 'staff-invite');
  await office.getByTestId('staff-form-name').fill('Yacine Brahimi');
  await office.getByTestId('staff-form-phone').fill(yacine.phone);
  await press(office, 'staff-form-role-technician');
  await press(office, 'staff-form-save');
  // The link is read from the share panel, so this comes before `staff-share-done` closes it.
  const invitation = await openInBrowser(await office.getByTestId('staff-share-link').innerText());
  await press(office, 'staff-share-done');
  await office.getByTestId('staff-list').getByText('Yacine Brahimi').click();
  await office.getByTestId('staff-profile').getByText('Invité', { exact: true }).waitFor();
  await invitation.getByRole('textbox').fill(yacine.password);
  await invitation.getByRole('button').click();
  // The password field leaving the page is the sign that the invitation went through, and the
  // bench signs in with that password next.
  await invitation.getByRole('textbox').waitFor({ state: 'detached' });

  const bench = await newDevice(server.address, { member: yacine, platform: 'windows' });
  const customers = bench.getByRole('navigation').getByRole('button', { name: 'Clients' });
  await customers.waitFor();
  const goTo = (page: string) =>
    office.getByRole('navigation').getByRole('button', { name: page }).first().click();
  // Leaves by the menu and comes back: the profile is still open and must now say "Actif".
  await goTo('Clients');
  await office.getByTestId('customers-search').waitFor();
  await goTo('Utilisateurs');
  await office.getByTestId('staff-profile').getByText('Actif', { exact: true }).waitFor();
  await press(office, 'tvx_page.back');
  await office.getByTestId('staff-list').getByText('Invité').waitFor({ state: 'detached' });
  await open(office, '/users/roles');
  await office.getByTestId('roles-list').getByText('Technicien').click();
  await office.getByTestId('roles-perm-customers.view').uncheck();
  await press(office, 'tvx-save-bar.save');
  await office.getByTestId('roles-review-removed').getByText('Voir les clients').waitFor();
  await press(office, 'roles-review-confirm');
  // Nothing is pressed on the bench. The button has to go from a page that is already open.
  await customers.waitFor({ state: 'detached' });

  await open(office, '/users');
  await office.getByTestId('staff-list').getByText('Yacine Brahimi').click();
  await press(office, 'staff-tab-devices');
  await office.getByRole('button', { name: 'Déconnecter' }).click();
  await press(office, 'users.devices.confirm');
  await office.getByTestId('staff-devices-empty').waitFor();
  // Disconnecting a device ends its session, not the membership, so the same phone and password
  // work again.
  await signIn(bench, yacine);

  await office.reload();
  await press(office, 'staff-tab-devices');
  await office.getByRole('button', { name: "Révoquer l'accès hors ligne" }).click();
  await office.getByTestId('users.devices.wipe').check();
  await office.getByTestId('users.devices.lost').waitFor();
  await press(office, 'users.devices.confirm');
  await bench.getByTestId('auth.wipe.confirm').click();
  await bench.getByTestId('auth.blocked.hint').waitFor();
  // `count()` does not wait, so the blocked hint has to be in sight first.
  expect(await bench.getByRole('navigation').count()).toBe(0);
});
