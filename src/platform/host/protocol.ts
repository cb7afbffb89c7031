import type { Device } from '../device.ts';
import {
  DatabaseKeyCorruptedException,
  DatabaseKeyLostException,
  KeyOutOfReachException,
  type SqlCall,
  SqlCipherUnavailableException,
  SqlError,
  type SqlResult,
} from '../sql-engine.ts';
import type { PackedCall } from './packed-call.ts';

// The protocol between the page and its host. Calls are numbered, and sent as JSON over one socket. With message 0 the host
// says that the page has the device, and describes it. Files and print jobs use HTTP.

/** The calls that the page can make. */
export interface HostCalls {
  execute(calls: readonly PackedCall[], atomic: boolean): Promise<SqlResult[]>;
  /** Replaces an earlier snapshot, which a page may have left open. */
  openSnapshot(): Promise<void>;
  readSnapshot(calls: readonly SqlCall[]): Promise<SqlResult[]>;
  closeSnapshot(): Promise<void>;
  closeDatabase(): Promise<void>;
  readSecret(key: string): Promise<string | undefined>;
  writeSecret(key: string, value: string): Promise<void>;
  deleteSecret(key: string): Promise<void>;
  writePreference(key: string, value: string): Promise<void>;
  deletePreference(key: string): Promise<void>;
}

export interface Call {
  readonly id: number;
  readonly name: keyof HostCalls;
  readonly args: readonly unknown[];
}

export interface Answer {
  readonly id: number;
  readonly result?: unknown;
  readonly error?: PackedError;
}

/** What the page needs to know about its device before it shows anything. */
export interface DeviceFacts {
  readonly platform: Device['platform'];
  readonly info: Device['info'];
  readonly preferences: Readonly<Record<string, string>>;
  readonly shopServer?: string | undefined;
}

export const devicePath = '/device';
export const filesPath = '/files';
export const backupsPath = '/backups';
export const printersPath = '/printers';
/** Identifies the page, for requests that only the page with the device may make. */
export const pageHeader = 'x-page';
/** Proves that the page was opened by the person who runs the host. */
export const secretHeader = 'x-secret';
/** The id of the element that holds the secret, in a page that was opened by the host's own address. */
export const secretElementId = 'secret';

/** The host asks the page that has the device whether it is there, as another one wants it. The page answers the same. */
export const presence = JSON.stringify('there');

/** Why the host closes the socket of a page. */
export const closeCodes = { openElsewhere: 4001, takenOver: 4002, locked: 4003 } as const;

interface PackedError {
  readonly code: string;
  readonly message: string;
}

const errors: Readonly<Record<string, (message: string) => Error>> = {
  SqlError: (message) => new SqlError(message),
  DatabaseKeyLostException: () => new DatabaseKeyLostException(),
  DatabaseKeyCorruptedException: () => new DatabaseKeyCorruptedException(),
  KeyOutOfReachException: () => new KeyOutOfReachException(),
  SqlCipherUnavailableException: () => new SqlCipherUnavailableException(),
};

export function packError(error: unknown): PackedError {
  return error instanceof Error
    ? { code: error.name, message: error.message }
    : { code: 'Error', message: String(error) };
}

/** Rebuilds the host's error, with the same class if the page knows it. */
export function unpackError({ code, message }: PackedError): Error {
  return Object.hasOwn(errors, code) ? errors[code]!(message) : new Error(message);
}
