/*
 * Starts real hosts and talks to them as a page would, or as somebody who should get nothing. A
 * test host has an address and a data folder, and opening a page on it gives access to
 * preferences, files, SQL and secrets. One page holds the device at a time, so tests that open
 * another one ask to take over, unless they check the refusal or the wait. Tests that restart a
 * host close the first one before they use its folder again.
 */
import { once } from 'node:events';
import { readdir, readFile, rm, stat } from 'node:fs/promises';
import { get } from 'node:http';
import { connect } from 'node:net';
import { basename, dirname, join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { WebSocket } from 'ws';
import { connectToHost } from '#platform/host/connect-to-host.ts';
import { devicePath } from '#platform/host/protocol.ts';
import { DatabaseKeyLostException, SqlError } from '#platform/sql-engine.ts';
import { databaseKeyEntry } from './database-key.ts';
import { addressForOnce } from './door.ts';
import { pageWithoutBrowser } from './page-without-browser.ts';
import { commandToOpen } from './show-address.ts';
import { openPage, testHost } from './test-host.ts';

/**
 * The column is the primary key, so inserting the same number twice fails. Some tests use that as
 * their ordinary SQL error.
 */
const insert = (a: number) => ({ sql: 'INSERT INTO t VALUES (?)', values: [a] });
/**
 * Can be repeated by a later page or host, whether or not the table is there already.
 */
const createTable = { sql: 'CREATE TABLE IF NOT EXISTS t (a INTEGER PRIMARY KEY)' };
const count = { sql: 'SELECT count(*) AS n FROM t' };

it.each([
  ['from a page of another site', { origin: 'http://example.com' }],
  ['from a page on another port', { 'sec-fetch-site': 'same-site' }],
  ['under another name of this machine', { host: 'shop.example.com' }],
])('gives nothing to a request %s', async (_case, headers) => {
  const { address } = await testHost();
  const [response] = await once(get(address, { headers: { accept: 'text/html', ...headers } }), 'response');
  expect(response.statusCode).toBe(403);
  expect(await response.toArray()).toEqual([]);
  const { host, searchParams } = new URL(address);
  // The address, and what it carries to open the device, are right in each case. The headers alone
  // must lead to the refusal, for the socket as for the page.
  const socket = new WebSocket(`ws://${host}/device`, searchParams.get('open')!, { headers });
  await expect(once(socket, 'open')).rejects.toThrow();
});

it('lends the device only to who shows the secret, which no browser adds by itself', async () => {
  const host = await testHost();
  const { preferences, files } = await openPage(host);
  await Promise.all([preferences.write('draft', 'Mourad'), files.write('notes/a', new Uint8Array([1]))]);
  const { origin } = new URL(host.address);
  const opened = await fetch(host.address, { headers: { accept: 'text/html' } });
  // A browser would add a cookie to requests by itself, also to those that another site causes.
  expect(opened.headers.get('set-cookie')).toBeNull();

  // Nothing at all, and a piece from the end of the address that lacks its last character. Neither
  // may open anything.
  for (const open of ['', host.address.slice(-43, -1)]) {
    const address = `${origin}/?open=${open}`;
    const html = await (await fetch(address, { headers: { accept: 'text/html' } })).text();
    expect(html).not.toMatch(/Mourad|secret/);
    // Taking over rules out that the refusal comes from the page that is already open.
    await expect(openPage({ address }, { takeOver: true })).rejects.toMatchObject({ reason: 'locked' });
    for (const path of ['/files?name=notes/a', '/files?folder=notes', '/printers']) {
      expect((await fetch(`${origin}${path}`, { headers: { 'x-secret': open } })).status, path).toBe(403);
    }
  }
});

it('lets one browser in by an address that others may have seen', async () => {
  const address = addressForOnce((await testHost()).address);
  await openPage({ address });
  // The reason is that the address is used up, not that a page is open, as taking over does not
  // help either.
  await expect(openPage({ address }, { takeOver: true })).rejects.toMatchObject({ reason: 'locked' });
});

// On Windows the address is part of the command itself, so there is no file to check.
it.skipIf(process.platform === 'win32')('names no address where other users can read it', async () => {
  // Without a display, Linux gets an empty command, and there would be no file to look at.
  vi.stubEnv('DISPLAY', ':0');
  onTestFinished(() => void vi.unstubAllEnvs());
  const { address, close, dataFolder: home } = await testHost();
  // After the program there is one argument, the file. The address itself must not be among them,
  // since other users can read a command line.
  const [, file = '', ...others] = await commandToOpen(address, home);
  expect([dirname(dirname(file)), others]).toEqual([home, []]);
  // The mask leaves the nine permission bits, without the file type. 0o600 lets only the owner
  // read and write the file, and 0o700 lets only the owner into its folder.
  const modes = await Promise.all([file, dirname(file)].map(async (path) => (await stat(path)).mode & 0o777));
  expect(modes).toEqual([0o600, 0o700]);

  const [, leadsTo = ''] = /url=([^"]+)/.exec(await readFile(file, 'utf8')) ?? [];
  await openPage({ address: leadsTo });
  // The folder may disappear a little after the page has opened, so this asks repeatedly.
  await expect.poll(() => readdir(home)).not.toContain(basename(dirname(file)));
  await commandToOpen(address, home);
  await close();
  expect(await readdir(home)).not.toContain(basename(dirname(file)));
});

it('gives the page the look chosen last, before anything is drawn', async () => {
  const host = await testHost();
  const { preferences } = await openPage(host);
  await Promise.all([preferences.write('app.locale', 'ar'), preferences.write('app.theme_mode', 'dark')]);
  const html = await (await fetch(host.address, { headers: { accept: 'text/html' } })).text();
  // Language, direction and theme must be in the HTML as served, because a script that set them
  // later would let the page show another look first.
  expect(html).toContain('<html lang="ar" dir="rtl" data-theme="dark">');
});

it('lends the device to one page at a time', async () => {
  const host = await testHost();
  const onLost = vi.fn();
  const first = await openPage(host, { onLost });
  await expect(openPage(host)).rejects.toMatchObject({ reason: 'openElsewhere' });
  // The refused page has taken nothing away: the first one can still write.
  await first.files.write('notes/a', new Uint8Array([1]));

  const second = await openPage(host, { takeOver: true });
  await expect.poll(() => onLost).toHaveBeenCalled();
  const [error, reconnect] = onLost.mock.lastCall ?? [];
  expect(error).toMatchObject({ reason: 'takenOver' });
  // Connecting again must not win the device back, or two open pages could go on displacing each
  // other.
  await expect(reconnect()).rejects.toMatchObject({ reason: 'takenOver' });
  await expect(first.sql.execute([createTable])).rejects.toMatchObject({ reason: 'takenOver' });
  await expect(first.files.write('notes/a', new Uint8Array([2]))).rejects.toThrow('Another page');
  // Still the 1 from before, so the refused write has not changed the file.
  expect(await second.files.read('notes/a')).toEqual(new Uint8Array([1]));
});

it('gives the device to a page that is opened again before its old socket is closed', async () => {
  const host = await testHost();
  const reach = await pageWithoutBrowser(host.address);
  const old = reach.openSocket(`${devicePath}?page=old`);
  // The first message shows that the host has dealt with this page, so the device is in use from
  // here on.
  await new Promise((resolve) => old.addEventListener('message', resolve, { once: true }));
  setTimeout(() => old.close(), 700);
  // This page does not ask to take over, so it gets in only if the 700 ms until the old socket
  // closes are waited out.
  const { preferences } = await openPage(host);
  await preferences.write('app.locale', 'ar');
});

it('undoes the transaction of a page that goes away, and refuses the rest of it', async () => {
  const host = await testHost();
  const reach = await pageWithoutBrowser(host.address);
  const sockets: WebSocket[] = [];
  // Keeps each socket that the connection opens, so that the test can cut it off below.
  const openSocket = (path: string) => {
    const socket = reach.openSocket(path);
    sockets.push(socket as unknown as WebSocket);
    return socket;
  };
  const { sql } = await connectToHost({ reach: { ...reach, openSocket } });
  // The transaction stays open after this call. The table was created before it began, and so
  // outlives the rollback.
  await sql.execute([createTable, { sql: 'BEGIN IMMEDIATE' }, insert(1)]);
  const underWay = sql.execute([insert(2)]);
  // Ends the connection without the closing handshake, as when a page crashes.
  sockets[0]?.terminate();
  await expect(underWay).rejects.toMatchObject({ reason: 'gone' });
  // The page still believes in its transaction. If this insert ran on the new connection, it would
  // be stored by itself, outside of any transaction.
  await expect(sql.execute([insert(3)])).rejects.toMatchObject({ reason: 'transaction' });
  // The rollback is refused too, but it ends the transaction for the page, so the next call works
  // again.
  await expect(sql.execute([{ sql: 'ROLLBACK' }])).rejects.toMatchObject({ reason: 'transaction' });
  const [, result] = await sql.execute([insert(4), count]);
  // Only the 4 is there: 1 and 2 were undone, and 3 never ran.
  expect(result?.rows).toEqual([[1]]);
});

it('goes on whatever comes over a socket, and however that ends', async () => {
  const host = await testHost();
  const { openSocket } = await pageWithoutBrowser(host.address);
  const socket = openSocket('/device?page=a') as unknown as WebSocket;
  await once(socket, 'message');
  // Broken JSON, JSON that is no object, and a call without its arguments. Only the last has an id
  // that an answer can refer to, and that answer shows that the socket survived the other two.
  for (const frame of ['{', 'null', '{"id":1,"name":"execute"}']) socket.send(frame);
  const answers: string[] = [];
  socket.on('message', (answer) => answers.push(String(answer)));
  await expect.poll(() => answers.at(-1)).toContain('"id":1');

  const { port } = new URL(host.address);
  const cutOff = connect(Number(port), '127.0.0.1');
  // Asks for a WebSocket on another path by hand, so that the connection can be reset in the
  // middle of it.
  cutOff.write(`GET /other HTTP/1.1\r\nhost: 127.0.0.1:${port}\r\n`);
  cutOff.write('connection: upgrade\r\nupgrade: websocket\r\n\r\n');
  // The socket of page a is still open, so this page has to take over.
  const { sql } = await openPage(host, { takeOver: true });
  cutOff.resetAndDestroy();
  expect(await sql.execute([createTable, count])).toHaveLength(2);
});

// Windows ordinarily refuses to delete a database file that is open.
it.skipIf(process.platform === 'win32')(
  'writes to no file that is gone, once the page is opened anew',
  async () => {
    const { dataFolder, ...host } = await testHost();
    const first = await openPage(host);
    await first.sql.execute([createTable, insert(1)]);
    const again = await openPage(host, { takeOver: true });
    // Taking over alone loses nothing, so the row is still there.
    expect((await again.sql.execute([count]))[0]?.rows).toEqual([[1]]);
    // The database consists of up to three files, as SQLite keeps recent changes in the one ending
    // in -wal and its index in -shm.
    for (const end of ['', '-wal', '-shm']) await rm(join(dataFolder, `app.db${end}`));
    const { sql } = await openPage(host, { takeOver: true });
    // On Linux and macOS a deleted file can still be written to while it is open. An insert into
    // that one would seem to work and be gone after a restart.
    await sql.execute([createTable, insert(2)]);
    await host.close();
    const restarted = await openPage(await testHost(dataFolder));
    // The one row is the 2, written to the new file. The 1 went with the deleted files.
    expect((await restarted.sql.execute([count]))[0]?.rows).toEqual([[1]]);
  },
);

it('keeps the SQL of the page to the rows and tables of its own database', async () => {
  const { dataFolder, ...host } = await testHost();
  const { sql } = await openPage(host);
  await sql.execute([createTable, insert(1)]);
  const other = join(dataFolder, 'other.db');
  // Some statements have a comment, a semicolon or a harmless query in front, or name the schema,
  // so looking at the first word alone would not stop them.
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
  // An error alone would not prove that the file was not created before it.
  expect(await readdir(dataFolder)).not.toContain('other.db');
});

it('keeps the key of the database from the page, and the data from whoever has only the file', async () => {
  const { dataFolder, ...host } = await testHost();
  const { sql, secureStore } = await openPage(host);
  await sql.execute([createTable]);
  const file = await readFile(join(dataFolder, 'app.db'));
  // An unencrypted SQLite database starts with these 15 characters.
  expect(file.subarray(0, 15).toString()).not.toBe('SQLite format 3');
  await expect(secureStore.read(databaseKeyEntry)).rejects.toThrow();
  // Writing or deleting this entry would make the database unreadable, so both are refused just
  // like reading.
  await expect(secureStore.write(databaseKeyEntry, 'x')).rejects.toThrow();
  await expect(secureStore.delete(databaseKeyEntry)).rejects.toThrow();
  await secureStore.write('session', 'secret');
  expect(await secureStore.read('session')).toBe('secret');
});

it('tells the page why the database refused, by class', async () => {
  const { dataFolder, ...host } = await testHost();
  const { sql } = await openPage(host);
  // The second insert of 1 breaks the primary key. The class of the error must survive the way
  // from the host to the page.
  await expect(sql.execute([createTable, insert(1), insert(1)])).rejects.toThrow(SqlError);

  await host.close();
  // This file holds the key of the database, while the encrypted database itself stays. The
  // restarted host must report the loss rather than go on with a new key.
  await rm(join(dataFolder, 'secure-store.json'));
  const restarted = await openPage(await testHost(dataFolder));
  await expect(restarted.sql.execute([count])).rejects.toThrow(DatabaseKeyLostException);
});

it('lets one host at a time have a data folder, and tells the second where the first is', async () => {
  const { dataFolder, address } = await testHost();
  // The first host is still running. Its address in the error lets the second one point the user
  // there.
  await expect(testHost(dataFolder)).rejects.toMatchObject({ name: 'AlreadyRunningError', address });
});
