/*
 * Makes the page's backup calls against a test host, then often looks at the folder itself, so
 * that both the answer and what is left on disk count. Each test opens its own host and folders,
 * and none relies on another. A name that is taken is expected as BackupExistsError, a refused
 * name, content or folder as BackupFolderError.
 */
import { mkdir, readdir, utimes, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { BackupExistsError, BackupFolderError } from '#platform/backup-folders.ts';
import { connectToHost } from '#platform/host/connect-to-host.ts';
import { pageWithoutBrowser } from '../page-without-browser.ts';
import { openPage, testFolder, testHost } from '../test-host.ts';

const name = 'tolvan-ix-auto-20260331-0905.tvxbackup';
const backup = new Blob(['TVXB and the rest']);

it('keeps backups in the folder of the app and in a chosen one, each whole and none over another', async () => {
  const { backups } = await openPage(await testHost());
  const drive = await testFolder();
  expect(await backups.list()).toEqual([]);
  // Undefined stands for the app's own folder. The host creates that one on the first write and
  // lists it as empty until then.
  for (const folder of [undefined, drive]) {
    const path = await backups.write(folder, name, backup);
    // The first draft was renamed away, so a second one can be created. It is the check for the
    // finished file that refuses, before any content is read.
    await expect(backups.write(folder, name, backup)).rejects.toThrow(BackupExistsError);
    expect(await backups.list(folder)).toMatchObject([{ path, name, size: backup.size }]);
    expect(await (await backups.read(path)).text()).toBe('TVXB and the rest');
    await backups.delete(path);
    expect(await backups.list(folder)).toEqual([]);
  }
});

it('says when the chosen folder is gone, and makes none in its place', async () => {
  const { backups } = await openPage(await testHost());
  const drive = join(await testFolder(), 'usb');
  // The host creates only its own folder. Here the draft cannot be opened, and that file system
  // error becomes the answer.
  await expect(backups.write(drive, name, backup)).rejects.toThrow(BackupFolderError);
  await expect(backups.list(drive)).rejects.toThrow(BackupFolderError);
  await expect(readdir(drive)).rejects.toThrow('ENOENT');
});

it('lets the page reach nothing else in a folder of the user', async () => {
  const { backups } = await openPage(await testHost());
  const folder = await testFolder();
  await writeFile(join(folder, 'letter.txt'), 'private');
  await mkdir(join(folder, 'photos'));
  await expect(backups.read(join(folder, 'letter.txt'))).rejects.toThrow(BackupFolderError);
  await expect(backups.delete(join(folder, 'letter.txt'))).rejects.toThrow(BackupFolderError);
  // Joined to the folder, these end in letter.txt, tolvan-ix-1.txt and letter.txt, none of which
  // has the ending of a backup.
  for (const path of ['letter.txt', '../tolvan-ix-1.txt', `photos/../letter.txt`]) {
    await expect(backups.write(folder, path, backup)).rejects.toThrow(BackupFolderError);
  }
  // The name is fine, but the first four bytes are not TVXB. By then a draft exists, which the
  // host must delete for the last check here to hold.
  await expect(backups.write(folder, name, new Blob(['#!/bin/sh']))).rejects.toThrow(BackupFolderError);
  expect(await backups.list(folder)).toEqual([]);
  expect(await backups.browse(folder)).toMatchObject({ folders: [{ name: 'photos' }] });
  expect(await readdir(folder)).toEqual(['letter.txt', 'photos']);
});

it('leaves nothing of a backup that breaks off', async () => {
  const host = await testHost();
  const reach = await pageWithoutBrowser(host.address);
  const { backups } = await connectToHost({
    reach: {
      ...reach,
      // The page is closed in the middle of it.
      fetch: (path, init) => reach.fetch(path, { ...init, body: brokenOff(), duplex: 'half' } as RequestInit),
    },
  });
  const drive = await testFolder();
  await expect(backups.write(drive, name, backup)).rejects.toThrow();
  // The page can see the failure before the host has deleted its draft, hence the polling.
  await expect.poll(() => readdir(drive)).toEqual([]);
});

it('takes away what a power cut left half written, once nobody can be at it', async () => {
  const { backups } = await openPage(await testHost());
  const drive = await testFolder();
  const drafts = ['tolvan-ix-auto-20260330-0905.tvxbackup.tmp', 'tolvan-ix-auto-20260331-0900.tvxbackup.tmp'];
  const letter = 'letter.tmp';
  for (const file of [...drafts, letter]) await writeFile(join(drive, file), 'TVXB');
  // utimes takes seconds. An age of 24 hours is past the host's limit of 12, so the first draft
  // goes. The second is fresh and may still be growing, and the letter is old but not named like a
  // draft.
  const yesterday = Date.now() / 1000 - 24 * 3600;
  for (const file of [drafts[0]!, letter]) await utimes(join(drive, file), yesterday, yesterday);
  // Old drafts are cleared as part of a write, so this call triggers what is checked next.
  await backups.write(drive, name, backup);
  expect((await readdir(drive)).sort()).toEqual([letter, drafts[1], name]);
});

function brokenOff(): ReadableStream {
  let pieces = 0;
  return new ReadableStream({
    async pull(stream) {
      // Three pieces of 4 × 50,000 = 200,000 bytes. The first begins with TVXB, so the host
      // accepts it and starts writing.
      if (pieces++ < 3) return stream.enqueue(new TextEncoder().encode('TVXB'.repeat(50_000)));
      // A stream that fails drops what is still queued, so the pause lets the pieces leave first.
      await new Promise((resolve) => setTimeout(resolve, 50));
      stream.error(new Error('closed'));
    },
  });
}
