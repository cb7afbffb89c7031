import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, Page } from 'playwright-core';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { signIn } from '../e2e/sign-in.ts';
import { runShopServer } from '../scripts/shop-server.mjs';
import { type ServerContext, serverContext } from '../server/context.ts';
import { addSampleShops, openSampleShop } from '../server/sample/sample-shops.ts';
import { openFileFolder } from '../server/store/file-folder.ts';
import { openStore } from '../server/store/open-store.ts';
import { fillShop } from './busy-shop.ts';
import { withHostProcess } from './host-process.ts';

/**
 * Runs a shop server with so many customers, each with one repair, and passes its address and database on. More data
 * must be added in `fill`, because a server that has just started is busy.
 */
export function withBusyShop(
  build: string,
  customerCount: number,
  measure: (address: string, database: Database) => Promise<void>,
  fill?: (database: Database) => Promise<void>,
): Promise<void> {
  return withFilledShop(build, measure, async (context) => {
    await openSampleShop(context);
    await fillShop(context.database, customerCount);
    await fill?.(context.database);
  });
}

/** Runs a shop server with the data that `fill` adds to the sample shop. */
export async function withFilledShop(
  build: string,
  measure: (address: string, database: Database) => Promise<void>,
  fill: (context: ServerContext) => Promise<void>,
): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'tolvanix-bench-'));
  const database = await openStore(join(folder, 'shop-server.db'));
  // The server has the same file open.
  await database.run(sql`PRAGMA busy_timeout = 10000`);
  const files = await openFileFolder(join(folder, 'shop-server.files'));
  const context = serverContext({ database, files });
  await addSampleShops(context);
  await fill(context);
  process.env.TOLVANIX_DATA = folder;
  process.env.TOLVANIX_SERVER_PORT = '0';
  try {
    await measure(await runShopServer(build, { silent: true }), database);
  } finally {
    await database.close();
    await rm(folder, { recursive: true });
  }
}

interface BusyShop {
  readonly customers: number;
  readonly fill?: (database: Database) => Promise<void>;
}

/** Signs the owner of such a shop in on a new device, and passes the page on. */
export async function withPageOfBusyShop(
  build: string,
  browser: Browser,
  { customers, fill }: BusyShop,
  measure: (page: Page, database: Database) => Promise<void>,
): Promise<void> {
  const onPage = async (address: string, database: Database) => {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
    page.setDefaultTimeout(120_000);
    await page.goto(address);
    await signIn(page);
    await measure(page, database);
    await page.close();
  };
  const onDevice = (shopServer: string, database: Database) => {
    process.env.TOLVANIX_SERVER = shopServer;
    return withHostProcess(build, (address) => onPage(address, database));
  };
  await withBusyShop(build, customers, onDevice, fill);
}
