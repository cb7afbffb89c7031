/*
 * Erases a shop twice, first with file deletion failing and then with it working again. The failed
 * run must leave both the request for the wipe and the owner of the data in place, so that the
 * erase is still asked for and still knows its shop.
 */
import { expect, it } from 'vitest';
import {
  localBackupSettingsProvider,
  saveLocalBackupSettings,
} from '#core/backup/automatic/backup-settings.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { fileStoreProvider, preferencesStoreProvider } from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { claimLocalData, localDataOwner } from '#core/sync/local-shop-data.ts';
import { eraseDevice } from './erase-device.ts';
import { localWipeProvider, requestWipe } from './local-wipe.ts';
import { sessionStoresProvider } from './session-stores.ts';

it('erases a shop from the device, and stays asked for until that is done', async () => {
  const database = testDatabase();
  const container = new Container([override(appDatabaseProvider, () => database)]);
  const files = container.read(fileStoreProvider);
  const preferences = container.read(preferencesStoreProvider);
  await claimLocalData(database, 'shop');
  await files.write('attachments/shop/photo.full', new Uint8Array(1));
  await files.write('drafts/cases.intake_draft.shop.amel/photo', new Uint8Array(1));
  await preferences.write('cases.intake_draft.shop.amel', '{"phone":"+213555123456"}');
  // The language belongs to the device and not to a shop, so this is the one key that has to
  // survive.
  await preferences.write('app.locale', 'ar');
  await saveLocalBackupSettings(container, { autoEnabled: true, folder: '/media/usb' });
  await requestWipe(container, 'device_revoked');

  // Files go before the rows, so this stops the erase at its first deletion.
  const remove = files.delete;
  files.delete = async () => {
    throw new Error('The disk is gone');
  };
  await expect(eraseDevice(container)).rejects.toThrow('disk');
  expect(container.read(localWipeProvider).reason).toBe('device_revoked');
  expect(await localDataOwner(database)).toBe('shop');
  files.delete = remove;

  await eraseDevice(container);
  // Nobody is signed in here, so eraseDevice does not claim the emptied database again and it
  // stays without an owner.
  expect(await localDataOwner(database)).toBeUndefined();
  expect([...(await files.list('attachments')), ...(await files.list('drafts'))]).toEqual([]);
  expect(preferences.keys()).toEqual(['app.locale']);
  expect(container.read(localBackupSettingsProvider)).toMatchObject({
    autoEnabled: false,
    folder: undefined,
  });
  expect(container.read(localWipeProvider)).toEqual({ done: true });
  // Looked up in the store as well, because eraseDevice clears the stored request and the state in
  // separate steps.
  expect(await container.read(sessionStoresProvider).readWipe()).toBeUndefined();
});
