import { rename } from 'node:fs/promises';
import { join } from 'node:path';
import type { DataFolder } from './data-folder.ts';
import { DamagedFileError, JsonFile } from './json-file.ts';

const name = 'preferences.json';

type Entries = Readonly<Record<string, string>>;

export interface Preferences {
  all(): Promise<Entries>;
  write(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
}

/**
 * Settings of this device that are not secret. A damaged file is renamed, so that the app still starts. One that another program
 * holds stays as it is: the app does without it until it can be read.
 */
export async function openPreferences(folder: DataFolder): Promise<Preferences> {
  const file = new JsonFile<Entries>(folder, name);
  await file.read().catch(async (error) => {
    if (error instanceof DamagedFileError)
      await rename(join(folder.path, name), join(folder.path, `${name}.damaged`));
  });
  return {
    all: async () => (await file.read().catch(() => undefined)) ?? {},
    write: (key, value) => file.change((entries) => ({ ...entries, [key]: value })),
    delete: (key) => file.change(({ [key]: _gone, ...others } = {}) => others),
  };
}
