/*
 * Checks that opening a file folder removes unfinished writes but keeps finished files. The
 * backup's generator stops after one piece until `goOn` is called, which holds its write half
 * done.
 */
import { readdir } from 'node:fs/promises';
import { expect, it } from 'vitest';
import { testFolder } from '../../host/test-host.ts';
import { openFileFolder } from './file-folder.ts';

it('deletes what a crash left of a file, as half a backup can fill the disk', async () => {
  const folder = await testFolder();
  const files = await openFileFolder(folder);
  const filesIn = async () =>
    (await readdir(folder, { recursive: true, withFileTypes: true })).filter((entry) => entry.isFile());
  await files.write('shop/photo', new Uint8Array(1));
  let goOn = () => {};
  const isOver = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  async function* halfBackup() {
    yield new Uint8Array(1);
    await isOver;
  }
  const cutOff = files.writePieces('shop/backup', halfBackup()).catch(() => {});
  // Waits for the finished photo and the backup's partial file; otherwise the folder might be
  // reopened before there is anything to remove.
  await expect.poll(filesIn).toHaveLength(2);
  await openFileFolder(folder);
  expect((await filesIn()).map(({ name }) => name)).toEqual(['photo']);
  goOn();
  await cutOff;
});
