/*
 * Checks how a device decides whether its local data may be used by the signed-in shop, and that a
 * failure on the way leaves those data as they were. `openDevice` prepares an in-memory database
 * and a signed-in container, and returns handles to make the engine fail and to read back the
 * outcome. The tests call `ownsLocalData` on that container, then compare owner, customers and the
 * reason for a requested wipe.
 */
import { expect, it } from 'vitest';
import { ApiError } from '#core/api/api-error.ts';
import { localWipeProvider } from '#core/auth/local-wipe.ts';
import { sessionControllerProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { openDatabase } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { customers } from '#core/db/tables/customers.ts';
import { someRow } from '#core/db/test-database.ts';
import { Container, override } from '#core/providers/index.ts';
import { DeviceLostError } from '#platform/host/device-lost.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import { type SqlCall, SqlError } from '#platform/sql-engine.ts';
import { ownsLocalData } from './own-local-data.ts';
import { readState, writeState } from './sync-state.ts';

const session = someSession();
const shop = session.tenant.id;

/** A device with a customer of the given shop, and a photo that may not have been sent yet. */
async function openDevice({ owner, unsent = false }: { owner: string | undefined; unsent?: boolean }) {
  const engine = openSqlCipher({ file: ':memory:', memorySecurity: false });
  // Looked up anew at every call, so that the setup below can write freely and a test can switch
  // failures on and off later.
  let refusal: ((call: SqlCall) => Error | undefined) | undefined;
  const database = openDatabase({
    ...engine,
    execute: async (calls, options) => {
      // One refused call fails the whole group before any of it reaches the real engine.
      const error = calls.map((call) => refusal?.(call)).find((refused) => refused !== undefined);
      if (error) throw error;
      return engine.execute(calls, options);
    },
  });
  const container = new Container([override(appDatabaseProvider, () => database)]);
  container.set(sessionControllerProvider, { status: 'signedIn', session });
  await writeState(database, 'tenant_id', owner);
  const uploadStatus = unsent ? 'pending_upload' : 'uploaded';
  await database.batch([
    someRow(customers, { id: 'amine' }),
    someRow(attachments, { id: 'photo', kind: 'photo_intake', uploadStatus }),
  ]);
  return {
    container,
    refuse: (how: typeof refusal) => {
      refusal = how;
    },
    // Reads through the same engine, so a refusal has to be lifted before this is called.
    found: async () => ({
      owner: await readState(database, 'tenant_id'),
      customers: await countRows(database, sql`${customers}`),
      asked: container.read(localWipeProvider).reason,
    }),
  };
}

// A waiting photo matters only when the data are another shop's: with `unsent` the customer stays
// and a wipe is asked for, without it the customer is erased and the owner changes.
it.each([
  ['its own', { owner: shop, unsent: true }, true, { owner: shop, customers: 1 }],
  ["nobody's yet", { owner: undefined, unsent: true }, true, { owner: shop, customers: 1 }],
  ["another shop's that were all sent", { owner: 'other' }, true, { owner: shop, customers: 0 }],
  [
    "another shop's with a photo to send",
    { owner: 'other', unsent: true },
    false,
    { owner: 'other', customers: 1, asked: 'other_shop' },
  ],
])('knows whose data a device holds: %s', async (_, held, isOwn, expected) => {
  const { container, found } = await openDevice(held);
  // The next pass finds the same.
  for (let pass = 0; pass < 2; pass++) {
    expect(await ownsLocalData(container)).toBe(isOwn);
    // `expected` comes last, so its `asked` replaces the undefined one in the row that has it.
    expect(await found()).toEqual({ asked: undefined, ...expected });
  }
});

const full = new Error('database or disk is full');
/**
 * Reads still succeed with this one, so the failure comes at the first row to be inserted or
 * deleted.
 */
const writes = ({ sql }: SqlCall) => /^\s*(INSERT|DELETE)/.test(sql);

it.each<[string, Error, (call: SqlCall) => boolean]>([
  ['a full disk', full, writes],
  ['a disk that is full at the end', full, ({ sql }) => sql.includes('COMMIT')],
  ['a lost host', new DeviceLostError('gone'), () => true],
  ['a host that is lost on the way', new DeviceLostError('transaction'), writes],
  ['a broken statement', new SqlError('no such column'), ({ sql }) => sql.includes('upload_status')],
])('tells %s as what it is, erases nothing, and gets over it', async (_, error, concerns) => {
  const { container, refuse, found } = await openDevice({ owner: 'other' });
  refuse((call) => (concerns(call) ? error : undefined));
  // `toBe` asks for the very same error object: a wrapped or translated one would fail here.
  await expect(ownsLocalData(container)).rejects.toBe(error);
  refuse(undefined);
  expect(await found()).toEqual({ owner: 'other', customers: 1, asked: undefined });
  // The photo was uploaded, so once the failure is gone the same device passes to the signed-in
  // shop.
  expect(await ownsLocalData(container)).toBe(true);
});

it('blames no shop when the member has signed out meanwhile', async () => {
  const { container, found } = await openDevice({ owner: 'other' });
  // The rows still belong to another shop, but without a session there is none to compare them
  // with, so the call must reject and leave `asked` undefined.
  container.set(sessionControllerProvider, { status: 'signedOut', reason: 'none' });
  await expect(ownsLocalData(container)).rejects.toThrow(ApiError);
  expect(await found()).toEqual({ owner: 'other', customers: 1, asked: undefined });
});
