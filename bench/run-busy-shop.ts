import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { runShopServer } from '../scripts/shop-server.mjs';
import { serverContext } from '../server/context.ts';
import { addSampleShops, openSampleShop } from '../server/sample/sample-shops.ts';
import { openStore } from '../server/store/open-store.ts';
import { fillShop } from './busy-shop.ts';

/**
 * Runs a shop server with so many customers, each with a repair, and hands out its address and what it keeps. Whatever else
 * the shop has comes from `fill`: a server that has just started is busy with its own work.
 */
export async function withBusyShop(
  build: string,
  customerCount: number,
  measure: (address: string, database: Database) => Promise<void>,
  fill?: (database: Database) => Promise<void>,
): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'tolvanix-bench-'));
  const database = await openStore(join(folder, 'shop-server.db'));
  // The server has it open as well.
  await database.run(sql`PRAGMA busy_timeout = 10000`);
  const context = serverContext({ database });
  await addSampleShops(context);
  await openSampleShop(context);
  await fillShop(database, customerCount);
  await fill?.(database);
  process.env.TOLVANIX_DATA = folder;
  process.env.TOLVANIX_SERVER_PORT = '0';
  try {
    await measure(await runShopServer(build, { silent: true }), database);
  } finally {
    await database.close();
    await rm(folder, { recursive: true });
  }
}
