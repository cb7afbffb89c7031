import { existsSync, statSync } from 'node:fs';
import { join } from 'node:path';
import type { SecureStore } from '#platform/secure-store.ts';
import { SqlCipherUnavailableException, type SqlEngine } from '#platform/sql-engine.ts';
import { loadOrCreateDatabaseKey, sqlCipherKeyPragma } from './database-key.ts';

interface DeviceDatabase extends SqlEngine {
  /** Undoes a transaction that a page left open. */
  rollBack(): Promise<void>;
  /**
   * Opens the database for another page, while that draws its first screen. If it is open, it stays so: to read the app's
   * statements anew takes longer than to run them.
   */
  open(): Promise<void>;
}

/**
 * The database of this device. It opens with the first call at the latest. If that fails, every call fails with the same error
 * until it is closed.
 */
export function deviceDatabase(
  folder: string,
  secrets: SecureStore,
  memorySecurity: boolean,
): DeviceDatabase {
  const opener = loadEngine();
  // The error is reported with the first call, so that a device without the engine still gets a page that can say so.
  opener.catch(() => {});
  const file = join(folder, 'app.db');
  let engine: Promise<SqlEngine> | undefined;
  /** Which file is open: one that was deleted or replaced since would take all further work with it. */
  let inode: number | undefined;
  let closed: Promise<void> = Promise.resolve();

  function opened(): Promise<SqlEngine> {
    engine ??= closed.then(async () => {
      const opened = await open(file, secrets, opener, memorySecurity);
      inode = inodeOf(file);
      return opened;
    });
    return engine;
  }

  function close(): Promise<void> {
    closed =
      engine?.then(
        (opened) => opened.close(),
        () => {},
      ) ?? closed;
    engine = undefined;
    return closed;
  }

  return {
    execute: async (calls, options) => (await opened()).execute(calls, options),
    openSnapshot: async () => (await opened()).openSnapshot(),
    async open() {
      await engine?.then(() => (inodeOf(file) === inode ? undefined : close()), close);
      await opened().catch(() => {});
    },
    async rollBack() {
      // Usually there is no open transaction, and the engine reports an error.
      await engine?.then((opened) => opened.execute([{ sql: 'ROLLBACK' }])).catch(() => {});
    },
    close,
  };
}

const inodeOf = (file: string) => statSync(file, { throwIfNoEntry: false })?.ino;

type Opener = typeof import('#platform/node/sqlcipher-engine.ts').openSqlCipher;

async function loadEngine(): Promise<Opener> {
  try {
    return (await import('#platform/node/sqlcipher-engine.ts')).openSqlCipher;
  } catch {
    throw new SqlCipherUnavailableException();
  }
}

async function open(
  file: string,
  secrets: SecureStore,
  opener: Promise<Opener>,
  memorySecurity: boolean,
): Promise<SqlEngine> {
  const openSqlCipher = await opener;
  const key = await loadOrCreateDatabaseKey(secrets, existsSync(file));
  return openSqlCipher({ file, keyStatement: sqlCipherKeyPragma(key), memorySecurity });
}
