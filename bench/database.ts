import { randomBytes } from 'node:crypto';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { newId } from '#core/data/new-id.ts';
import { type Database, openDatabase } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { update, upsertAll } from '#core/db/write.ts';
import type { Device } from '#platform/device.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { median, report, timed } from './report.ts';

const STATEMENTS = 500;
const ROWS = 50_000;
const BATCH = 1000;

export async function measureDatabase({ sql: engine }: Device): Promise<void> {
  const database = openDatabase(engine);
  await database.all(sql`SELECT 1`, {});
  const statements = [];
  for (let count = 0; count < STATEMENTS; count++) {
    statements.push(await timed(() => engine.execute([{ sql: 'SELECT 1' }])));
  }
  report('one statement through the door of the host', median(statements), 'ms', 0.5);

  const through = await timed(() => upsertPhones(database));
  const direct = await timed(() => upsertDirectly());
  report('50,000 upserts through the door, against the bare engine', through / direct, 'times', 3);
  report(
    'a watched list of 500 repairs, from a commit to its new rows',
    await watchRepairs(database),
    'ms',
    15,
  );
}

function phones(count: number) {
  const system = { tenantId: 'shop', customerId: newId(), createdAt: 1, updatedAt: 1 };
  return Array.from({ length: count }, (_, index) => {
    const digits = String(550_000_000 + index);
    return {
      ...system,
      id: newId(),
      phone: `+213${digits}`,
      phoneDigits: `213${digits}`,
      nationalDigits: digits,
    };
  });
}

async function upsertPhones(database: Database): Promise<void> {
  for (let done = 0; done < ROWS; done += BATCH)
    await database.batch(upsertAll(customerPhones, phones(BATCH)));
}

/** The same rows with nothing between them and an encrypted file. */
async function upsertDirectly(): Promise<void> {
  const folder = await mkdtemp(join(tmpdir(), 'tolvanix-bench-'));
  const keyStatement = `PRAGMA key = "x'${randomBytes(32).toString('hex')}'"`;
  const engine = openSqlCipher({ file: join(folder, 'bare.db'), keyStatement });
  const database = openDatabase(engine);
  await database.all(sql`SELECT 1`, {});
  const batches = Array.from({ length: ROWS / BATCH }, () => {
    const statements = upsertAll(customerPhones, phones(BATCH));
    return { sql: statements[0]!.text, runs: statements.map(({ values }) => values) };
  });
  for (const batch of batches) await engine.execute([batch], { atomic: true });
  await engine.close();
  await rm(folder, { recursive: true });
}

async function watchRepairs(database: Database): Promise<number> {
  const repair = {
    tenantId: 'shop',
    customerId: 'c',
    createdAt: 1,
    updatedAt: 1,
    statusChangedAt: 1,
    currency: 'DZD',
  };
  const rows = Array.from({ length: 500 }, (_, index) => {
    const reference = `MNT-${String(index).padStart(6, '0')}`;
    return { ...repair, id: newId(), reference, receivedAt: index, trackingToken: reference };
  });
  await database.batch(upsertAll(cases, rows));
  let arrived = () => {};
  const stop = database.watch((read) => read.all(sql`SELECT * FROM ${cases} ORDER BY received_at`, cases))(
    () => arrived(),
    console.error,
  );
  const times = [];
  for (let count = 0; count < 20; count++) {
    await new Promise((resolve) => setTimeout(resolve, 150));
    times.push(
      await timed(async () => {
        const fresh = new Promise<void>((resolve) => {
          arrived = resolve;
        });
        await database.run(update(cases, { intakeNotes: String(count) }, sql`id = ${rows[0]!.id}`));
        await fresh;
      }),
    );
  }
  stop();
  return median(times);
}
