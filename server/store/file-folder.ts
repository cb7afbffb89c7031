import { randomBytes, randomUUID } from 'node:crypto';
import { mkdir, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import type { FileStore } from '#platform/file-store.ts';
import { replaceFile } from '../../host/data-folder.ts';

/** Stores the files that devices upload. */
export type UploadedFiles = Pick<FileStore, 'read' | 'write' | 'delete'>;

export async function openFileFolder(folder: string): Promise<UploadedFiles> {
  await mkdir(folder, { recursive: true, mode: 0o700 });
  return {
    read: (name) => readIfThere(join(folder, name)),
    write: (name, bytes) => replaceFile(join(folder, name), join(folder, randomUUID()), bytes),
    delete: (name) => rm(join(folder, name), { force: true, recursive: true }),
  };
}

/** The key that encrypts what must stay secret even if somebody copies the database. */
export async function readOrMakeKey(path: string): Promise<Uint8Array> {
  const stored = await readIfThere(path);
  if (stored) return stored;
  const key = randomBytes(32);
  await replaceFile(path, `${path}.${randomUUID()}`, key);
  return key;
}

async function readIfThere(path: string): Promise<Uint8Array | undefined> {
  try {
    return await readFile(path);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return undefined;
    throw error;
  }
}
