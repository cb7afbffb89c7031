/*
 * Exercises the page's file calls through a test host whose data folder is on disk, then tries the
 * name check on its own. The first test takes files through their whole life, the second covers
 * appending at an offset, and the last feeds checkFileName names that must not pass.
 */
import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { FileLengthError } from '#platform/file-store.ts';
import { checkFileName } from './files.ts';
import { openPage, testHost } from './test-host.ts';

it('writes, lists, reads and deletes the files of the page', async () => {
  const { dataFolder, ...host } = await testHost();
  const { files } = await openPage(host);
  await files.write('attachments/shop 1/a.full', new Uint8Array([1, 2, 3]));
  // Shorter than the first write on purpose: a size of 2 and the contents 4, 5 show that a write
  // replaces the file and leaves no third byte behind.
  await files.write('attachments/shop 1/a.full', new Uint8Array([4, 5]));
  await files.write('attachments/b', new Uint8Array());
  // Sorted by size, as the order of a folder listing is not guaranteed.
  expect((await files.list('attachments')).toSorted((a, b) => b.size - a.size)).toEqual([
    { name: 'attachments/shop 1/a.full', size: 2 },
    { name: 'attachments/b', size: 0 },
  ]);
  expect(await files.read('attachments/shop 1/a.full')).toEqual(new Uint8Array([4, 5]));
  await files.delete('attachments');
  expect(await files.read('attachments/b')).toBeUndefined();
  expect(await files.list('attachments')).toEqual([]);
  // The host may be writing something of its own there, such as the key of the database.
  await expect.poll(() => readdir(join(dataFolder, 'unfinished.tmp'))).toEqual([]);
});

it('adds to a file only where its end is', async () => {
  const { files } = await openPage(await testHost());
  await files.append('copies/shop', new Uint8Array([1, 2]), 0);
  await files.append('copies/shop', new Uint8Array([3]), 2);
  // The file now has 3 bytes, so an append at 2 is refused before anything is written. Repeating
  // an append therefore cannot double its bytes.
  await expect(files.append('copies/shop', new Uint8Array([3]), 2)).rejects.toThrow(FileLengthError);
  expect(await files.read('copies/shop')).toEqual(new Uint8Array([1, 2, 3]));
});

it.each([
  '',
  '..',
  '../secret',
  'a/../../secret',
  '/etc/passwd',
  'a//b',
  'C:/secret',
  'a\\..\\..\\secret',
  'a/b:stream',
  'a/NUL.full',
  'a/b. ',
  'a/b\0',
  'app.db',
  'APP~1.DB',
  'secure-store.json',
  'unfinished.tmp/a',
  'shop-server.files/a',
])('refuses %j as the name of a file', async (name) => {
  expect(() => checkFileName(name)).toThrow('No file name');
});
