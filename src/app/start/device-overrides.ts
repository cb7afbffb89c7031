/*
 * Hands the parts of a connected device to the app as provider overrides, so that other code asks
 * a provider and need not know the device. startApp puts them into the container before anything
 * is read from it.
 */
import { apiBaseUrlProvider } from '#core/api/api-client-provider.ts';
import {
  backupFoldersProvider,
  deviceInfoProvider,
  fileStoreProvider,
  platformProvider,
  preferencesStoreProvider,
  printerSocketsProvider,
  secureStoreProvider,
  sqlEngineProvider,
} from '#core/device/capabilities.ts';
import { type Override, override } from '#core/providers/index.ts';
import type { Device } from '#platform/device.ts';

/** Provides the capabilities of this device to the app. */
export function deviceOverrides(device: Device): Override[] {
  // Taken out as a constant, so that TypeScript still knows inside the callback below that it is
  // set. Without a shop server the list has no entry for it, and apiBaseUrlProvider keeps its own
  // value instead of becoming undefined.
  const { shopServer } = device;
  return [
    ...(shopServer ? [override(apiBaseUrlProvider, () => shopServer)] : []),
    override(platformProvider, () => device.platform),
    override(deviceInfoProvider, () => device.info),
    override(sqlEngineProvider, () => device.sql),
    override(secureStoreProvider, () => device.secureStore),
    override(preferencesStoreProvider, () => device.preferences),
    override(fileStoreProvider, () => device.files),
    override(backupFoldersProvider, () => device.backups),
    override(printerSocketsProvider, () => device.printers),
  ];
}
