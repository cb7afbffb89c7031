import { once } from 'node:events';
import { mkdir } from 'node:fs/promises';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { getRequestListener } from '@hono/node-server';
import { usualDataFolder } from '../host/data-folder.ts';
import { serverContext } from './context.ts';
import { forgetOldAnswers } from './http/answer-once.ts';
import { addSampleShops } from './sample/sample-shops.ts';
import { addSampleYear } from './sample/year/fill-year.ts';
import { createShopServer } from './shop-server.ts';
import { openFileFolder, readOrMakeKey } from './store/file-folder.ts';
import { openStore } from './store/open-store.ts';

interface Options {
  readonly folder?: string;
  /** 0 is any free one. */
  readonly port?: number;
  /** Whether the sample shop has a year behind it, or opens today. */
  readonly hasHistory?: boolean;
}

export interface RunningShopServer {
  readonly address: string;
  close(): Promise<void>;
}

/** Runs the shop's server for the apps on this machine, or leaves that to the one that does so already. */
export async function startShopServer({
  folder = process.env.TOLVANIX_DATA || usualDataFolder(),
  port = Number(process.env.TOLVANIX_SERVER_PORT ?? 4400),
  hasHistory = false,
}: Options = {}): Promise<RunningShopServer> {
  // Before the file is opened: whoever has the port may have the file too.
  const server = await listenOn(port);
  if (!server) {
    console.log(`Port ${port} is taken, by another shop server it seems. The app will talk to that one.`);
    return { address: `http://127.0.0.1:${port}`, close: async () => {} };
  }
  await mkdir(folder, { recursive: true, mode: 0o700 });
  const database = await openStore(join(folder, 'shop-server.db'));
  const context = serverContext({
    database,
    files: await openFileFolder(join(folder, 'shop-server-files')),
    key: await readOrMakeKey(join(folder, 'shop-server.key')),
  });
  await addSampleShops(context);
  if (hasHistory) await addSampleYear(context);
  await forgetOldAnswers(context);
  server.on('request', getRequestListener(createShopServer(context).fetch));
  server.on('upgrade', context.channels.accept);
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    async close() {
      const closed = once(server, 'close');
      server.close();
      server.closeAllConnections();
      context.channels.close();
      await closed;
      await database.close();
    },
  };
}

async function listenOn(port: number): Promise<Server | undefined> {
  const server = createServer();
  server.listen(port, '127.0.0.1');
  try {
    await once(server, 'listening');
    return server;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EADDRINUSE') return undefined;
    throw error;
  }
}
