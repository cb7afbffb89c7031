import type { BackupFolders } from './backup-folders.ts';
import type { FileStore } from './file-store.ts';
import type { PreferencesStore } from './preferences-store.ts';
import type { PrinterSocket } from './printer-socket.ts';
import type { SecureStore } from './secure-store.ts';
import type { SqlEngine } from './sql-engine.ts';

/** The name of the machine, and its system. */
export interface DeviceInfo {
  readonly name?: string;
  readonly model?: string;
  readonly osVersion?: string;
}

/** The connections to printers that take commands. */
export type PrinterSockets = Partial<
  Record<'network' | 'bluetooth' | 'usb' | 'windowsSpooler', PrinterSocket>
>;

/** The device that the app runs on, one property for each capability. Missing ones are undefined. */
export interface Device {
  readonly platform: 'android' | 'windows' | 'web';
  readonly info: DeviceInfo;
  /** The address of the shop's server, if it differs from the one that the app was built with. */
  readonly shopServer?: string | undefined;
  readonly sql: SqlEngine;
  readonly secureStore: SecureStore;
  readonly preferences: PreferencesStore;
  readonly files: FileStore;
  readonly backups: BackupFolders;
  readonly printers: PrinterSockets;
}
