import { mkdir, rm, rmdir, writeFile } from 'node:fs/promises';
import { homedir } from 'node:os';
import { join } from 'node:path';

/**
 * Leaves a page that only this user can read, and that leads on to an address which nobody else may know. Returns its path,
 * for a command line.
 */
export async function leaveWayIn(address: string, home = homedir()): Promise<string> {
  const folder = folderIn(home);
  // A start that was killed may have left one.
  await rm(folder, { recursive: true, force: true });
  await mkdir(folder, { mode: 0o700 });
  const file = join(folder, nameFor(address));
  const page = `<!doctype html>
<meta charset="utf-8">
<meta http-equiv="refresh" content="0; url=${address}">
<title>Tolvanix</title>
<a href="${address}">Tolvanix</a>
`;
  await writeFile(file, page, { mode: 0o600, flag: 'wx' });
  return file;
}

export async function removeWayIn(address: string, home = homedir()): Promise<void> {
  await rm(join(folderIn(home), nameFor(address)), { force: true });
  // Unless another host has left its own there.
  await rmdir(folderIn(home)).catch(() => {});
}

/** Neither hidden nor outside of the home folder: browsers that come as a snap can read nothing else. */
const folderIn = (home: string) => join(home, 'tolvanix-start');

const nameFor = (address: string) => `${new URL(address).port}.html`;
