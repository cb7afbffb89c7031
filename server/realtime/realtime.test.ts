/*
 * Runs devices against a test server with real sockets and checks that news reaches them without
 * waiting for their regular sync. Results arrive in their own time, so most checks poll. A shop
 * shows up in `channels.shops` once a socket of one of its members is authorized, which the tests
 * use as the sign that a device is connected. Two tests speak the socket protocol by hand to see
 * what the server itself sends or denies.
 */
import { once } from 'node:events';
import { expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { authApiProvider } from '#core/auth/auth-api.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { sampleStaff } from '../sample/sample-shops.ts';
import { testShop } from '../testing/test-shop.ts';

it('shows a device what another one did, minutes before it would ask by itself', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  const bench = shop.newDevice();
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  for (const device of [counter, bench]) await device.read(syncEngineProvider).requestSync();
  // Two devices of one shop still count as one entry, because `shops` lists shops and not sockets.
  await expect.poll(() => shop.context.channels.shops).toHaveLength(1);

  // Neither device is asked to sync after this write, so the name can reach the bench in time only
  // through a nudge.
  await counter.read(syncWriterProvider).create(customers, { name: 'Yasmine' });
  await expect.poll(() => namesOn(bench)).toEqual(['Yasmine']);
  for (const device of [counter, bench]) await device.dispose();
});

it('shows a device what another one did while it could not hear of it', async () => {
  const shop = await testShop();
  const [counter, bench] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(counter, 'owner');
  await shop.signIn(bench, 'technician');
  const { channels } = shop.context;
  for (const device of [counter, bench]) await device.read(syncEngineProvider).requestSync();
  await expect.poll(() => channels.shops).toHaveLength(1);

  // Only the sockets close. The server keeps running.
  channels.close();
  // The listeners leave the map when their sockets report the close, which happens a little later
  // than `close()` returns.
  await expect.poll(() => channels.shops).toEqual([]);
  // This sync comes before the customer exists, so it cannot be what brings the name. The bench
  // has to catch up by itself afterwards.
  await bench.read(syncEngineProvider).requestSync();
  await counter.read(syncWriterProvider).create(customers, { name: 'Yasmine' });
  await counter.read(syncEngineProvider).requestSync();
  await expect.poll(() => namesOn(bench)).toEqual(['Yasmine']);
  for (const device of [counter, bench]) await device.dispose();
});

it('listens to the other shop once somebody opens that on the device', async () => {
  const { newDevice, signIn, context } = await testShop();
  const device = newDevice();
  const { tenant } = await signIn(device, 'owner');
  // Reading the engine is enough to make the device connect; no sync is requested here.
  device.read(syncEngineProvider);
  await expect.poll(() => context.channels.shops).toEqual([tenant.id]);

  const { phone, password } = sampleStaff.owner;
  const api = device.read(authApiProvider);
  // The owner belongs to two shops, so the password alone opens none. The answer holds a ticket
  // that `selectShop` exchanges for a session.
  const answer = await api.loginWithPassword(phone, password);
  if (answer.next !== 'chooseShop') throw new Error('The owner has two shops');
  const { ticket, shops } = answer.choice;
  const opened = await api.selectShop(ticket, shops[1]!.id);
  if (opened.next !== 'open') throw new Error('The owner is asked for more');
  await device.read(sessionActionsProvider).signIn(opened.session, { password });
  // Comparing the whole list also proves that the device has stopped listening to its first shop.
  await expect.poll(() => context.channels.shops).toEqual([shops[1]!.id]);
  await device.dispose();
});

it('tells an idle device that the server is gone, minutes before it would ask by itself', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  await device.read(syncEngineProvider).requestSync();
  await expect.poll(() => shop.context.channels.shops).toHaveLength(1);
  const state = () => device.read(syncStatusProvider).state;
  // Has to be reached first, or a device that had not connected yet could pass for one that
  // noticed the loss.
  await expect.poll(state).toBe('synced');
  shop.shutDown();
  await expect.poll(state).toBe('offline');
  await device.dispose();
});

it('lets nobody listen to another shop', async () => {
  const shop = await testShop();
  const device = shop.newDevice();
  await shop.signIn(device, 'technician');
  // A bare socket, since the device's own client would ask for its own channel. Replacing `http`
  // turns `https` into `wss` as well.
  const socket = new WebSocket(`${shop.address.replace('http', 'ws')}/app/tolvanix`);
  const [greeting] = await once(socket, 'message');
  // Parsed twice, because the protocol puts the data as a JSON string inside the JSON message.
  const { socket_id } = JSON.parse(JSON.parse(String(greeting)).data);
  // The socket id is genuine and the member is signed in, so the refusal can come only from the
  // channel's name.
  const body = { socket_id, channel_name: 'private-shop.other' };
  const asked = device
    .read(apiClientProvider)
    .call({ method: 'POST', path: '/api/v1/broadcasting/auth', body });
  await expect(asked).rejects.toMatchObject({ kind: 'forbidden' });
});

/**
 * Reads the device's own database, so a name found here has already arrived there.
 */
async function namesOn(device: Container): Promise<string[]> {
  const rows = await device.read(appDatabaseProvider).all(sql`SELECT * FROM ${customers}`, customers);
  return rows.map(({ name }) => name);
}

it('tells a device that it was signed out, and nothing of the shop after that', async () => {
  const shop = await testShop();
  const [office, bench] = [shop.newDevice(), shop.newDevice()];
  await shop.signIn(office, 'owner');
  const { device, tenant } = await shop.signIn(bench, 'technician');
  const socket = new WebSocket(`${shop.address.replace('http', 'ws')}/app/tolvanix`);
  // Catches one message from the moment it is called. A message that comes while no call is
  // waiting is lost, so the order of calls below matters.
  const next = async () => JSON.parse(String((await once(socket, 'message'))[0]));
  const { socket_id } = JSON.parse((await next()).data);
  const channel = `private-shop.${tenant.id}`;
  const body = { socket_id, channel_name: channel };
  const proof = await bench
    .read(apiClientProvider)
    .call({ method: 'POST', path: '/api/v1/broadcasting/auth', body });
  socket.send(JSON.stringify({ event: 'pusher:subscribe', data: { ...(proof as object), channel } }));
  // Takes the confirmation of the subscription, which would otherwise be mistaken for the news
  // expected below.
  await next();

  // Listens before the device is signed out, because the server closes the socket right after its
  // last message and the event could be missed.
  const closed = once(socket, 'close');
  const revoked = {
    method: 'DELETE',
    path: `/api/v1/devices/${device.id}`,
    body: { scope: 'logout' },
  } as const;
  // `next()` stands first so that it is listening before the request leaves. The office makes the
  // call, so the bench is not the device that the nudge leaves out.
  const [news] = await Promise.all([next(), office.read(apiClientProvider).call(revoked)]);
  expect(news).toMatchObject({ event: 'sync.nudge' });
  await closed;
  for (const one of [office, bench]) await one.dispose();
});
