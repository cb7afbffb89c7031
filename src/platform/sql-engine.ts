export type SqlValue = string | number | boolean | null;

/** A statement with its values, or with several sets of values, for each of which it runs. */
export interface SqlCall {
  readonly sql: string;
  readonly values?: readonly SqlValue[];
  readonly runs?: readonly (readonly SqlValue[])[];
}

export interface SqlResult {
  readonly columns: readonly string[];
  readonly rows: readonly (readonly SqlValue[])[];
  /** How many rows the call inserted, updated or deleted. */
  readonly changes: number;
}

/**
 * The device's encrypted database. It opens with the first call. If that fails, all later calls fail with the same error until
 * the app is restarted.
 */
export interface SqlEngine {
  /**
   * Runs the calls in order, all in one message to the engine. After a failure, the rest is skipped; with `atomic`, all of
   * them are undone.
   */
  execute(calls: readonly SqlCall[], options?: { atomic?: boolean }): Promise<SqlResult[]>;
  /** The rows as they are now, for reading while others write. One at a time; `close` ends it. */
  openSnapshot(): Promise<SqlSnapshot>;
  close(): Promise<void>;
}

export interface SqlSnapshot {
  read(calls: readonly SqlCall[]): Promise<SqlResult[]>;
  close(): Promise<void>;
}

export function beginsTransaction(calls: readonly SqlCall[]): boolean {
  return calls.some(({ sql }) => /^\s*BEGIN\b/i.test(sql));
}

export function endsTransaction(calls: readonly SqlCall[]): boolean {
  return calls.some(({ sql }) => /^\s*(COMMIT|END|ROLLBACK)\b(?!.*\bTO\b)/i.test(sql));
}

/**
 * The database refused a statement, for instance for a broken constraint or a syntax error. Errors that undo the whole
 * transaction are of another class.
 */
export class SqlError extends Error {
  override name = 'SqlError';
}

export class DatabaseKeyLostException extends Error {
  override name = 'DatabaseKeyLostException';
  constructor() {
    super('the database exists but its key is missing');
  }
}

export class DatabaseKeyCorruptedException extends Error {
  override name = 'DatabaseKeyCorruptedException';
  constructor() {
    super('the stored database key is malformed');
  }
}

/** The key is stored somewhere that does not give it out now, such as a locked desktop keyring. */
export class KeyOutOfReachException extends Error {
  override name = 'KeyOutOfReachException';
  constructor() {
    super('the keyring is locked, or does not answer');
  }
}

export class SqlCipherUnavailableException extends Error {
  override name = 'SqlCipherUnavailableException';
  constructor() {
    super('SQLite is not SQLCipher (the engine comes from the package @signalapp/sqlcipher)');
  }
}
