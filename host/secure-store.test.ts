/*
 * Checks the secure store on real files in a temporary data folder. A store keeps its unsealed key
 * in memory, so the tests open a new one on the same folder whenever the key has to come from the
 * guard again. Between those steps they change the files, the guard or the folder's replace
 * function to bring about a failure.
 */
import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { DatabaseKeyCorruptedException, DatabaseKeyLostException } from '#platform/sql-engine.ts';
import { openDataFolder } from './data-folder.ts';
import { type KeyGuard, keyFile } from './key-guards.ts';
import { openSecureStore } from './secure-store.ts';
import { testFolder } from './test-host.ts';

async function folderForTest() {
  const folder = await openDataFolder(await testFolder());
  onTestFinished(folder.release);
  return folder;
}

it('keeps secrets, which cannot be read or moved without its key', async () => {
  const folder = await folderForTest();
  const store = openSecureStore(folder, [keyFile(folder)]);
  // Each write replaces the whole set of entries, so writes at the same time must follow one
  // another, or some would be lost.
  await Promise.all([store.write('a', 'alpha'), store.write('b', 'beta'), store.write('c', 'gamma')]);
  await store.delete('c');

  const file = join(folder.path, 'secure-store.json');
  const stored = JSON.parse(await readFile(file, 'utf8'));
  expect(Object.keys(stored.entries)).toEqual(['a', 'b']);
  expect(JSON.stringify(stored)).not.toMatch(/alpha|YWxwaGE/);

  // Puts the entry of b under the name a. The name is authenticated along with the text, so the
  // entry opens only under its own name.
  await writeFile(file, JSON.stringify({ ...stored, entries: { ...stored.entries, a: stored.entries.b } }));
  const reopened = openSecureStore(folder, [keyFile(folder)]);
  await expect(reopened.read('a')).rejects.toThrow();
  expect(await reopened.read('b')).toBe('beta');
  expect(await reopened.read('c')).toBeUndefined();
});

it('can be read later when its first file could not be written at once', async () => {
  const folder = await folderForTest();
  const replace = vi.fn(folder.replace);
  // Only the store gets the failing function. The key file keeps the real one, so the key can
  // still be sealed.
  const store = openSecureStore({ ...folder, replace }, [keyFile(folder)]);
  replace.mockRejectedValueOnce(new Error('disk full'));
  await expect(store.write('a', 'alpha')).rejects.toThrow('disk full');
  // The second attempt creates a new key. If the store still used the one in memory from the first
  // attempt, the file would name a key that does not open its entries.
  await store.write('a', 'alpha');
  // A new store has no key in memory, so this proves that the file and its key match.
  expect(await openSecureStore(folder, [keyFile(folder)]).read('a')).toBe('alpha');
});

it('fails while its guard refuses, and loses nothing', async () => {
  const folder = await folderForTest();
  let locked = false;
  const keyring: KeyGuard = {
    name: 'keyring',
    seal: async (key) => key,
    async unseal(sealed) {
      if (locked) throw new Error('locked');
      return sealed;
    },
  };
  // The keyring comes first and works, so the store is created with it. The key file is no
  // fallback later, as the store looks up its guard by the stored name.
  const open = () => openSecureStore(folder, [keyring, keyFile(folder)]);
  await open().write('a', 'alpha');
  locked = true;
  const store = open();
  await expect(store.read('a')).rejects.toThrow('locked');
  await expect(store.write('b', 'beta')).rejects.toThrow('locked');
  locked = false;
  // The same store recovers, because a failed attempt to get the key is not kept in memory.
  await store.write('b', 'beta');
  expect([await store.read('a'), await store.read('b')]).toEqual(['alpha', 'beta']);
});

it('says that the key is gone, not which file', async () => {
  const folder = await folderForTest();
  await openSecureStore(folder, [keyFile(folder)]).write('a', 'alpha');
  const read = (guards: readonly KeyGuard[]) => openSecureStore(folder, guards).read('a');
  // Without its guard, as after copying the folder from another machine.
  await expect(read([])).rejects.toThrow(DatabaseKeyLostException);
  // The guard still finds a file here, so the wrong key shows only when decrypting fails. A
  // missing file, as below, counts as a lost key instead.
  await writeFile(join(folder.path, 'secure-store.key'), 'another');
  await expect(read([keyFile(folder)])).rejects.toThrow(DatabaseKeyCorruptedException);
  await rm(join(folder.path, 'secure-store.key'));
  await expect(read([keyFile(folder)])).rejects.toThrow(DatabaseKeyLostException);
  await writeFile(join(folder.path, 'secure-store.json'), '{');
  // The key file is still gone, but the store's own file is read first, so its damage is what gets
  // reported.
  await expect(read([keyFile(folder)])).rejects.toThrow(DatabaseKeyCorruptedException);
});
