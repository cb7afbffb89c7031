import { randomUUID } from 'node:crypto';
import { mkdir, open, rename, rm, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { dirname, join } from 'node:path';
import { lockFolder } from './folder-lock.ts';

/** The folder for all of the app's data on this machine. */
export function usualDataFolder({ platform, env } = process): string {
  if (platform === 'win32' && env.LOCALAPPDATA) return join(env.LOCALAPPDATA, 'Tolvanix');
  if (platform === 'darwin') return join(homedir(), 'Library/Application Support/Tolvanix');
  return join(env.XDG_DATA_HOME || join(homedir(), '.local/share'), 'tolvanix');
}

type FileContent = string | Uint8Array | AsyncIterable<Uint8Array>;

/** The app's data folder, which one host at a time can use. */
export interface DataFolder {
  readonly path: string;
  /** Replaces a whole file. Whatever happens meanwhile, either the old or the new one is there. */
  replace(name: string, content: FileContent): Promise<void>;
  release(): void;
}

/** Throws an `AlreadyRunningError` if another host uses the folder. */
export async function openDataFolder(path: string): Promise<DataFolder> {
  await mkdir(path, { recursive: true, mode: 0o700 });
  const release = await lockFolder(path, 'host');
  return { path, release, replace: await replacerIn(path) };
}

/**
 * Replaces files of a folder that no other process writes to. Half-written ones are kept apart from the others, so that what a
 * crash left behind can be deleted here.
 */
export async function replacerIn(path: string): Promise<DataFolder['replace']> {
  const unfinished = join(path, 'unfinished.tmp');
  await rm(unfinished, { recursive: true, force: true });
  await mkdir(unfinished, { recursive: true, mode: 0o700 });
  return (name, content) => replaceFile(join(path, name), join(unfinished, randomUUID()), content);
}

/** Writes a draft first, which must be on the same disk, and then renames it. */
export async function replaceFile(target: string, draft: string, content: FileContent): Promise<void> {
  try {
    await writeThrough(draft, content);
    await mkdir(dirname(target), { recursive: true });
    await renameOver(draft, target);
  } catch (error) {
    await rm(draft, { force: true });
    throw error;
  }
  await syncFolder(dirname(target));
}

export async function writeThrough(path: string, content: FileContent): Promise<void> {
  const file = await open(path, 'wx', 0o600);
  try {
    await writeFile(file, content);
    await file.sync();
  } finally {
    await file.close();
  }
}

export function renameOver(from: string, to: string): Promise<void> {
  return unlessHeld(() => rename(from, to));
}

/** Tries again on Windows, where a virus scanner may hold a file for a moment. */
export async function unlessHeld<T>(work: () => Promise<T>): Promise<T> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await work();
    } catch (error) {
      const held =
        process.platform === 'win32' &&
        /^(EPERM|EACCES|EBUSY)$/.test((error as NodeJS.ErrnoException).code ?? '');
      if (!held || attempt === 10) throw error;
      await new Promise((resolve) => setTimeout(resolve, 20 * attempt));
    }
  }
}

/** Makes a new file name survive a power cut. Windows does that by itself, and cannot open folders. */
export async function syncFolder(path: string): Promise<void> {
  if (process.platform === 'win32') return;
  const folder = await open(path);
  try {
    await folder.sync();
  } finally {
    await folder.close();
  }
}
