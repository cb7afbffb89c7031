/*
 * Exercises the vault on file and secret stores held in memory. Each `start()` makes a new vault
 * and seal over the same stores, so what a later read gives back must come from the stored file
 * and key. The cases separate a useless file, which reads as undefined, from a device that fails,
 * which throws.
 */
import { expect, it } from 'vitest';
import { memoryFileStore } from '#platform/file-store.ts';
import { memorySecureStore } from '#platform/secure-store.ts';
import { AttachmentVault } from './attachment-vault.ts';
import { Seal } from './seal.ts';

const photo = new TextEncoder().encode('a photo');

function device() {
  const files = memoryFileStore();
  const secrets = memorySecureStore();
  /** The app as it is after a restart. */
  const start = () => new AttachmentVault(files, new Seal(secrets));
  return { files, secrets, start };
}

it('gives back what it sealed, after a restart too, and nobody can read it on the disk', async () => {
  const { files, secrets, start } = device();
  const vault = start();
  // The first two writes on a device agree on one key.
  await Promise.all([
    vault.write('shop', 'a', 'full', photo),
    vault.write('shop', 'a', 'thumb', new Uint8Array()),
  ]);
  // The key is kept as text: 64 hexadecimal digits for 32 bytes.
  expect(await secrets.read('tvx.attachments.aes_key.v1')).toMatch(/^[0-9a-f]{64}$/);
  const stored = await files.list('attachments');
  // The order in which they were sealed does not matter.
  expect(stored.toSorted((one, other) => other.size - one.size)).toEqual([
    { name: 'attachments/shop/a', size: photo.length + 28 },
    { name: 'attachments/shop/a_thumb', size: 28 },
  ]);
  const sealed = await files.read('attachments/shop/a');
  expect(new TextDecoder().decode(sealed)).not.toContain('photo');
  expect(await start().read('shop', 'a', 'full')).toEqual(photo);
  expect(await start().read('shop', 'a', 'thumb')).toEqual(new Uint8Array());
});

// 27 bytes is one less than sealing adds, as an empty file takes 28. The altered case flips a
// single bit, so even the smallest change must be noticed.
it.each([
  ['missing', () => undefined],
  ['cut off', (sealed: Uint8Array) => sealed.slice(0, -1)],
  ['altered', (sealed: Uint8Array) => sealed.map((byte, index) => (index === 14 ? byte ^ 1 : byte))],
  ['shorter than its seal', () => new Uint8Array(27)],
])('has nothing where the file is %s', async (_, damage) => {
  const { files, start } = device();
  await start().write('shop', 'a', 'full', photo);
  const damaged = damage((await files.read('attachments/shop/a'))!);
  if (damaged) await files.write('attachments/shop/a', damaged);
  else await files.delete('attachments/shop/a');
  expect(await start().read('shop', 'a', 'full')).toBeUndefined();
});

it('does not take a device that cannot be asked for a lost file', async () => {
  const { files, start } = device();
  await start().write('shop', 'a', 'full', photo);
  // Only reading the secret fails here; the photo itself is intact. If the vault answered
  // undefined, `bytesFor` would treat the photo as not kept on this device.
  const locked = { ...memorySecureStore(), read: () => Promise.reject(new Error('The keyring is locked')) };
  await expect(new AttachmentVault(files, new Seal(locked)).read('shop', 'a', 'full')).rejects.toThrow(
    'locked',
  );
});

it.each(['../other', 'a/b', '..', ''])('refuses an id that would name another file: "%s"', async (id) => {
  const vault = device().start();
  // The bad id is tried in both parts of the path: as the file when writing, and as the shop's
  // folder when reading.
  await expect(vault.write('shop', id, 'full', photo)).rejects.toThrow(RangeError);
  await expect(vault.read(id, 'a', 'full')).rejects.toThrow(RangeError);
});
