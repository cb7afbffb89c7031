import { rename } from 'node:fs/promises';
import { join } from 'node:path';
import type { DataFolder } from './data-folder.ts';
import { JsonFile } from './json-file.ts';

const name = 'preferences.json';

type Entries = Readonly<Record<string, string>>;

export interface Preferences {
  all(): Promise<Entries>;
  write(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
}

/** Settings of this device that are not secret. An unreadable file is renamed, so that the app still starts. */
export async function openPreferences(folder: DataFolder): Promise<Preferences> {
  const file = new JsonFile<Entries>(folder, name);
  await file.read().catch(() => rename(join(folder.path, name), join(folder.path, `${name}.damaged`)));
  return {
    all: async () => (await file.read()) ?? {},
    write: (key, value) => file.change((entries) => ({ ...entries, [key]: value })),
    delete: (key) => file.change(({ [key]: _gone, ...others } = {}) => others),
  };
}
