/*
 * Builds databases in memory in the shape of a chosen schema version, then checks how
 * `prepareSchema` treats them. Two checks complement each other: the fingerprints notice when
 * today's declarations no longer yield an already released version, and the comparison with a
 * newly created database notices an upgrade that ends in another shape. The remaining tests cover
 * a failing step, a file from a newer app, the marks for fetching tables again, and the steps that
 * move or clear data.
 */
import { createHash } from 'node:crypto';
import { expect, it } from 'vitest';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import type { SqlEngine } from '#platform/sql-engine.ts';
import { schemaVersion } from './schema.ts';
import { createSchema, NewerDatabaseException, prepareSchema } from './upgrade.ts';

const memory = () => openSqlCipher({ file: ':memory:', memorySecurity: false });

async function rows(engine: SqlEngine, sql: string) {
  const [result] = await engine.execute([{ sql }]);
  return result!.rows;
}

/**
 * The version number has to be stored, as `prepareSchema` takes a file with 0 for a new one and
 * would create tables that already exist. The extra statements run last, so they find the tables
 * in place and can also overwrite the number.
 */
async function fileOfVersion(version: number, ...statements: string[]): Promise<SqlEngine> {
  const engine = memory();
  const setUp = [...createSchema(version), `PRAGMA user_version = ${version}`, ...statements];
  await engine.execute(setUp.map((sql) => ({ sql })));
  return engine;
}

/** Columns with all their properties, and indexes with their columns: what a file can do, not how it is spelled. */
async function shapeOf(engine: SqlEngine) {
  // Sorted by name because a rebuilt table is dropped and renamed, which changes its place in
  // `sqlite_master`. The SQL of tables is left out, as `ALTER TABLE` leaves other text than a
  // fresh `CREATE TABLE`.
  const tables = await rows(engine, "SELECT name FROM sqlite_master WHERE type = 'table' ORDER BY name");
  // `table_info` also gives the position of a column. One added by an upgrade lands at the end, so
  // the order in the declaration matters too.
  const columns = await Promise.all(tables.map(([name]) => rows(engine, `PRAGMA table_info("${name}")`)));
  const indexes = await rows(
    engine,
    "SELECT name, sql FROM sqlite_master WHERE type = 'index' ORDER BY name",
  );
  return { tables, columns, indexes };
}

/**
 * Shops have files of each version, and older versions are derived from today's declarations. If one of these differs, take
 * the change of the declaration back and mark it instead: a new column `since` the next `schemaVersion`, a column that may
 * now be empty `nullable(…, { since })`. What has a name keeps it.
 */
const releases = [
  { version: 2, fingerprint: '062f427f1f9b' },
  { version: 3, fingerprint: 'ec1b66f4b372' },
  { version: 4, fingerprint: 'badafb25282f' },
  { version: 5, fingerprint: '0475c46c21a1' },
  { version: 6, fingerprint: 'db75bb175135' },
  { version: 7, fingerprint: '2ddaadc84767' },
  { version: 8, fingerprint: '341b3e0167ca' },
  { version: 9, fingerprint: 'ddab922b8d95' },
  { version: 10, fingerprint: '7bf26f69fe75' },
  { version: 11, fingerprint: 'e11dbf1f3707' },
  { version: 12, fingerprint: 'eb52e6b02a9a' },
  { version: 13, fingerprint: 'fa1c47baf6fc' },
  { version: 14, fingerprint: '0eb36eecfbcd' },
  { version: 15, fingerprint: '876b5e7c0066' },
  { version: 16, fingerprint: '4902fecde450' },
  { version: 17, fingerprint: '73fcb66aab62' },
  { version: 18, fingerprint: 'fb8ee8f4dd29' },
  { version: 19, fingerprint: 'bb067aebfd98' },
  { version: 20, fingerprint: '4759eb425984' },
];

/**
 * The present version is left out since nothing would be upgraded. It has its own test, which
 * compares it with the last entry of `releases`.
 */
const older = releases.filter(({ version }) => version < schemaVersion);

async function fingerprintOf(version: number): Promise<string> {
  const shape = JSON.stringify(await shapeOf(await fileOfVersion(version)));
  return createHash('sha256').update(shape).digest('hex').slice(0, 12);
}

it.each(older)('knows version $version as shops have it', async ({ version, fingerprint }) => {
  expect(await fingerprintOf(version)).toBe(fingerprint);
});

// Raising `schemaVersion` makes this fail until an entry for it stands at the end of `releases`.
// Comparing the whole object puts the new fingerprint into the failure message.
it('knows the present version', async () => {
  const present = { version: schemaVersion, fingerprint: await fingerprintOf(schemaVersion) };
  expect(releases.at(-1)).toEqual(present);
});

/**
 * Inserted into files of each older version, so it may name only columns that the oldest one
 * already has.
 */
const payment = `INSERT INTO payments (id, tenant_id, created_at, updated_at, number, customer_id, amount, currency, type,
  received_at) VALUES ('p', 't', 1, 1, 'PAY-1', 'c', 250000, 'DZD', 'deposit', 1)`;
const part = `INSERT INTO parts (id, tenant_id, created_at, updated_at, name, sell_price) VALUES ('a', 't', 1, 1, 'Écran', 1)`;

it.each(older)('brings a file of version $version up to date with its rows', async ({ version }) => {
  const engine = await fileOfVersion(version, payment, part);
  await prepareSchema(engine);
  // An empty file has version 0 and gets all tables at once, while the other one goes through
  // every version in between. Both ways must end in the same shape.
  const fresh = memory();
  await prepareSchema(fresh);
  expect(await shapeOf(engine)).toEqual(await shapeOf(fresh));
  expect(await rows(engine, 'PRAGMA user_version')).toEqual([[schemaVersion]]);
  expect(await rows(engine, 'SELECT id, customer_id, amount, sale_id FROM payments')).toEqual([
    ['p', 'c', 250000, null],
  ]);
  // The insert gives neither `pack_qty` nor `track_stock`, so both values of 1 come from the
  // defaults of the columns.
  expect(await rows(engine, 'SELECT name, pack_qty, track_stock FROM parts')).toEqual([['Écran', 1, 1]]);
});

// Index names are unique within a SQLite database. The blocker takes one that the step to version
// 13 creates, so that step fails and its transaction must undo whatever it did before. The number
// stays 12.
it('leaves a file as it was when a step fails, and goes on from there', async () => {
  const engine = await fileOfVersion(
    12,
    'CREATE TABLE quote_items_blocker (a)',
    'CREATE INDEX quotes_number_idx ON quote_items_blocker (a)',
  );
  const before = await shapeOf(engine);
  await expect(prepareSchema(engine)).rejects.toThrow('already exists');
  expect(await shapeOf(engine)).toEqual(before);
  expect(await rows(engine, 'PRAGMA user_version')).toEqual([[12]]);
  // Dropping the table drops its index as well and frees the name, so the second attempt can
  // repeat the step to 13 and go on.
  await engine.execute([{ sql: 'DROP TABLE quote_items_blocker' }]);
  await prepareSchema(engine);
  expect(await rows(engine, 'PRAGMA user_version')).toEqual([[schemaVersion]]);
});

it('refuses a file of a newer app and leaves it alone', async () => {
  const engine = await fileOfVersion(schemaVersion, `PRAGMA user_version = ${schemaVersion + 1}`);
  await expect(prepareSchema(engine)).rejects.toThrow(
    new NewerDatabaseException(`No migration from schema v${schemaVersion + 1} to v${schemaVersion}`),
  );
  // The number is compared before anything is written, so the refused file must still carry the
  // higher one.
  expect(await rows(engine, 'PRAGMA user_version')).toEqual([[schemaVersion + 1]]);
});

// The `pull_cursor` row decides whether tables are marked; its value plays no part. The stored
// ',customers' has an empty first name, which is dropped. From version 13, `customers` is kept and
// joined by the tables that changed in 14 or later, sorted and without duplicates. A later version
// that adds a column to another synced table makes both lists longer.
it('has a device that pulled before fetch the tables again that grew', async () => {
  const pulled = "INSERT INTO sync_state VALUES ('pull_cursor', '5'), ('reshape_tables', ',customers')";
  const marked = async (version: number, ...statements: string[]) => {
    const engine = await fileOfVersion(version, ...statements);
    await prepareSchema(engine);
    return (await rows(engine, "SELECT value FROM sync_state WHERE key = 'reshape_tables'"))[0]?.[0];
  };
  expect(await marked(13, pulled)).toBe('case_cycles,customers,parts,quotes');
  expect(await marked(10, pulled)).toBe(
    'case_cycles,case_items,customers,part_categories,parts,payments,quote_items,quote_lines,quotes,sale_lines,sales,used_devices',
  );
  // Without a `pull_cursor` no mark is written, so there is no row to read.
  expect(await marked(12)).toBeUndefined();
});

it('keeps what operations wait for when that moves to a table of its own', async () => {
  // `dependsOn` goes into the statement as raw SQL, hence the bare NULL and the quotes within
  // "'a'". Operation a waits for nothing and gets no row in the new table; b gets the pair b, a.
  const operation = (id: string, dependsOn: string) =>
    `INSERT INTO outbox_ops (op_id, entity, entity_id, op, changes, client_ts, user_id, state, depends_on, created_at, updated_at)
     VALUES ('${id}', 'cases', 'c', 'update', '{}', 1, 'u', 'pending', ${dependsOn}, 1, 1)`;
  const engine = await fileOfVersion(9, operation('a', 'NULL'), operation('b', "'a'"));
  await prepareSchema(engine);
  expect(await rows(engine, 'SELECT * FROM outbox_op_parents')).toEqual([['b', 'a']]);
});

const buyer = `('me', '{"permissions":["cases.edit","parts.view_buy_price"]}')`;
const cashier = `('me', '{"permissions":["cases.edit"]}')`;

// A stored 0 may mean that the server withheld the cost. It stays 0 for a member with the right to
// see it, and becomes NULL without that right or while `sale_lines` is marked to be fetched again.
// The 700 survives in each case, since it cannot stand for a withheld value. None of the states
// has a `pull_cursor`, so the upgrade adds no mark of its own that could blur the cases.
it.each([
  ['the member may see costs', buyer, [0, 700]],
  ['the member may not see costs', cashier, [null, 700]],
  ['the costs were still to be fetched', `${buyer}, ('reshape_tables', 'parts,sale_lines')`, [null, 700]],
])('no longer takes a cost of 0 for the truth unless it is: %s', async (_case, state, expected) => {
  const line = (id: string, cost: number) =>
    `INSERT INTO sale_lines (id, tenant_id, created_at, updated_at, sale_id, name, qty, unit_price, unit_cost, line_total)
     VALUES ('${id}', 't', 1, 1, 's', 'Écran', 1, 900, ${cost}, 900)`;
  const known = `INSERT INTO sync_state VALUES ${state}`;
  const engine = await fileOfVersion(14, line('a', 0), line('b', 700), known);
  await prepareSchema(engine);
  expect((await rows(engine, 'SELECT unit_cost FROM sale_lines ORDER BY id')).flat()).toEqual(expected);
});
