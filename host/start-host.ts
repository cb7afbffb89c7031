import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { hostname, release, type } from 'node:os';
import type { Duplex } from 'node:stream';
import { backupsPath, devicePath, filesPath, pageHeader, printersPath } from '#platform/host/protocol.ts';
import { answerBackups } from './backups/answer-backups.ts';
import { openDataFolder, usualDataFolder } from './data-folder.ts';
import { deviceDatabase } from './device-database.ts';
import { Door, newSecret, targetOf } from './door.ts';
import { answerFiles, FileNameError } from './files.ts';
import { leaveAddress } from './folder-lock.ts';
import { hostCalls } from './host-calls.ts';
import { keyGuards } from './key-guards.ts';
import { dressed, type PageSource } from './page.ts';
import { PageTurn } from './page-turn.ts';
import { openPreferences } from './preferences.ts';
import { answerPrinters } from './printers/answer-printers.ts';
import { openSecureStore } from './secure-store.ts';
import { removeWayIn } from './way-in.ts';

interface Options {
  /** Already listening. It can outlive the host, which may then be started on it again. */
  readonly server: Server;
  readonly page: PageSource;
  readonly secret?: string;
  readonly dataFolder?: string;
  /** Where a start leaves the way in for a browser. */
  readonly home?: string;
  /** Only turned off in tests. */
  readonly memorySecurity?: boolean;
}

export interface Host {
  /** The app's address, with the secret that admits a browser. */
  readonly address: string;
  close(): Promise<void>;
}

/** A server on a free port that only this machine can reach. */
export async function listenHere(server = createServer()): Promise<Server> {
  // With a timeout, the server could close a connection just as the next request arrives.
  server.keepAliveTimeout = 0;
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  return server;
}

/** Serves the app's page, and gives it access to the device. */
export async function startHost({
  server,
  page,
  secret = newSecret(),
  dataFolder = process.env.TOLVANIX_DATA || usualDataFolder(),
  home,
  memorySecurity = true,
}: Options): Promise<Host> {
  const folder = await openDataFolder(dataFolder);
  const preferences = await openPreferences(folder);
  const secrets = openSecureStore(folder, keyGuards(folder));
  const database = deviceDatabase(folder.path, secrets, memorySecurity);
  const calls = hostCalls({ database, secrets, preferences });
  const turn = new PageTurn({
    calls,
    admits: (request) => door.admits(request),
    facts: async () => ({
      // The setting shows the Windows version of the app on any machine.
      platform:
        process.platform === 'win32' || process.env.TOLVANIX_PLATFORM === 'windows' ? 'windows' : 'web',
      info: { name: hostname(), osVersion: `${type()} ${release()}` },
      shopServer: process.env.TOLVANIX_SERVER,
      preferences: await preferences.all(),
    }),
    async onLeave() {
      await Promise.allSettled([database.rollBack(), calls.closeSnapshot()]);
    },
    onChange: database.open,
  });
  const endWayIn = () => removeWayIn(door.address, home).catch(() => {});
  const door = new Door(secret, (server.address() as AddressInfo).port, endWayIn);

  function answer(request: IncomingMessage, response: ServerResponse): void {
    const { path, query } = targetOf(request);
    const fails = (error: unknown) => fail(response, error);
    if (!door.isOwn(request)) end(response, 403);
    // The page's own files contain nothing private.
    else if (![filesPath, printersPath, backupsPath].includes(path))
      page.files(request, response, () => sendPage(request, response).catch(fails));
    else if (!door.admits(request)) end(response, 403);
    else if (request.method !== 'GET' && !turn.isFor(request.headers[pageHeader])) {
      end(response, 409, 'Another page has the device');
    } else if (path === printersPath) answerPrinters(preferences, query, request, response).catch(fails);
    else if (path === backupsPath) answerBackups(folder.path, query, request, response).catch(fails);
    else answerFiles(folder, query, request, response).catch(fails);
  }

  async function sendPage(request: IncomingMessage, response: ServerResponse): Promise<void> {
    if (!request.headers.accept?.includes('text/html')) return end(response, 404);
    const html = await page.html(targetOf(request).path);
    const look = await preferences.all();
    response.writeHead(200, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' });
    response.end(dressed(html, look, door.secretFor(request)));
  }

  function connect(request: IncomingMessage, connection: Duplex, head: Buffer): void {
    const { path, query } = targetOf(request);
    // A connection can break before anything handles its errors.
    connection.on('error', () => connection.destroy());
    if (!door.isOwn(request)) connection.destroy();
    else if (path === devicePath) turn.accept(request, connection, head, query);
  }

  async function shutDown(): Promise<void> {
    server.off('request', answer).off('upgrade', connect);
    turn.end();
    await Promise.all([database.close(), endWayIn()]);
    folder.release();
  }

  let closed: Promise<void> | undefined;
  server.on('request', answer).on('upgrade', connect);
  await leaveAddress(folder.path, 'host', door.address);
  return {
    address: door.address,
    close() {
      closed ??= shutDown();
      return closed;
    },
  };
}

function end(response: ServerResponse, status: number, text = ''): void {
  response.writeHead(status, { 'content-type': 'text/plain; charset=utf-8' }).end(text);
}

function fail(response: ServerResponse, error: unknown): void {
  // An incomplete answer must not look complete.
  if (response.headersSent) response.destroy();
  else end(response, error instanceof FileNameError ? 400 : 500, String(error));
}
