import { service } from '#core/providers/index.ts';
import { memoryBackupFolders } from '#platform/backup-folders.ts';
import type { Biometrics } from '#platform/biometrics.ts';
import { browserConnectivity, memoryConnectivity } from '#platform/connectivity.ts';
import { deliverFile } from '#platform/deliver-file.ts';
import { browserWindow, memoryWindow } from '#platform/desktop-window.ts';
import type { Device, DeviceInfo, PrinterSockets } from '#platform/device.ts';
import { memoryFileStore } from '#platform/file-store.ts';
import { openUrl } from '#platform/open-url.ts';
import { memoryPreferencesStore } from '#platform/preferences-store.ts';
import { printPages } from '#platform/print-pages.ts';
import { printPdf } from '#platform/print-pdf.ts';
import type { PushMessaging } from '#platform/push-messaging.ts';
import { memorySecureStore } from '#platform/secure-store.ts';
import type { SqlEngine } from '#platform/sql-engine.ts';
import { browserToaster } from '#platform/toaster.ts';
import type { Tray } from '#platform/tray.ts';

// What the device can do, one provider for each capability. The app overrides them when it starts. Without that, stores work
// in memory. Only the database has no stand-in, as that must never get into the app's bundle.

export const platformProvider = service('platform', (): Device['platform'] => 'web');

export const deviceInfoProvider = service('deviceInfo', (): DeviceInfo => ({}));

export const secureStoreProvider = service('secureStore', () => memorySecureStore());

export type PageStorage = Pick<Storage, 'getItem' | 'setItem' | 'removeItem'>;

/** What a reload of the page finds again even if the disk is full. Nothing secret belongs here. */
export const pageStorageProvider = service('pageStorage', (): PageStorage => {
  if (typeof window !== 'undefined') return window.localStorage;
  const entries = new Map<string, string>();
  return {
    getItem: (key) => entries.get(key) ?? null,
    setItem: (key, value) => void entries.set(key, value),
    removeItem: (key) => void entries.delete(key),
  };
});

export const preferencesStoreProvider = service('preferencesStore', () => memoryPreferencesStore());

export const fileStoreProvider = service('fileStore', () => memoryFileStore());

/** Where backups of the shop are kept on this device. */
export const backupFoldersProvider = service('backupFolders', () => memoryBackupFolders());

/** By type of connection, as far as the device has it. */
export const printerSocketsProvider = service('printerSockets', (): PrinterSockets => ({}));

/** Opens the system's print dialog. False if the user is known to have cancelled. */
export const printPagesProvider = service('printPages', () => printPages);

/** The same for a finished PDF file. */
export const printPdfProvider = service('printPdf', () => printPdf);

/** Undefined if the device has none. */
export const biometricsProvider = service('biometrics', (): Biometrics | undefined => undefined);

export const connectivityProvider = service('connectivity', () =>
  typeof window === 'undefined' ? memoryConnectivity() : browserConnectivity(),
);

export const desktopWindowProvider = service('desktopWindow', () =>
  typeof window === 'undefined' ? memoryWindow() : browserWindow(),
);

/** Undefined if closing the window ends the app. */
export const trayProvider = service('tray', (): Tray | undefined => undefined);

/** Undefined on desktops and in browsers, where messages cannot reach an app that is asleep. */
export const pushMessagingProvider = service('pushMessaging', (): PushMessaging | undefined => undefined);

/** Undefined if nothing can be shown outside the app's window. */
export const toasterProvider = service('toaster', browserToaster);

/** Opens an address in another program, such as the browser or the phone. False if there is none for it. */
export const openUrlProvider = service('openUrl', () => openUrl);

/** Puts a text on the clipboard. */
export const copyTextProvider = service(
  'copyText',
  () => (text: string) => navigator.clipboard.writeText(text),
);

/** Gives the user a file that the app made. */
export const deliverFileProvider = service('deliverFile', () => deliverFile);

export const sqlEngineProvider = service('sqlEngine', (): SqlEngine => {
  throw new Error('No database engine on this device: override sqlEngineProvider');
});
