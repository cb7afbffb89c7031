import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener, type HttpBindings } from '@hono/node-server';
import { onTestFinished } from 'vitest';
import { WebSocket } from 'ws';
import { apiBaseUrlProvider } from '#core/api/api-client-provider.ts';
import { credentialHasherProvider } from '#core/auth/verifier/credential-hasher-provider.ts';
import { sqlEngineProvider } from '#core/device/capabilities.ts';
import { Container, type Override, override } from '#core/providers/index.ts';
import { signedInWriterProvider } from '#core/sync/rights/signed-in-writer.ts';
import { openSocketProvider } from '#core/sync/triggers/sync-triggers.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { serverContext } from '../context.ts';
import type { AppUpdate } from '../http/app-version.ts';
import { addSampleShops, quickHasher as hasher } from '../sample/sample-shops.ts';
import { createShopServer } from '../shop-server.ts';
import { openStore } from '../store/open-store.ts';
import { signIn } from './sign-in.ts';

const mayAll = { userIds: [], may: () => true, highestDiscount: undefined, statusTargets: undefined };

/**
 * The shop's server with its sample shops, and devices that reach it over HTTP with the app's own code.
 *
 *     const shop = await testShop();
 *     const counter = shop.newDevice();
 *     await shop.signIn(counter, 'owner');
 *     shop.pass(15 * minute);
 */
export async function testShop(appUpdate?: () => AppUpdate) {
  let time = Date.UTC(2026, 2, 1, 9);
  const now = () => time;
  const log: string[] = [];
  const database = await openStore();
  const context = serverContext({ database, now, hasher, log: (line) => log.push(line) });
  await addSampleShops(context);
  const app = createShopServer({ ...context, appUpdate });
  const requests: string[] = [];
  let isDeaf = false;
  const answer = getRequestListener(async (request, environment) => {
    const answered = await app.fetch(request, environment);
    if (isDeaf) (environment as HttpBindings).incoming.socket.destroy();
    return answered;
  });
  const server = createServer((request, response) => {
    requests.push(`${request.method} ${request.url}`);
    void answer(request, response);
  });
  server.on('upgrade', context.channels.accept);
  // On a busy machine it would hang up just as the next request comes.
  server.keepAliveTimeout = 0;
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  function shutDown(): void {
    server.close();
    server.closeAllConnections();
    context.channels.close();
  }
  onTestFinished(async () => {
    shutDown();
    await context.background.end();
    await database.close();
  });
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  const newDevice = (ahead: number, others: readonly Override[] = []) =>
    new Container([
      override(apiBaseUrlProvider, () => address),
      override(deviceClockProvider, () => () => now() + ahead),
      // A browser only closes it when the server is gone.
      override(openSocketProvider, () => (url: string) => new WebSocket(url).on('error', () => {})),
      override(credentialHasherProvider, () => hasher),
      override(sqlEngineProvider, () => openSqlCipher({ file: ':memory:', memorySecurity: false })),
      ...others,
    ]);

  return {
    address,
    context,
    /** The server is gone from now on. */
    shutDown,
    /** Has the server do what it is asked, and no device hear its answers. */
    async withoutAnswers(work: () => Promise<unknown>) {
      isDeaf = true;
      await work().catch(() => {});
      isDeaf = false;
    },
    /** What came in so far. */
    requests,
    /** Lets time go by, in milliseconds, for the server and all devices. */
    pass(duration: number) {
      time += duration;
    },
    /** For browsers, whose own clocks run: what they do comes one after another by the server's clock as well. */
    letTimePass() {
      let last = Date.now();
      const clock = setInterval(() => {
        time += Date.now() - last;
        last = Date.now();
      }, 10);
      onTestFinished(() => clearInterval(clock));
    },
    /** The last code, or link, that the server would have sent. */
    sent: () => /\S+$/.exec(log.at(-1) ?? '')?.[0] ?? '',
    /** With a clock that is `ahead` of the others by so many milliseconds. */
    newDevice: (ahead = 0) => newDevice(ahead),
    /** Its app lets everybody write everything, as one that somebody has changed. */
    changedDevice: () => newDevice(0, [override(signedInWriterProvider, () => mayAll)]),
    signIn,
  };
}

export type TestShop = Awaited<ReturnType<typeof testShop>>;

export const minute = 60_000;
