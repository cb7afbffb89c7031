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

// What the device offers, one provider each. The start of the app overrides them with the real ones; the stores
// work in memory without that, the engine has no stand-in because it must never be part of the app's bundle.

export const platformProvider = service('platform', (): Device['platform'] => 'web');

export const deviceInfoProvider = service('deviceInfo', (): DeviceInfo => ({}));

export const secureStoreProvider = service('secureStore', () => memorySecureStore());

export const preferencesStoreProvider = service('preferencesStore', () => memoryPreferencesStore());

export const fileStoreProvider = service('fileStore', () => memoryFileStore());

/** Where backups of the shop are kept on this device. */
export const backupFoldersProvider = service('backupFolders', () => memoryBackupFolders());

/** By connection; one that the device lacks is absent. */
export const printerSocketsProvider = service('printerSockets', (): PrinterSockets => ({}));

/** Opens the system's print dialog; false when it is known that somebody changed their mind. */
export const printPagesProvider = service('printPages', () => printPages);

/** The same for a PDF file that was made elsewhere. */
export const printPdfProvider = service('printPdf', () => printPdf);

/** Absent where the device has none. */
export const biometricsProvider = service('biometrics', (): Biometrics | undefined => undefined);

export const connectivityProvider = service('connectivity', () =>
  typeof window === 'undefined' ? memoryConnectivity() : browserConnectivity(),
);

export const desktopWindowProvider = service('desktopWindow', () =>
  typeof window === 'undefined' ? memoryWindow() : browserWindow(),
);

/** Absent where the app ends with its window. */
export const trayProvider = service('tray', (): Tray | undefined => undefined);

/** Absent where no messages reach an app that is asleep: on desktops and in browsers. */
export const pushMessagingProvider = service('pushMessaging', (): PushMessaging | undefined => undefined);

/** Absent where nothing can be shown beside the app. */
export const toasterProvider = service('toaster', browserToaster);

/** Opens an address outside the app, in whatever program is meant for it. False when there is none. */
export const openUrlProvider = service('openUrl', () => openUrl);

/** Puts a text on the clipboard. */
export const copyTextProvider = service(
  'copyText',
  () => (text: string) => navigator.clipboard.writeText(text),
);

/** Hands a file that the app made to the user. */
export const deliverFileProvider = service('deliverFile', () => deliverFile);

export const sqlEngineProvider = service('sqlEngine', (): SqlEngine => {
  throw new Error('No database engine on this device: override sqlEngineProvider');
});
