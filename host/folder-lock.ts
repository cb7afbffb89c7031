import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

/** The programs of which one at a time may use a data folder. */
type Program = 'host' | 'shop-server';

/** The folder is in use by a program that already runs, at this address if it has said so. */
export class AlreadyRunningError extends Error {
  override name = 'AlreadyRunningError';
  readonly address: string | undefined;

  constructor(address: string | undefined) {
    super('Tolvanix is already running');
    this.address = address;
  }
}

/**
 * Takes the folder for this process. The lock is one of the operating system's, held through SQLite, so it ends with
 * the process however that ends.
 */
export async function lockFolder(folder: string, program: Program): Promise<() => void> {
  const { Database } = await import('@signalapp/sqlcipher').catch(() => ({ Database: undefined }));
  // Without the engine there is no database to protect; the page will say so.
  if (!Database) return () => {};
  const lock = new Database(join(folder, `${program}.lock`));
  try {
    // A journal on the disk would have no place on a full one.
    lock.exec('PRAGMA journal_mode = MEMORY; BEGIN EXCLUSIVE');
  } catch (error) {
    lock.close();
    if (!String(error).includes('SQLITE_BUSY')) throw new Error(`${program}.lock: ${error}`);
    throw new AlreadyRunningError(
      await readFile(addressFile(folder, program), 'utf8').catch(() => undefined),
    );
  }
  await rm(addressFile(folder, program), { force: true });
  return () => lock.close();
}

/**
 * Leaves the address, and with it the secret of the host, where only the same user's next start finds it. A full disk
 * must not keep the program from starting.
 */
export async function leaveAddress(folder: string, program: Program, address: string): Promise<void> {
  await writeFile(addressFile(folder, program), address, { mode: 0o600 }).catch(() => {});
}

function addressFile(folder: string, program: Program): string {
  return join(folder, `${program}.address`);
}
