/*
 * Deletes a shop's files, then its preferences and backup password, then its rows, and only at the
 * end the stored request for the wipe. That order lets it be repeated: a failure among the files
 * or rows rejects while the request still stands, and the next call starts from the top.
 */
import { appDatabaseProvider } from '#core/db/app-database.ts';
import {
  fileStoreProvider,
  preferencesStoreProvider,
  secureStoreProvider,
} from '#core/device/capabilities.ts';
import type { Ref } from '#core/providers/index.ts';
import { draftFolder } from '#core/shop/draft-store.ts';
import { draftNames } from '#core/shop/member-draft-store.ts';
import { claimLocalData, eraseLocalData, localDataOwner } from '#core/sync/local-shop-data.ts';
import { deleteSnapshotFiles } from '#core/sync/snapshot/snapshot-files.ts';
import { localWipeProvider } from './local-wipe.ts';
import { currentSessionProvider } from './session.ts';
import { sessionStoresProvider } from './session-stores.ts';

/** Preferences that contain data of the shop or its customers. */
const shopPreferences = ['local_backup.', ...draftNames.map((name) => `${name}.`)];

/** Erases the shop from this device. If that fails, the app asks again. */
export async function eraseDevice(ref: Pick<Ref, 'read' | 'set'>): Promise<void> {
  const database = ref.read(appDatabaseProvider);
  const preferences = ref.read(preferencesStoreProvider);
  // Needed before the rows go, because the key of the backup password contains it. Without an
  // owner that deletion is skipped.
  const shop = await localDataOwner(database);
  await ref.read(fileStoreProvider).delete('attachments');
  await ref.read(fileStoreProvider).delete(draftFolder);
  await ref.read(fileStoreProvider).delete('shop_identity');
  await deleteSnapshotFiles(ref.read(fileStoreProvider));
  // A key that cannot be deleted does not keep the rows from being erased, whereas a failed file
  // deletion above ends the run.
  await Promise.allSettled([
    shop && ref.read(secureStoreProvider).delete(`tvx.local_backup.password.${shop}`),
    ...preferences
      .keys()
      .filter((key) => shopPreferences.some((start) => key.startsWith(start)))
      .map((key) => preferences.delete(key)),
  ]);
  // Last, because the rows tell which shop everything else belongs to.
  await database.transaction((tx) => eraseLocalData(tx));
  const session = ref.read(currentSessionProvider);
  if (session) await claimLocalData(database, session.tenant.id);
  // Comes before the state says done: if this write fails, the app goes on asking.
  await ref.read(sessionStoresProvider).writeWipe(undefined);
  ref.set(localWipeProvider, { done: true });
}
