/*
 * Carries out the page's calls on the database, the secrets and the preferences. SQL passes
 * checkOwnDataOnly before it reaches the engine, and the key of a secret passes own, which refuses
 * the entry of the database key. The calls share one variable for the open snapshot: openSnapshot
 * sets it, readSnapshot needs it, and closing clears it.
 */
import { unpackCall } from '#platform/host/packed-call.ts';
import type { HostCalls } from '#platform/host/protocol.ts';
import type { SecureStore } from '#platform/secure-store.ts';
import { type SqlEngine, SqlError, type SqlSnapshot } from '#platform/sql-engine.ts';
import { databaseKeyEntry } from './database-key.ts';
import { checkOwnDataOnly } from './own-data-only.ts';
import type { Preferences } from './preferences.ts';

interface Services {
  readonly database: SqlEngine;
  readonly secrets: SecureStore;
  readonly preferences: Preferences;
}

/** The calls that the page may make. It can read all its secrets and rows, but not the key of the database. */
export function hostCalls({ database, secrets, preferences }: Services): HostCalls {
  /** A promise, as the page may close while the snapshot is being opened. */
  let snapshot: Promise<SqlSnapshot> | undefined;
  const closeSnapshot = async () => {
    // Cleared before the first await, so that a second close meanwhile finds nothing and does not
    // close the same snapshot again.
    const last = snapshot;
    snapshot = undefined;
    // A snapshot that failed to open counts as none here. Its error has already reached the caller
    // of openSnapshot.
    await (await last?.catch(() => undefined))?.close();
  };
  const own = (key: string): string => {
    if (key === databaseKeyEntry) throw new Error('The page does not handle the key of the database');
    return key;
  };
  return {
    async execute(calls, atomic) {
      checkOwnDataOnly(calls);
      return database.execute(calls.map(unpackCall), { atomic });
    },
    async openSnapshot() {
      await closeSnapshot();
      snapshot = database.openSnapshot();
      await snapshot;
    },
    async readSnapshot(calls) {
      checkOwnDataOnly(calls);
      if (!snapshot) throw new SqlError('No snapshot is open');
      return (await snapshot).read(calls);
    },
    closeSnapshot,
    async closeDatabase() {
      await closeSnapshot();
      await database.close();
    },
    // In an async function, the error that own throws becomes a rejected promise, like the other
    // failures of a call.
    readSecret: async (key) => secrets.read(own(key)),
    writeSecret: async (key, value) => secrets.write(own(key), value),
    deleteSecret: async (key) => secrets.delete(own(key)),
    writePreference: preferences.write,
    deletePreference: preferences.delete,
  };
}
