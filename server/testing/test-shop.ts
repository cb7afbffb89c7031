import { once } from 'node:events';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { getRequestListener, type HttpBindings } from '@hono/node-server';
import { onTestFinished } from 'vitest';
import { apiBaseUrlProvider } from '#core/api/api-client-provider.ts';
import { credentialHasherProvider } from '#core/auth/verifier/credential-hasher-provider.ts';
import { sqlEngineProvider } from '#core/device/capabilities.ts';
import { Container, type Override, override } from '#core/providers/index.ts';
import { signedInWriterProvider } from '#core/sync/rights/signed-in-writer.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { serverContext } from '../context.ts';
import type { AppUpdate } from '../http/app-version.ts';
import { addSampleShops, quickHasher as hasher } from '../sample/sample-shops.ts';
import { createShopServer } from '../shop-server.ts';
import { openStore } from '../store/open-store.ts';
import { signIn } from './sign-in.ts';

const mayAll = { userIds: [], may: () => true, highestDiscount: undefined, statusTargets: undefined };

/** Gives an answer to what is asked at this path. Undefined leaves it to the server. */
type Stranger = (path: string) => ((response: ServerResponse) => unknown) | undefined;

/**
 * The shop's server with its sample shops. Devices reach it over HTTP with the app's own code.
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
  let isOutOfReach = false;
  let stranger: Stranger | undefined;
  const answer = getRequestListener(async (request, environment) => {
    const answered = await app.fetch(request, environment);
    if (isDeaf) (environment as HttpBindings).incoming.socket.destroy();
    return answered;
  });
  const server = createServer((request, response) => {
    if (isOutOfReach) return void request.socket.destroy();
    const strange = stranger?.(request.url ?? '');
    if (strange) return void strange(response);
    requests.push(`${request.method} ${request.url}`);
    void answer(request, response);
  });
  server.on('upgrade', context.channels.accept);
  // On a busy machine, the server would close idle connections just as the next request arrives.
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
      override(credentialHasherProvider, () => hasher),
      override(sqlEngineProvider, () => openSqlCipher({ file: ':memory:', memorySecurity: false })),
      ...others,
    ]);

  return {
    address,
    context,
    /** Ends the server. */
    shutDown,
    /** Cuts the line to all devices, or mends it. A browser's route lets waiting requests through when its page goes. */
    cutLine(isCut = true) {
      isOutOfReach = isCut;
    },
    /** Lets the server carry out requests while no device gets its answers. */
    async withoutAnswers(work: () => Promise<unknown>) {
      isDeaf = true;
      await work().catch(() => {});
      isDeaf = false;
    },
    /** Lets somebody else answer all requests in the server's place, such as the sign-in page of a Wi-Fi. */
    async behind(somebody: Stranger, work: () => Promise<unknown>) {
      stranger = somebody;
      await work().finally(() => {
        stranger = undefined;
      });
    },
    /** All requests that the server has got until now. */
    requests,
    /** Moves the clocks of the server and all devices forward, in milliseconds. */
    pass(duration: number) {
      time += duration;
    },
    /** Lets the server's clock run by itself, for tests in a browser, whose clock runs, too. */
    letTimePass() {
      let last = Date.now();
      const clock = setInterval(() => {
        time += Date.now() - last;
        last = Date.now();
      }, 10);
      onTestFinished(() => clearInterval(clock));
    },
    /** The last code or link that the server would have sent. */
    sent: () => /\S+$/.exec(log.at(-1) ?? '')?.[0] ?? '',
    /** A new device. Its clock is `ahead` of the others by so many milliseconds. */
    newDevice: (ahead = 0) => newDevice(ahead),
    /** A device with a tampered app, which lets everybody write everything. */
    changedDevice: () => newDevice(0, [override(signedInWriterProvider, () => mayAll)]),
    signIn,
  };
}

export type TestShop = Awaited<ReturnType<typeof testShop>>;

export const minute = 60_000;
