import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

/** Another host already runs on this data folder, at this address if it has said so. */
export class HostRunningError extends Error {
  override name = 'HostRunningError';
  readonly address: string | undefined;

  constructor(address: string | undefined) {
    super('Tolvanix is already running');
    this.address = address;
  }
}

const addressFile = 'host.address';

/**
 * Takes the folder for this process. The lock is one of the operating system's, held through SQLite, so it ends with
 * the process however that ends.
 */
export async function lockFolder(folder: string): Promise<() => void> {
  const { Database } = await import('@signalapp/sqlcipher').catch(() => ({ Database: undefined }));
  // Without the engine there is no database to protect; the page will say so.
  if (!Database) return () => {};
  const lock = new Database(join(folder, 'host.lock'));
  try {
    lock.exec('BEGIN EXCLUSIVE');
  } catch {
    lock.close();
    throw new HostRunningError(await readFile(join(folder, addressFile), 'utf8').catch(() => undefined));
  }
  await rm(join(folder, addressFile), { force: true });
  return () => lock.close();
}

/** Leaves the address, and with it the secret, where only the same user's next start finds it. */
export function leaveAddress(folder: string, address: string): Promise<void> {
  return writeFile(join(folder, addressFile), address, { mode: 0o600 });
}
