/*
 * Starts real servers on test folders and checks what a second start, an occupied port and a
 * restart lead to. Each test goes through `startShopServer` and observes the address, an HTTP
 * answer or the database file.
 */
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { integer } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { listenHere } from '../host/start-host.ts';
import { testFolder } from '../host/test-host.ts';
import { presets } from './onboarding/presets.ts';
import { startShopServer } from './start-shop-server.ts';
import { openStore } from './store/open-store.ts';

async function start(folder: string, port = 0) {
  const server = await startShopServer({ folder, port });
  onTestFinished(server.close);
  return server;
}

it('runs once on a folder, whatever port is asked for', async () => {
  const folder = await testFolder();
  // Port 0 would give two servers different ports, so equal addresses show that the second call
  // found the folder locked and returned the first server's address.
  expect((await start(folder)).address).toBe((await start(folder)).address);
});

it('never takes a stranger on its port for itself', async () => {
  const stranger = await listenHere();
  onTestFinished(() => void stranger.close());
  const { port } = stranger.address() as AddressInfo;
  const { address } = await start(await testFolder(), port);
  expect(address).not.toContain(`:${port}`);
  expect((await fetch(`${address}/api/v1/me`)).status).toBe(401);
});

it('opens both sample shops with what they repair, once', async () => {
  const folder = await testFolder();
  for (let day = 1; day <= 2; day++) await (await startShopServer({ folder, port: 0 })).close();
  const database = await openStore(join(folder, 'shop-server.db'));
  const shops = await database.all(
    sql`SELECT count(*) AS categories, count(DISTINCT preset_key) AS kinds FROM ${deviceCategories}
        GROUP BY tenant_id`,
    { categories: integer(), kinds: integer() },
  );
  await database.close();
  const kinds = Object.keys(presets).length;
  // Seeding again on the second start would raise `categories` but leave the distinct `kinds` as
  // they are, so equal counts rule out duplicates.
  expect(shops).toEqual(Array(2).fill({ categories: kinds, kinds }));
});
