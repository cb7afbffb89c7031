import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { SecureStore } from '#platform/secure-store.ts';
import { SqlCipherUnavailableException, type SqlEngine } from '#platform/sql-engine.ts';
import { loadOrCreateDatabaseKey, sqlCipherKeyPragma } from './database-key.ts';

interface DeviceDatabase extends SqlEngine {
  /** Undoes what a page left open when it went away. */
  rollBack(): Promise<void>;
}

/** The database of this device. It opens on the first call; a failed opening answers every call until it is closed. */
export function deviceDatabase(folder: string, secrets: SecureStore): DeviceDatabase {
  const opener = loadEngine();
  // Said once it is needed, so that a device without the engine still gets a page that says so.
  opener.catch(() => {});
  let engine: Promise<SqlEngine> | undefined;
  let closed: Promise<void> = Promise.resolve();
  return {
    async execute(calls, options) {
      engine ??= closed.then(() => open(folder, secrets, opener));
      return (await engine).execute(calls, options);
    },
    async rollBack() {
      // Mostly there is no transaction, and the engine says so.
      await engine?.then((opened) => opened.execute([{ sql: 'ROLLBACK' }])).catch(() => {});
    },
    close() {
      closed =
        engine?.then(
          (opened) => opened.close(),
          () => {},
        ) ?? closed;
      engine = undefined;
      return closed;
    },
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

async function open(folder: string, secrets: SecureStore, opener: Promise<Opener>): Promise<SqlEngine> {
  const openSqlCipher = await opener;
  const file = join(folder, 'app.db');
  const key = await loadOrCreateDatabaseKey(secrets, existsSync(file));
  return openSqlCipher({ file, keyStatement: sqlCipherKeyPragma(key) });
}
