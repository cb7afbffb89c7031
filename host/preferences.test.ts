/*
 * Checks preferences on a real data folder: reads wait for writes under way, and an unreadable
 * file is treated differently from a damaged one.
 */
import { mkdir, rename, rmdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { openDataFolder } from './data-folder.ts';
import { openPreferences } from './preferences.ts';
import { testFolder } from './test-host.ts';

it('tells a reloaded page also what the last one wrote as it went', async () => {
  const folder = await openDataFolder(await testFolder());
  onTestFinished(folder.release);
  const preferences = await openPreferences(folder);
  // Not awaited yet, so the next read has to queue behind this write.
  const written = preferences.write('draft', 'Amel');
  expect(await preferences.all()).toEqual({ draft: 'Amel' });
  await written;
});

it('starts without what it cannot read, and loses only what is damaged', async () => {
  const folder = await openDataFolder(await testFolder());
  onTestFinished(folder.release);
  const file = join(folder.path, 'preferences.json');
  await (await openPreferences(folder)).write('draft', 'Amel');
  await rename(file, `${file}.held`);
  // A folder under the file's name makes reading fail without being damaged JSON, so
  // openPreferences renames nothing.
  await mkdir(file);
  const preferences = await openPreferences(folder);
  expect(await preferences.all()).toEqual({});
  await expect(preferences.write('printer', 'till')).rejects.toThrow();
  await rmdir(file);
  await rename(`${file}.held`, file);
  // The failed load was not kept in memory, so the same object now reads the restored file.
  expect(await preferences.all()).toEqual({ draft: 'Amel' });
  await writeFile(file, '{"draft":');
  expect(await (await openPreferences(folder)).all()).toEqual({});
});
