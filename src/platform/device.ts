import type { BackupFolders } from './backup-folders.ts';
import type { FileStore } from './file-store.ts';
import type { PreferencesStore } from './preferences-store.ts';
import type { PrinterSocket } from './printer-socket.ts';
import type { SecureStore } from './secure-store.ts';
import type { SqlEngine } from './sql-engine.ts';

/** What the machine is called and what it runs. */
export interface DeviceInfo {
  readonly name?: string;
  readonly model?: string;
  readonly osVersion?: string;
}

/** The ways in which a device reaches printers that take commands. */
export type PrinterSockets = Partial<
  Record<'network' | 'bluetooth' | 'usb' | 'windowsSpooler', PrinterSocket>
>;

/** What the app is running on, as one capability each. A capability that a device lacks is absent. */
export interface Device {
  readonly platform: 'android' | 'windows' | 'web';
  readonly info: DeviceInfo;
  /** The address of the shop's server, where it is another than the app was built for. */
  readonly shopServer?: string | undefined;
  readonly sql: SqlEngine;
  readonly secureStore: SecureStore;
  readonly preferences: PreferencesStore;
  readonly files: FileStore;
  readonly backups: BackupFolders;
  readonly printers: PrinterSockets;
}
