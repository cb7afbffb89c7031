/*
 * Starts one server per data folder and returns its address with a way to stop it. The folder lock
 * comes first: if another process holds it, the caller gets that process's address and nothing
 * else is opened. Otherwise the port is bound and published in the folder, the store and context
 * are prepared, and only then are request handlers attached. `close` takes this apart in an order
 * that keeps the database open until the work that uses it has ended.
 */
import { once } from 'node:events';
import { mkdir } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { getRequestListener } from '@hono/node-server';
import { usualDataFolder } from '../host/data-folder.ts';
import { AlreadyRunningError, leaveAddress, lockFolder } from '../host/folder-lock.ts';
import { serverContext } from './context.ts';
import { mendTypedValues } from './customers/mend-typed-values.ts';
import { endInterruptedExports } from './exports/kept-exports.ts';
import { startHourlyWork } from './hourly-work.ts';
import { resumeImports } from './imports/resume-imports.ts';
import { lastingClock } from './lasting-clock.ts';
import { addSampleShops, openSampleShop } from './sample/sample-shops.ts';
import { addSampleYear } from './sample/year/fill-year.ts';
import { createShopServer } from './shop-server.ts';
import { openFileFolder, readOrMakeKey } from './store/file-folder.ts';
import { openStore } from './store/open-store.ts';
import { startSupport } from './support/answer-tickets.ts';

interface Options {
  readonly folder?: string;
  /** 0 takes any free port. So does a port that another program uses. */
  readonly port?: number;
  /** Whether the sample shop has a year behind it, or opens today. */
  readonly hasHistory?: boolean;
}

interface RunningShopServer {
  readonly address: string;
  /**
   * False if another process holds the folder; `close` then does nothing.
   */
  readonly runsHere: boolean;
  close(): Promise<void>;
}

/** Runs the shop's server for the apps on this machine, unless another process already serves this folder. */
export async function startShopServer({
  folder = process.env.TOLVANIX_DATA || usualDataFolder(),
  port = Number(process.env.TOLVANIX_SERVER_PORT ?? 4400),
  hasHistory = false,
}: Options = {}): Promise<RunningShopServer> {
  await mkdir(folder, { recursive: true, mode: 0o700 });
  let release: () => void;
  try {
    release = await lockFolder(folder, 'shop-server');
  } catch (error) {
    if (!(error instanceof AlreadyRunningError)) throw error;
    // If the error carries no address, the one for the requested port is returned instead.
    const address = error.address || addressOn(port);
    console.log(`The shop server is already running: ${address}`);
    return { address, runsHere: false, close: async () => {} };
  }
  const server = await listenOn(port);
  // Read from the socket, as `listenOn` may have bound another port than the one requested.
  const address = addressOn((server.address() as AddressInfo).port);
  await leaveAddress(folder, 'shop-server', address);
  const database = await openStore(join(folder, 'shop-server.db'));
  const context = serverContext({
    database,
    now: await lastingClock(database),
    files: await openFileFolder(join(folder, 'shop-server.files')),
    key: await readOrMakeKey(join(folder, 'shop-server.key')),
  });
  await addSampleShops(context);
  await (hasHistory ? addSampleYear(context) : openSampleShop(context));
  await endInterruptedExports(context);
  await mendTypedValues(context);
  await resumeImports(context);
  server.on('request', getRequestListener(createShopServer(context).fetch));
  server.on('upgrade', context.channels.accept);
  const endHourlyWork = startHourlyWork(context, address);
  const endSupport = startSupport(context);
  return {
    address,
    runsHere: true,
    async close() {
      // Subscribed before closing, so that the event cannot be missed. It comes only after all
      // connections have ended, including upgraded ones, which `closeAllConnections` leaves open.
      const closed = once(server, 'close');
      server.close();
      server.closeAllConnections();
      context.channels.close();
      await Promise.all([closed, endHourlyWork(), endSupport()]);
      await context.background.end();
      await database.close();
      // The lock goes last, so that no other process starts on this folder while the database is
      // still open here.
      release();
    },
  };
}

/** Another program that uses the port is not this server: the app must not send it passwords. */
async function listenOn(port: number): Promise<Server> {
  const server = createServer().listen(port, '127.0.0.1');
  try {
    await once(server, 'listening');
    return server;
  } catch (error) {
    // Only a taken port leads to a second try, and that asks for port 0: with 4400 in use,
    // `listenOn(4400)` calls `listenOn(0)`, whose errors are thrown.
    if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE' || port === 0) throw error;
    return listenOn(0);
  }
}

function addressOn(port: number): string {
  return `http://127.0.0.1:${port}`;
}
