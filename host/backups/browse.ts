/*
 * Answers one step of choosing a folder: an absolute path gives its subfolders and the way up, any
 * other text the places to start from. Starting places that cannot be read are left out, whereas
 * an unreadable chosen folder rejects, so that the caller can report it. Nothing is remembered
 * between calls, as each folder carries the path to ask for next.
 */
import { readdir, stat } from 'node:fs/promises';
import { homedir, userInfo } from 'node:os';
import { basename, dirname, isAbsolute, join, resolve } from 'node:path';
import type { FolderView } from '#platform/backup-folders.ts';

/** The folders inside a folder, or the places to start from. Drives come first, as a backup belongs on another one. */
export async function browse(path: string): Promise<FolderView> {
  if (!isAbsolute(path)) return { folders: [...(await drives()), ...(await ownFolders())] };
  const folder = resolve(path);
  // The parent of a root is the root itself, so "/" gets no parent, while "/media/usb" gets
  // "/media".
  const parent = dirname(folder);
  return { path: folder, ...(parent !== folder && { parent }), folders: await foldersIn(folder) };
}

async function foldersIn(folder: string): Promise<FolderView['folders']> {
  const entries = await readdir(folder, { withFileTypes: true });
  return entries
    .filter((entry) => entry.isDirectory() && !/^[.$]/.test(entry.name))
    .map(({ name }) => ({ name, path: join(folder, name) }))
    .sort((a, b) => a.name.localeCompare(b.name));
}

async function drives(): Promise<FolderView['folders']> {
  if (process.platform === 'win32') {
    // 65 is the code of "A", so the indexes 0 to 25 give A:\ to Z:\.
    const letters = Array.from({ length: 26 }, (_, index) => `${String.fromCharCode(65 + index)}:\\`);
    return existing(letters.map((path) => ({ name: path, path })));
  }
  const { username } = userInfo();
  const mounts =
    process.platform === 'darwin' ? ['/Volumes'] : [`/media/${username}`, `/run/media/${username}`, '/mnt'];
  return (await Promise.all(mounts.map((mount) => foldersIn(mount).catch(() => [])))).flat();
}

function ownFolders(): Promise<FolderView['folders']> {
  const home = homedir();
  const names = ['Desktop', 'Documents', 'Bureau'].map((name) => join(home, name));
  return existing([home, ...names].map((path) => ({ name: basename(path), path })));
}

/**
 * Keeps the order given, as the results are matched by index. A failing stat counts as no folder.
 */
async function existing(folders: FolderView['folders']): Promise<FolderView['folders']> {
  const found = await Promise.all(
    folders.map(({ path }) =>
      stat(path).then(
        (entry) => entry.isDirectory(),
        () => false,
      ),
    ),
  );
  return folders.filter((_, index) => found[index]);
}
