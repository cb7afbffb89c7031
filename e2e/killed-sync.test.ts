/*
 * Kills the app at four points of its sync and checks that the last start ends with the same data
 * as the server. Every start uses the same folder, so each one goes on from what the killed one
 * left on disk. The first two kills hit the first copy of the shop, the third the sending of local
 * writes, the fourth the fetching of changed repairs.
 */
import { expect, it } from 'vitest';
import { deviceOverrides } from '#app/start/device-overrides.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { Container } from '#core/providers/index.ts';
import { snapshotProgressProvider } from '#core/sync/snapshot/snapshot-progress.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { fillShop, touchRepairs } from '../bench/busy-shop.ts';
import { openPage, testFolder } from '../host/test-host.ts';
import { operations } from '../server/store/server-tables.ts';
import { testShop } from '../server/testing/test-shop.ts';
import { runApp, stop } from './run-app.ts';

const REPAIRS = 1200;
const WRITTEN = 500;

it('loses nothing and does nothing twice when it is killed while it syncs', async () => {
  const shop = await testShop();
  const server = shop.context.database;
  await fillShop(server, REPAIRS);
  const folder = await testFolder();

  async function open() {
    const running = await runApp(folder, shop.address);
    const app = new Container(deviceOverrides(await openPage(running)));
    await shop.signIn(app, 'owner');
    const engine = app.read(syncEngineProvider);
    const database = app.read(appDatabaseProvider);
    return { process: running.process, app, engine, database };
  }
  type Opened = Awaited<ReturnType<typeof open>>;

  /** Kills the app in the middle of a sync, as soon as it is so far. */
  async function killOnce(
    isSoFar: (opened: Opened) => Promise<boolean> | boolean,
    opened?: Opened,
  ): Promise<void> {
    const now = opened ?? (await open());
    // Not awaited yet: the kill has to land while this is still running. Once the process is gone
    // the promise must resolve, not reject, and the failure shows in the status instead.
    const synced = now.engine.requestSync();
    await expect.poll(() => isSoFar(now), { interval: 2 }).toBe(true);
    await stop(now.process, 'SIGKILL');
    await synced;
    expect(now.engine.status.phase).toBe('error');
    await now.engine.stop();
  }

  const begun = ['downloading', 'importing'];
  // Before there is any progress the phase reads as '', which is not in the list, so the poll goes
  // on.
  await killOnce(({ app }) => begun.includes(app.read(snapshotProgressProvider)?.phase ?? ''));
  const some = sql`${cases}`;
  await killOnce(async ({ database }) => (await countRows(database, some)) > 0);

  const opened = await open();
  await opened.engine.requestSync();
  const write = opened.app.read(syncWriterProvider);
  for (let index = 0; index < WRITTEN; index++) await write.create(customers, { name: `New ${index}` });
  await touchRepairs(server, REPAIRS);
  const taken = sql`${operations}`;
  // Uses the app that made the 500 writes instead of starting another; one operation on the server
  // is enough to kill it.
  await killOnce(async () => (await countRows(server, taken)) > 0, opened);
  const fetched = sql`${cases} WHERE intake_notes = 'changed'`;
  await killOnce(async ({ database }) => (await countRows(database, fetched)) > 0);

  const { engine, database } = await open();
  await engine.requestSync();
  expect(engine.status.phase).toBe('idle');
  expect(await countRows(database, fetched)).toBe(REPAIRS);
  // One operation for each write: fewer than 500 would be a loss, more would mean that a write was
  // taken twice when sent again.
  expect(await countRows(server, taken)).toBe(WRITTEN);
  const states = sql`${outboxOps} WHERE state <> 'applied'`;
  expect(await countRows(database, states)).toBe(0);
  const ids = (read: Reader) => read.all(sql`SELECT id FROM ${customers} ORDER BY id`, { id: uuid() });
  expect(await ids(database)).toEqual(await ids(server));
});
