/*
 * Measures the database that a page reaches through the host: a single statement, large batches of
 * upserts, and the delay until a watched query delivers a change. The upserts are compared with
 * the same kind of writes to a temporary database that this process opens itself, so their result
 * is a ratio. All three share one database.
 */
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
import { measure, median, medianOf, timed } from './report.ts';

const STATEMENTS = 500;
const BATCHES = 50;
const BATCH = 1000;

export async function measureDatabase({ sql: engine }: Device): Promise<void> {
  const database = openDatabase(engine);
  // Not timed, so that whatever the first query has to set up does not count in the measurements.
  await database.all(sql`SELECT 1`, {});
  await measure('one statement through the door of the host', [0.5, 'ms'], () =>
    medianOf(STATEMENTS, () => timed(() => engine.execute([{ sql: 'SELECT 1' }]))),
  );
  await measure('50,000 upserts through the door, against the bare writes', [2, 'times'], () =>
    compareUpserts(database),
  );
  await measure('a watched list of 500 repairs, from a commit to its new rows', [15, 'ms'], () =>
    watchRepairs(database),
  );
}

/** Writes the same number of rows in both ways, alternately, so that a busy machine slows both down equally. */
async function compareUpserts(database: Database): Promise<number> {
  const folder = await mkdtemp(join(tmpdir(), 'tolvanix-bench-'));
  // In this form SQLCipher uses the 64 hexadecimal digits as the key itself and derives nothing
  // from a passphrase.
  const keyStatement = `PRAGMA key = "x'${randomBytes(32).toString('hex')}'"`;
  const bare = openSqlCipher({ file: join(folder, 'bare.db'), keyStatement });
  await openDatabase(bare).all(sql`SELECT 1`, {});
  let [through, direct] = [0, 0];
  for (let count = 0; count < BATCHES; count++) {
    // Made before the clock starts. Each call gives new ids, so rows of earlier rounds are not
    // overwritten.
    const rows = phones();
    through += await timed(() => database.batch(upsertAll(customerPhones, rows)));
    const statements = upsertAll(customerPhones, phones());
    // One text with many sets of values. This relies on the statements having the same text, as
    // they do when all rows have the same columns.
    const batch = { sql: statements[0]!.text, runs: statements.map(({ values }) => values) };
    direct += await timed(() => bare.execute([batch], { atomic: true }));
  }
  await bare.close();
  await rm(folder, { recursive: true });
  // If the door takes 900 ms in total and the bare writes 600 ms, the result is 1.5, against a
  // limit of 2.
  return through / direct;
}

function phones() {
  const system = { tenantId: 'shop', customerId: newId(), createdAt: 1, updatedAt: 1 };
  return Array.from({ length: BATCH }, (_, index) => {
    const digits = String(550_000_000 + index);
    const phone = { phone: `+213${digits}`, phoneDigits: `213${digits}`, nationalDigits: digits };
    return { ...system, id: newId(), ...phone };
  });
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
  // Replaced in each turn below. Until then it does nothing, so the first delivery of the watched
  // list has no effect.
  let arrived = () => {};
  const stop = database.watch((read) => read.all(sql`SELECT * FROM ${cases} ORDER BY received_at`, cases))(
    () => arrived(),
    console.error,
  );
  const times = [];
  for (let count = 0; count < 20; count++) {
    // Lets deliveries of the previous change run out. A late one would otherwise settle the next
    // promise too early.
    await new Promise((resolve) => setTimeout(resolve, 150));
    times.push(
      await timed(async () => {
        // Has to exist before the update, or rows that arrive before `run` returns would be
        // missed.
        const fresh = new Promise<void>((resolve) => {
          arrived = resolve;
        });
        // The count makes the note different in each turn, so that the row really changes.
        await database.run(update(cases, { intakeNotes: String(count) }, sql`id = ${rows[0]!.id}`));
        await fresh;
      }),
    );
  }
  stop();
  return median(times);
}
