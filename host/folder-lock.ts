import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';

/** The programs that lock a data folder. One of each can use it at a time. */
type Program = 'host' | 'shop-server';

/** Another process uses the folder. `address` is where it can be reached, if it has said so. */
export class AlreadyRunningError extends Error {
  override name = 'AlreadyRunningError';
  readonly address: string | undefined;

  constructor(address: string | undefined) {
    super('Tolvanix is already running');
    this.address = address;
  }
}

/**
 * Locks the folder for this process. It uses SQLite for a lock of the operating system, which ends with the process, even
 * after a crash.
 */
export async function lockFolder(folder: string, program: Program): Promise<() => void> {
  const { Database } = await import('@signalapp/sqlcipher').catch(() => ({ Database: undefined }));
  // Without the engine there is no database to protect. The page reports that.
  if (!Database) return () => {};
  const lock = new Database(join(folder, `${program}.lock`));
  try {
    // In memory, as a full disk would have no room for a journal.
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
 * Writes down the address, including the host's secret, where only the same user's next start can read it. If the disk is
 * full, the program starts without that.
 */
export async function leaveAddress(folder: string, program: Program, address: string): Promise<void> {
  await writeFile(addressFile(folder, program), address, { mode: 0o600 }).catch(() => {});
}

function addressFile(folder: string, program: Program): string {
  return join(folder, `${program}.address`);
}
