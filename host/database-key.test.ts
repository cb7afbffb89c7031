/*
 * Checks when a database key is read, made or refused, and that a key does not show when printed.
 * Each test of loading starts with a store of its own, and what the store holds afterwards matters
 * as much as the result, since overwriting a key would make its database unreadable.
 */
import { inspect } from 'node:util';
import { expect, it } from 'vitest';
import { memorySecureStore } from '#platform/secure-store.ts';
import {
  DatabaseKey,
  databaseKeyEntry,
  loadOrCreateDatabaseKey,
  sqlCipherKeyPragma,
} from './database-key.ts';

/**
 * 16 digits four times make the 64 characters of a 32-byte key.
 */
const hex = '0123456789abcdef'.repeat(4);

it('makes a key once, for a new file only', async () => {
  const store = memorySecureStore();
  const key = await loadOrCreateDatabaseKey(store, false);
  expect(await store.read(databaseKeyEntry)).toBe(key.toHex());
  // A stored key is returned before the file is considered, so both cases give the same one.
  for (const fileExists of [true, false]) {
    expect((await loadOrCreateDatabaseKey(store, fileExists)).toHex()).toBe(key.toHex());
  }
  expect(sqlCipherKeyPragma(key)).toMatch(/^PRAGMA key = "x'[0-9a-f]{64}'"$/);
});

it('makes no new key for a file whose key is gone', async () => {
  const store = memorySecureStore();
  await expect(loadOrCreateDatabaseKey(store, true)).rejects.toThrow(
    expect.toSatisfy(
      (error) => String(error) === 'DatabaseKeyLostException: the database exists but its key is missing',
    ),
  );
  expect(await store.read(databaseKeyEntry)).toBeUndefined();
});

// 63 and 65 characters, capitals and a trailing line break are all refused.
it.each([hex.slice(1), `${hex}0`, hex.toUpperCase(), `${hex}\n`, ''])(
  'leaves the malformed key %j as it is',
  async (text) => {
    const store = memorySecureStore({ [databaseKeyEntry]: text });
    await expect(loadOrCreateDatabaseKey(store, false)).rejects.toThrow(
      'the stored database key is malformed',
    );
    expect(await store.read(databaseKeyEntry)).toBe(text);
  },
);

it('does not trust a store that forgets', async () => {
  // The write does nothing, so reading the key back finds none.
  const store = { ...memorySecureStore(), write: async () => {} };
  await expect(loadOrCreateDatabaseKey(store, false)).rejects.toThrow(
    'Database key store did not persist the new key',
  );
});

it('never prints a key', () => {
  const key = DatabaseKey.fromHex(hex);
  expect(`${key}`).toBe('DatabaseKey(<redacted>)');
  expect(inspect(key) + JSON.stringify({ key })).not.toMatch(/0123|01 23|AQID/);
});
