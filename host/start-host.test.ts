import { once } from 'node:events';
import { readdir, readFile, rm } from 'node:fs/promises';
import { get } from 'node:http';
import { connect } from 'node:net';
import { join } from 'node:path';
import { expect, it, vi } from 'vitest';
import { WebSocket } from 'ws';
import { connectToHost } from '#platform/host/connect-to-host.ts';
import { DatabaseKeyLostException, SqlError } from '#platform/sql-engine.ts';
import { databaseKeyEntry } from './database-key.ts';
import { addressForOnce } from './door.ts';
import { pageWithoutBrowser } from './page-without-browser.ts';
import { openPage, testHost } from './test-host.ts';

const insert = (a: number) => ({ sql: 'INSERT INTO t VALUES (?)', values: [a] });
const createTable = { sql: 'CREATE TABLE IF NOT EXISTS t (a INTEGER PRIMARY KEY)' };
const count = { sql: 'SELECT count(*) AS n FROM t' };

it.each([
  ['without the secret', () => ({ path: '/' })],
  ['with another secret', (secret: string) => ({ path: `/?open=${secret.slice(1)}x` })],
  ['from a page of another site', () => ({ headers: { origin: 'http://example.com' } })],
  ['from a page on another port', () => ({ headers: { 'sec-fetch-site': 'same-site' } })],
  ['under another name of this machine', () => ({ headers: { host: 'shop.example.com' } })],
])('gives nothing to a request %s', async (_case, request) => {
  const { address } = await testHost();
  const { origin, port, search, searchParams } = new URL(address);
  const { path = `/${search}`, headers = {} } = request(searchParams.get('open')!) as {
    path?: string;
    headers?: Record<string, string>;
  };
  const [response] = await once(
    get(`${origin}${path}`, { headers: { accept: 'text/html', ...headers } }),
    'response',
  );
  expect([response.statusCode, response.headers['set-cookie']]).toEqual([403, undefined]);
  expect(await response.toArray()).toEqual([]);

  const socket = new WebSocket(`ws://127.0.0.1:${port}/device${path.slice(1)}`, { headers });
  await expect(once(socket, 'open')).rejects.toThrow();
});

it('lets one browser in by an address that others may have seen', async () => {
  const address = addressForOnce((await testHost()).address);
  const open = (cookie = '') => fetch(address, { headers: { accept: 'text/html', cookie } });
  const first = await open();
  expect([first.status, (await open()).status]).toEqual([200, 403]);
  expect((await open(first.headers.get('set-cookie')?.split(';')[0])).status).toBe(200);
});

it('gives the page what it was last told, before anything is drawn', async () => {
  const host = await testHost();
  const { preferences } = await openPage(host);
  await Promise.all([
    preferences.write('app.locale', 'ar'),
    preferences.write('app.theme_mode', 'dark'),
    preferences.write('note', '</script><b>'),
  ]);
  const html = await (await fetch(host.address, { headers: { accept: 'text/html' } })).text();
  expect(html).toContain('<html lang="ar" dir="rtl" data-theme="dark">');
  expect(html).not.toContain('<b>');
});

it('lends the device to one page at a time', async () => {
  const host = await testHost();
  const onLost = vi.fn();
  const first = await openPage(host, { onLost });
  await expect(openPage(host)).rejects.toMatchObject({ reason: 'openElsewhere' });
  await first.files.write('notes/a', new Uint8Array([1]));

  const second = await openPage(host, { takeOver: true });
  await expect.poll(() => onLost).toHaveBeenCalled();
  const [error, reconnect] = onLost.mock.lastCall ?? [];
  expect(error).toMatchObject({ reason: 'takenOver' });
  await expect(reconnect()).rejects.toMatchObject({ reason: 'takenOver' });
  await expect(first.sql.execute([createTable])).rejects.toMatchObject({ reason: 'takenOver' });
  await expect(first.files.write('notes/a', new Uint8Array([2]))).rejects.toThrow('Another page');
  expect(await second.files.read('notes/a')).toEqual(new Uint8Array([1]));
});

it('undoes the transaction of a page that goes away, and refuses the rest of it', async () => {
  const host = await testHost();
  const reach = await pageWithoutBrowser(host.address);
  const sockets: WebSocket[] = [];
  const openSocket = (path: string) => {
    const socket = reach.openSocket(path);
    sockets.push(socket as unknown as WebSocket);
    return socket;
  };
  const { sql } = await connectToHost({ reach: { ...reach, openSocket } });
  await sql.execute([createTable, { sql: 'BEGIN IMMEDIATE' }, insert(1)]);
  const underWay = sql.execute([insert(2)]);
  sockets[0]?.terminate();
  await expect(underWay).rejects.toMatchObject({ reason: 'gone' });
  await expect(sql.execute([insert(3)])).rejects.toMatchObject({ reason: 'transaction' });
  await expect(sql.execute([{ sql: 'ROLLBACK' }])).rejects.toMatchObject({ reason: 'transaction' });
  const [, result] = await sql.execute([insert(4), count]);
  expect(result?.rows).toEqual([[1]]);
});

it('goes on whatever comes over a socket, and however that ends', async () => {
  const host = await testHost();
  const { openSocket } = await pageWithoutBrowser(host.address);
  const socket = openSocket('/device?page=a') as unknown as WebSocket;
  await once(socket, 'message');
  for (const frame of ['{', 'null', '{"id":1,"name":"execute"}']) socket.send(frame);
  const answers: string[] = [];
  socket.on('message', (answer) => answers.push(String(answer)));
  await expect.poll(() => answers.at(-1)).toContain('"id":1');

  const { port, searchParams } = new URL(host.address);
  const cutOff = connect(Number(port), '127.0.0.1');
  cutOff.write(`GET /other?${searchParams} HTTP/1.1\r\nhost: 127.0.0.1:${port}\r\n`);
  cutOff.write('connection: upgrade\r\nupgrade: websocket\r\n\r\n');
  const { sql } = await openPage(host, { takeOver: true });
  cutOff.resetAndDestroy();
  expect(await sql.execute([createTable, count])).toHaveLength(2);
});

it('keeps the SQL of the page to the rows and tables of its own database', async () => {
  const { dataFolder, ...host } = await testHost();
  const { sql } = await openPage(host);
  await sql.execute([createTable, insert(1)]);
  const other = join(dataFolder, 'other.db');
  for (const statement of [
    `ATTACH '${other}' AS other KEY ''`,
    `/**/ ; ATTACH '${other}' AS other KEY ''`,
    `SELECT 1; ATTACH '${other}' AS other KEY ''`,
    `VACUUM INTO '${other}'`,
    `PRAGMA rekey = 'mine'`,
    `PRAGMA main.rekey = 'mine'`,
    `PRAGMA cipher_log = '${other}'`,
    `SELECT * FROM pragma_rekey('mine')`,
    `SELECT sqlcipher_export('other')`,
    `SELECT load_extension('other')`,
  ]) {
    await expect(sql.execute([count, { sql: statement }]), statement).rejects.toThrow(SqlError);
  }
  expect(await readdir(dataFolder)).not.toContain('other.db');
});

it('keeps the key of the database from the page, and the data from whoever has only the file', async () => {
  const { dataFolder, ...host } = await testHost();
  const { sql, secureStore } = await openPage(host);
  await sql.execute([createTable]);
  const file = await readFile(join(dataFolder, 'app.db'));
  expect(file.subarray(0, 15).toString()).not.toBe('SQLite format 3');
  await expect(secureStore.read(databaseKeyEntry)).rejects.toThrow();
  await expect(secureStore.write(databaseKeyEntry, 'x')).rejects.toThrow();
  await expect(secureStore.delete(databaseKeyEntry)).rejects.toThrow();
  await secureStore.write('session', 'secret');
  expect(await secureStore.read('session')).toBe('secret');
});

it('tells the page why the database refused, by class', async () => {
  const { dataFolder, ...host } = await testHost();
  const { sql } = await openPage(host);
  await expect(sql.execute([createTable, insert(1), insert(1)])).rejects.toThrow(SqlError);

  await host.close();
  await rm(join(dataFolder, 'secure-store.json'));
  const restarted = await openPage(await testHost(dataFolder));
  await expect(restarted.sql.execute([count])).rejects.toThrow(DatabaseKeyLostException);
});

it('lets one host at a time have a data folder, and tells the second where the first is', async () => {
  const { dataFolder, address } = await testHost();
  await expect(testHost(dataFolder)).rejects.toMatchObject({ name: 'AlreadyRunningError', address });
});
