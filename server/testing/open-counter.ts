import { onTestFinished } from 'vitest';
import { sql } from '#core/db/sql.ts';
import type { Row, SyncedTable } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { shopRules } from '../rules/index.ts';
import { Random } from '../sample/random.ts';
import { openStore } from '../store/open-store.ts';
import { ShopWriter } from '../store/shop-writer.ts';
import { SimulatedDevice, type SimulatedServer } from './simulated-device.ts';

/**
 * A shop with one device and a good connection.
 *
 *     const counter = await openCounter();
 *     await counter.act((tx) => tx.transition(cases, id, 'inspected'));
 *     const repair = await counter.read(cases, id); // as the server left it
 *     const bench = counter.beside('karim'); // another device of the shop
 */
export async function openCounter() {
  let time = Date.UTC(2026, 0, 1, 10);
  const server: SimulatedServer = { database: await openStore(), shopRules, now: () => ++time };
  onTestFinished(() => server.database.close());
  const counter = deviceOf(server, 'amel');
  return {
    ...counter,
    server,
    beside: (userId: string) => deviceOf(server, userId),
    now: () => time,
    pass(duration: number) {
      time += duration;
    },
    /** Creates what the shop has from the start. */
    async stock<T>(work: (shop: ShopWriter) => Promise<T>): Promise<T> {
      const made = await server.database.transaction((tx) => work(new ShopWriter(tx, 'shop', time)));
      await counter.sync();
      return made;
    },
  };
}

function deviceOf(server: SimulatedServer, userId: string) {
  const owner = { tenantId: 'shop', userId, deviceId: `device-${userId}`, isOwner: true };
  const member = { ...owner, permissions: new Set<never>(), permissionsVersion: 1, branchIds: [] };
  const device = new SimulatedDevice(server, member, new Random(1));
  onTestFinished(() => device.close());
  let isOnline = true;
  const sync = async () => {
    if (isOnline) await device.sync('good');
  };
  return {
    device,
    sync,
    /** Does something on the device, and syncs. */
    async act<T>(work: (tx: SyncTransaction) => Promise<T>): Promise<T> {
      const made = await device.writer.transaction(work);
      await sync();
      return made;
    },
    /** Does something while the device has no connection, and syncs at the end. */
    async offline<T>(work: () => Promise<T>): Promise<T> {
      isOnline = false;
      const made = await work();
      isOnline = true;
      await sync();
      return made;
    },
    async read<T extends SyncedTable>(table: T, id: string): Promise<Row<T>> {
      return (await device.database.first(sql`SELECT * FROM ${table} WHERE id = ${id}`, table)) as Row<T>;
    },
    async all<T extends SyncedTable>(table: T): Promise<Row<T>[]> {
      const live = sql`SELECT * FROM ${table} WHERE deleted_at IS NULL ORDER BY created_at, id`;
      return (await device.database.all(live, table)) as Row<T>[];
    },
    /** The error code of the last change that the server refused. */
    async refusal(): Promise<string | null | undefined> {
      const refused = sql`SELECT * FROM ${outboxOps} WHERE state IN ('rejected', 'conflict') ORDER BY seq`;
      const codes = (await device.database.all(refused, outboxOps)).map(({ errorCode }) => errorCode);
      return codes.findLast((code) => code !== 'sync_group_failed');
    },
  };
}

export type Counter = Awaited<ReturnType<typeof openCounter>>;
