/*
 * Runs the account calls from client devices against a test shop, from a new password to the purge
 * of a closed shop. Each test builds its own shop, signs devices in as sample staff, and moves the
 * clock with `shop.pass` where time matters. `call` sends plain requests, so that a test can look
 * at the exact answer or refusal, and `shop.sent` hands over the code or link that went out.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { countRows, readRow } from '#core/db/read-rows.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { users } from '#core/db/tables/users.ts';
import { setLanguage } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import { ownLanguageProvider } from '#features/account/data/own-language.ts';
import { doHourlyWork } from '../../hourly-work.ts';
import { sampleShop, sampleStaff } from '../../sample/sample-shops.ts';
import { serverTables } from '../../store/server-tables.ts';
import { testShop } from '../../testing/test-shop.ts';

const { owner, technician, cashier } = sampleStaff;

const call = (device: Container, method: 'GET' | 'POST' | 'PUT' | 'PATCH', path: string, body?: object) =>
  device.read(apiClientProvider).call({ method, path: `/api/v1${path}`, body });

it('changes the password of all shops that it opened, and signs the other devices out', async () => {
  const shop = await testShop();
  const here = shop.newDevice();
  const elsewhere = shop.newDevice();
  const { user } = await shop.signIn(here, 'owner');
  await shop.signIn(elsewhere, 'owner');
  const api = here.read(authApiProvider);
  const change = (current_password: string, password: string) =>
    api.changePassword(password, { current_password });
  await expect(change('wrong', 'brand new')).rejects.toMatchObject({
    kind: 'validation',
    body: { errors: { current_password: [{ message: 'Mot de passe incorrect.' }] } },
  });
  // The current password is right this time, so the refusal has to fall on the new one.
  await expect(change(owner.password, '87654321')).rejects.toMatchObject({
    body: { errors: { password: [{}] } },
  });
  await change(owner.password, 'brand new');
  await expect(call(here, 'GET', '/me')).resolves.toMatchObject({ user: { id: owner.id } });
  // Same member, other device: the change ends this session and spares the one that made it.
  await expect(call(elsewhere, 'GET', '/me')).rejects.toMatchObject({ kind: 'unauthenticated' });
  const answer = await api.loginWithPassword(owner.phone, 'brand new');
  // The owner's phone number opens more than one shop, so a correct password leads to a choice and
  // not straight to a session.
  if (answer.next !== 'chooseShop') throw new Error(answer.next);
  const { ticket, shops } = answer.choice;
  // One higher than at the first sign-in: the two refused attempts above must not count as
  // changes.
  expect(await api.selectShop(ticket, shops[0]!.id)).toMatchObject({
    session: { user: { credentialsVersion: user.credentialsVersion! + 1 } },
  });
});

it('has a new number and a new address confirmed', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'technician');
  const api = device.read(authApiProvider);
  const secret = { current_password: technician.password };

  const ticketFor = async (phone: string) => {
    const challenge = await api.requestCode(phone, 'phone_change');
    return api.verifyCode(challenge, shop.sent());
  };
  // A code proves that somebody holds the number, not that it is free. The ticket is valid here,
  // and the change is still refused because the cashier has this number.
  const taken = { otp_ticket: await ticketFor(cashier.phone), ...secret };
  await expect(call(device, 'POST', '/me/phone', taken)).rejects.toMatchObject({ code: 'phone_in_use' });
  const ticket = await ticketFor('+213661000000');
  const wrong = { otp_ticket: ticket, current_password: 'wrong' };
  await expect(call(device, 'POST', '/me/phone', wrong)).rejects.toMatchObject({ kind: 'validation' });
  // Sends the same ticket as the refused request before it, so a wrong password must not use the
  // ticket up.
  await call(device, 'POST', '/me/phone', { otp_ticket: ticket, ...secret });

  const email = 'karim@example.com';
  await expect(call(device, 'PATCH', '/me', { email })).rejects.toMatchObject({ kind: 'validation' });
  await call(device, 'PATCH', '/me', { email, ...secret });
  // Opening the link from the mail confirms the address. Without this step `email_verified_at`
  // below would not be a string.
  expect((await fetch(shop.sent())).status).toBe(200);
  expect(await call(device, 'GET', '/me')).toMatchObject({
    user: { phone: '+213661000000', email, email_verified_at: expect.any(String) },
  });

  // Strangers get no mail for each address that somebody tries.
  const toStranger = (n: number) => call(device, 'PATCH', '/me', { email: `${n}@example.com`, ...secret });
  // One change of address went through above and four more follow here. The next one is refused,
  // and is allowed again after an hour.
  for (let n = 0; n < 4; n++) await toStranger(n);
  await expect(toStranger(5)).rejects.toMatchObject({ code: 'rate_limited' });
  shop.pass(HOUR);
  await call(device, 'PATCH', '/me', { email, ...secret });
  // The address was replaced in the meantime, so it has to be confirmed anew before it can serve
  // for the reset below.
  await fetch(shop.sent());

  // With a confirmed address, a forgotten password can be reset by e-mail.
  await api.requestPasswordResetLink({ email });
  const link = shop.sent();
  expect(await (await fetch(link)).text()).toContain('<form method="post">');
  const send = async (password: string) =>
    (await fetch(link, { method: 'POST', body: new URLSearchParams({ password }) })).status;
  // The link works once. Repeating the same request, because its answer got lost, still succeeds.
  expect([await send('brand new'), await send('brand new'), await send('another one')]).toEqual([
    200, 200, 410,
  ]);
  // Signs in with the new number and the first of the two new passwords, which shows that the
  // refused 'another one' changed nothing.
  expect(await api.loginWithPassword('+213661000000', 'brand new')).toMatchObject({ next: 'open' });
});

it('forgets members who leave, and closes the shop of an owner who does', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  const leave = (device: Container, scope: string, current_password: string) =>
    call(device, 'POST', '/me/deletion', { scope, current_password });
  await expect(leave(bench, 'shop', technician.password)).rejects.toMatchObject({
    code: 'shop_deletion_owner_only',
  });
  await leave(bench, 'account', technician.password);
  const api = bench.read(authApiProvider);
  // The deleted member's number and password are gone, so this looks like any wrong sign-in. The
  // cashier below still has both and is told 'user_inactive', because it is the shop that closed.
  await expect(api.loginWithPassword(technician.phone, technician.password)).rejects.toMatchObject({
    code: 'invalid_credentials',
  });

  await leave(counter, 'shop', owner.password);
  await expect(api.loginWithPassword(cashier.phone, cashier.password)).rejects.toMatchObject({
    code: 'user_inactive',
  });
  // The owner can still sign in to download the data.
  expect((await shop.signIn(counter, 'owner')).user.id).toBe(owner.id);
});

it('deletes all that a closed shop has stored after 30 days, and nothing of another shop', async () => {
  const shop = await testShop();
  const [counter, till] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(counter, 'owner');
  await shop.signIn(till, 'cashier');
  const { database, files } = shop.context;
  // The path begins with the shop's id, because the purge deletes files by that id alone.
  const photo = `${sampleShop.id}/photo`;
  await files.write(photo, new Uint8Array([1]));
  const held = async (isClosed: boolean) => {
    const owned = [...syncedTables, ...serverTables].filter((table) => 'tenantId' in table.columns);
    // The comparison in brackets gives 1 for rows of the sample shop and 0 for those of other
    // shops, so one query serves both sides.
    const which = sql`(tenant_id = ${sampleShop.id}) = ${Number(isClosed)}`;
    const counts = await Promise.all(owned.map((table) => countRows(database, sql`${table} WHERE ${which}`)));
    return owned.flatMap(({ name }, index) => (counts[index] ? [`${name} ${counts[index]}`] : []));
  };
  // Counted before the shop closes, to be compared after the purge: a delete that reached too far
  // would lower one of these counts.
  const others = await held(false);
  await call(counter, 'POST', '/me/deletion', { scope: 'shop', current_password: owner.password });

  // One millisecond short of 30 days, the hourly work must leave everything in place. The single
  // one added below reaches the limit, which itself counts as over.
  shop.pass(30 * DAY - 1);
  await doHourlyWork(shop.context, shop.address);
  expect(await held(true)).toContainEqual(expect.stringMatching(/^branches/));
  shop.pass(1);
  await doHourlyWork(shop.context, shop.address);
  const names = (await held(true)).map((table) => table.split(' ')[0]);
  // These are the tables that the purge keeps, as far as they have a tenant id. The shops' own
  // table is kept too, but is found by `id` and so never shows up in this list.
  expect(names.sort()).toEqual([
    'server_credentials',
    'server_roles',
    'server_sessions',
    'server_shop_versions',
    'users',
  ]);
  expect(await held(false)).toEqual(others);
  expect(await files.read(photo)).toBeUndefined();
  const staff = await database.all(sql`SELECT * FROM ${users} WHERE tenant_id = ${sampleShop.id}`, users);
  // The rows of the staff still exist. Joined into one string, their names and phone numbers must
  // come to nothing.
  expect(staff.map(({ name, phone }) => name + phone).join('')).toBe('');
  // A device that was away all the time still learns that it has to erase its own copy.
  await expect(call(till, 'GET', '/me')).rejects.toMatchObject({ body: { meta: { deleted: 'shop' } } });
});

it('writes to members in the language that they chose on the first page', async () => {
  const { newDevice, signIn, context } = await testShop();
  const device = newDevice();
  // Read only to start the provider; its value isn't used. The language is then chosen before
  // anybody signs in, as on the first page.
  device.read(ownLanguageProvider);
  await setLanguage(device, 'ar');
  await signIn(device, 'technician');
  const locale = async () => (await readRow(context.database, users, sampleShop.id, technician.id))?.locale;
  // Polls because signing in doesn't wait for the language to be stored: nothing here can be
  // awaited for it.
  await expect.poll(locale).toBe('ar');
  // Who signs in next on this device has chosen nothing.
  await signIn(device, 'cashier');
  const cashiers = await readRow(context.database, users, sampleShop.id, cashier.id);
  expect(cashiers?.locale).toBe('fr');
});
