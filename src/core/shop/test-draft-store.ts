import type { Reader } from '#core/db/database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { Seal } from '#core/files/seal.ts';
import { memoryFileStore } from '#platform/file-store.ts';
import { memoryPreferencesStore } from '#platform/preferences-store.ts';
import { memorySecureStore } from '#platform/secure-store.ts';
import { draftStore } from './draft-store.ts';

type Format<T extends object> = Parameters<typeof draftStore<T>>[2];

/** A device with a draft on it, for tests. `start` returns the store as the app sees it after a start. */
export function testDraftStore<T extends object>(format: Format<T>, read: Reader = testDatabase()) {
  const preferences = memoryPreferencesStore();
  const files = memoryFileStore();
  const secrets = memorySecureStore();
  const start = () => draftStore({ read, preferences, files, seal: new Seal(secrets) }, 'draft', format);
  return { preferences, files, start };
}
