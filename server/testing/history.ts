import type { Database } from '#core/db/database.ts';
import { asStored } from '#core/db/rows.ts';
import { syncedTableNamed, syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { type SyncedTable, sqlName } from '#core/db/table.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { encodeValue, type WireRow } from '#core/sync/wire.ts';
import type { SqlValue } from '#platform/sql-engine.ts';
import { settle } from '../rules/settle.ts';
import { Random } from '../sample/random.ts';
import { openStore } from '../store/open-store.ts';
import { operations } from '../store/server-tables.ts';
import { ShopWriter } from '../store/shop-writer.ts';
import type { PushOperation } from '../sync/operation.ts';
import type { ShopRules } from '../sync/push.ts';
import { SimulatedDevice, type SimulatedServer } from './simulated-device.ts';
import { workSomething } from './work/shop-work.ts';
import { wrongFigures } from './wrong-figures.ts';

/**
 * Two devices of a shop work at random: write, lose their connection, get answers twice or never, and restart. Once
 * all is quiet they must agree with the server. Answers what was wrong.
 */
export async function runHistory(seed: number, rules: ShopRules, length = 40): Promise<string[]> {
  const random = new Random(seed);
  let time = Date.UTC(2026, 0, 1);
  const server: SimulatedServer = { database: await openStore(), rules, now: () => ++time };
  const devices = ['amel', 'karim'].map(
    (userId) =>
      new SimulatedDevice(
        server,
        {
          ...{ tenantId: 'shop', userId, deviceId: `device-${userId}`, isOwner: true },
          ...{ permissions: new Set<never>(), permissionsVersion: 1, branchIds: [] },
        },
        random,
      ),
  );
  await stockShelves(server);
  const faults: string[] = [];
  for (let step = 0; step < length; step++) {
    const device = random.pick(devices);
    if (random.chance(0.6)) await workSomething(device, random, server.now());
    else if (random.chance(0.8)) {
      await device.sync(random.pick(['good', 'bad']), () => workSomething(device, random, server.now()));
    } else await device.restart();
    faults.push(...(await hiddenWrites(device)));
  }
  for (const device of [...devices, ...devices, ...devices]) {
    await device.sync('good');
  }
  faults.push(...(await disagreements(server, devices)));
  faults.push(...(await lostWrites(server, devices)));
  faults.push(...(await wrongWinners(server)));
  faults.push(...(await wrongFigures(server.database, 'shop', server.rules.rules)));
  await Promise.all([server.database, ...devices].map((each) => each.close()));
  return faults;
}

/** What the shop has on its shelves when the devices come. */
async function stockShelves({ database, rules, now }: SimulatedServer): Promise<void> {
  await database.transaction(async (tx) => {
    const shop = new ShopWriter(tx, 'shop', now());
    for (const name of ['Écran', 'Batterie']) {
      const partId = await shop.create(parts, { name, buyPrice: 500, sellPrice: 900 });
      const delivery = { type: 'initial', qty: 5, unitCost: 500, occurredAt: shop.now } as const;
      await shop.create(stockMovements, { ...delivery, partId });
    }
    await settle(shop, rules.rules);
  });
}

/** Rows whose shared columns differ between the server and a device. */
async function disagreements(
  server: SimulatedServer,
  devices: readonly SimulatedDevice[],
): Promise<string[]> {
  const faults: string[] = [];
  for (const table of syncedTables) {
    const truth = await liveRows(server.database, table);
    for (const { member, database } of devices) {
      const here = await liveRows(database, table);
      for (const id of new Set([...truth.keys(), ...here.keys()])) {
        if (truth.get(id) === here.get(id)) continue;
        faults.push(`${table.name} ${id}\n  server: ${truth.get(id)}\n  ${member.userId}: ${here.get(id)}`);
      }
    }
  }
  return faults;
}

async function liveRows(database: Database, table: SyncedTable): Promise<Map<string, string>> {
  const rows = await database.all(sql`SELECT * FROM ${table} WHERE deleted_at IS NULL`, asStored(table));
  const shared = Object.entries(table.columns).filter(
    ([field, column]) => !sqlName(field, column).startsWith('_'),
  );
  return new Map(
    rows.map((row) => {
      const values = row as Readonly<Record<string, unknown>>;
      return [String(values.id), JSON.stringify(shared.map(([field]) => values[field]))];
    }),
  );
}

/** Changes that wait to be sent and no longer show on their own device. */
async function hiddenWrites({ member, database }: SimulatedDevice): Promise<string[]> {
  const faults: string[] = [];
  const waiting = await database.all(
    sql`SELECT * FROM ${outboxOps} WHERE state = 'pending' AND op = 'update' ORDER BY seq`,
    outboxOps,
  );
  const expected = new Map<string, { table: SyncedTable; id: string; name: string; value: unknown }>();
  for (const { entity, entityId, changes } of waiting) {
    const table = syncedTableNamed(entity)!;
    for (const [name, value] of Object.entries(JSON.parse(changes) as WireRow)) {
      expected.set(entityId + name, { table, id: entityId, name, value });
    }
  }
  for (const { table, id, name, value } of expected.values()) {
    const shown = await wireValue(database, table, id, name);
    if (shown !== value)
      faults.push(`${member.userId} no longer sees ${table.name}.${name} = ${value} but ${shown}`);
  }
  return faults;
}

/** Operations that a device believes accepted and the server never took, those that still wait, refused new rows. */
async function lostWrites(server: SimulatedServer, devices: readonly SimulatedDevice[]): Promise<string[]> {
  const taken = await server.database.all(
    sql`SELECT * FROM ${operations} WHERE status = 'applied'`,
    operations,
  );
  const ids = new Set(taken.map(({ opId }) => opId));
  const faults: string[] = [];
  for (const { database } of devices) {
    for (const { opId, state, op, entity } of await database.all(
      sql`SELECT * FROM ${outboxOps}`,
      outboxOps,
    )) {
      if (state === 'applied' && !ids.has(opId)) faults.push(`lost: ${op} ${entity}`);
      if (state === 'pending' || state === 'in_flight') faults.push(`never sent: ${op} ${entity}`);
      // Nobody else can have made a row of this id, so the shop has met its own first answer.
      if (op === 'create' && state === 'conflict') faults.push(`done twice: ${op} ${entity}`);
    }
  }
  return faults;
}

/** Columns that do not hold the latest of the values that the server took. */
async function wrongWinners({ database }: SimulatedServer): Promise<string[]> {
  const taken = await database.all(sql`SELECT * FROM ${operations} WHERE status = 'applied'`, operations);
  const latest = new Map<
    string,
    { table: SyncedTable; id: string; name: string; value: unknown; madeAt: string }
  >();
  for (const { operation } of taken) {
    const { op, entity, entity_id: id, changes, client_ts: madeAt } = JSON.parse(operation) as PushOperation;
    if (op !== 'create' && op !== 'update') continue;
    for (const [name, value] of Object.entries(changes)) {
      if (name === 'status' || madeAt < (latest.get(id + name)?.madeAt ?? '')) continue;
      latest.set(id + name, { table: syncedTableNamed(entity)!, id, name, value, madeAt });
    }
  }
  const faults: string[] = [];
  for (const { table, id, name, value } of latest.values()) {
    const stored = await wireValue(database, table, id, name);
    if (stored !== value) faults.push(`${table.name}.${name} is ${stored}, not the later ${value}`);
  }
  return faults;
}

async function wireValue(database: Database, table: SyncedTable, id: string, name: string): Promise<unknown> {
  const row = await database.first(sql`SELECT * FROM ${table} WHERE id = ${id}`, table);
  const [field, column] = Object.entries(table.columns).find(
    ([field, column]) => sqlName(field, column) === name,
  )!;
  return encodeValue(column, ((row as Record<string, SqlValue> | undefined)?.[field] ?? null) as SqlValue);
}
