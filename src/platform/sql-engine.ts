export type SqlValue = string | number | boolean | null;

/** A statement with its values, or with several sets of values to run it with, one after another. */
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
 * The device's one encrypted database, reached by SQL. It opens itself on the first call, and a failed opening
 * answers every later call with the same error until the app restarts.
 */
export interface SqlEngine {
  /** Runs the calls in order and in one trip. The first that fails ends it; `atomic` then undoes them all. */
  execute(calls: readonly SqlCall[], options?: { atomic?: boolean }): Promise<SqlResult[]>;
  /** The rows as they are now, to be read at leisure while others write. One at a time; `close` ends it. */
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

/** The database refused a statement: a broken constraint, a syntax error. What undoes a whole transaction is no `SqlError`. */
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

/** What keeps the key, such as the keyring of a desktop, does not give it now. */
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
