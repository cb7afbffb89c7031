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

// What the page and its host say to each other. Calls are numbered and travel as JSON over one socket; number 0 is
// the host's word that this page has the device, with what it runs on. Files and what is printed go over HTTP.

/** What the page can ask of the host. */
export interface HostCalls {
  execute(calls: readonly PackedCall[], atomic: boolean): Promise<SqlResult[]>;
  /** Ends the one before, which a page may have left open. */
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

/** What the page must know of its device before it shows anything of the shop. */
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
/** Names the page that asks, where only the one that has the device may. */
export const pageHeader = 'x-page';
/** Shows that a page was opened by whoever runs the host. */
export const secretHeader = 'x-secret';
/** The element that holds the secret, in a page that is opened by an address that lets in. */
export const secretElementId = 'secret';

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

/** The error as the host threw it, of the same class where the page can tell it apart. */
export function unpackError({ code, message }: PackedError): Error {
  return Object.hasOwn(errors, code) ? errors[code]!(message) : new Error(message);
}
