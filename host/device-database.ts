import { existsSync } from 'node:fs';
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
  let engine: Promise<SqlEngine> | undefined;
  let closed: Promise<void> = Promise.resolve();

  function opened(): Promise<SqlEngine> {
    engine ??= closed.then(() => open(folder, secrets, opener, memorySecurity));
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
      await engine?.catch(close);
      await opened().catch(() => {});
    },
    async rollBack() {
      // Usually there is no open transaction, and the engine reports an error.
      await engine?.then((opened) => opened.execute([{ sql: 'ROLLBACK' }])).catch(() => {});
    },
    close,
  };
}

type Opener = typeof import('#platform/node/sqlcipher-engine.ts').openSqlCipher;

async function loadEngine(): Promise<Opener> {
  try {
    return (await import('#platform/node/sqlcipher-engine.ts')).openSqlCipher;
  } catch {
    throw new SqlCipherUnavailableException();
  }
}

async function open(
  folder: string,
  secrets: SecureStore,
  opener: Promise<Opener>,
  memorySecurity: boolean,
): Promise<SqlEngine> {
  const openSqlCipher = await opener;
  const file = join(folder, 'app.db');
  const key = await loadOrCreateDatabaseKey(secrets, existsSync(file));
  return openSqlCipher({ file, keyStatement: sqlCipherKeyPragma(key), memorySecurity });
}
