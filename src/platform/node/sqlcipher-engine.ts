import { basename } from 'node:path';
import { Database, type Statement } from '@signalapp/sqlcipher';
import {
  beginsTransaction,
  endsTransaction,
  type SqlCall,
  SqlCipherUnavailableException,
  type SqlEngine,
  SqlError,
  type SqlResult,
  type SqlValue,
} from '../sql-engine.ts';

/** More than the app has different statements. Statements with lists of ids add some that are used only once. */
const STATEMENTS_KEPT = 400;

interface Options {
  /** A path, or ":memory:". */
  file: string;
  /** The whole `PRAGMA key = …` statement. Omitted for a database in memory. */
  keyStatement?: string;
  /**
   * Makes the engine wipe memory after use, which costs some speed. Tests turn it off: it would slow down every later database
   * of the process, as it cannot be switched off again.
   */
  memorySecurity?: boolean;
}

/** Opens the encrypted database in this process. Throws if the engine is missing or the key is wrong. */
export function openSqlCipher({ file, keyStatement, memorySecurity = true }: Options): SqlEngine {
  const database = new Database(file);
  try {
    if (keyStatement) unlock(database, keyStatement);
    if (memorySecurity) database.exec('PRAGMA cipher_memory_security = ON');
    database.exec('SELECT count(*) FROM sqlite_master');
    database.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL');
    // In KiB. A search through several years' rows fits into it, which would otherwise be decrypted again each time.
    database.exec('PRAGMA cache_size = -32000');
  } catch (error) {
    database.close();
    throw asSqlError(error, `${basename(file)}: `);
  }
  const statements = new Map<string, Statement>();
  /**
   * `open`, or the error with which the engine has undone the transaction, such as a full disk. The rest of it is then
   * refused, and not run separately.
   */
  let transaction: 'open' | Error | undefined;

  function prepare(sql: string): Statement {
    const known = statements.get(sql);
    if (known) {
      statements.delete(sql);
      statements.set(sql, known);
      return known;
    }
    const statement = database.prepare(sql, { persistent: true });
    statements.set(sql, statement);
    const [oldest] = statements;
    if (statements.size > STATEMENTS_KEPT && oldest) {
      statements.delete(oldest[0]);
      oldest[1].close();
    }
    return statement;
  }

  function call({ sql, values = [], runs = [values] }: SqlCall): SqlResult {
    const statement = prepare(sql);
    if (answersRows(sql)) {
      const rows = runs.flatMap((run) => statement.all(run.map(bound)));
      const columns = Object.keys(rows[0] ?? {});
      return { columns, rows: rows.map((row) => Object.values(row) as SqlValue[]), changes: 0 };
    }
    let changes = 0;
    for (const run of runs) changes += statement.run(run.map(bound)).changes;
    return { columns: [], rows: [], changes };
  }

  return {
    async execute(calls, { atomic = false } = {}) {
      const isEnd = endsTransaction(calls);
      if (transaction instanceof Error && !isEnd) throw transaction;
      if (isEnd) transaction = undefined;
      if (atomic) database.exec('SAVEPOINT batch');
      try {
        const results = calls.map(call);
        if (atomic) database.exec('RELEASE batch');
        if (beginsTransaction(calls)) transaction = 'open';
        return results;
      } catch (error) {
        if (atomic) undoBatch(database);
        if (transaction !== 'open' || isInTransaction(database)) throw asSqlError(error);
        transaction = new Error(`The transaction was undone: ${error}`);
        throw transaction;
      }
    },
    async openSnapshot() {
      // A database in memory has only one connection. Such databases are only used in tests.
      if (file === ':memory:') return { read: (calls) => this.execute(calls), close: async () => {} };
      const reader = openSqlCipher({ file, ...(keyStatement && { keyStatement }), memorySecurity });
      // The snapshot is fixed by the first row that is read.
      await reader.execute([
        { sql: 'PRAGMA query_only = ON' },
        { sql: 'BEGIN' },
        { sql: 'SELECT count(*) FROM sqlite_master' },
      ]);
      return { read: (calls) => reader.execute(calls), close: reader.close };
    },
    async close() {
      database.close();
    },
  };
}

function unlock(database: Database, keyStatement: string): void {
  try {
    database.exec(keyStatement);
  } catch {
    // Without the engine's message, which may repeat the statement and with it the key.
    throw new SqlError('the database key was refused');
  }
  const [version] = Object.values(database.pragma('cipher_version')[0] ?? {});
  if (!version) throw new SqlCipherUnavailableException();
}

function undoBatch(database: Database): void {
  try {
    database.exec('ROLLBACK TO batch; RELEASE batch');
  } catch {
    // After a full disk, the engine has already undone the transaction.
  }
}

/** SQLite has no other way to find out. */
function isInTransaction(database: Database): boolean {
  try {
    database.exec('BEGIN');
  } catch {
    return true;
  }
  database.exec('ROLLBACK');
  return false;
}

function answersRows(sql: string): boolean {
  return /^\s*(SELECT|PRAGMA|WITH|EXPLAIN)\b|\bRETURNING\b/i.test(sql);
}

/** The engine would store every number as a real, and does not accept booleans. */
function bound(value: SqlValue): string | number | null {
  if (typeof value === 'boolean') return BigInt(value) as unknown as number;
  return Number.isInteger(value)
    ? (BigInt(value as number) as unknown as number)
    : (value as string | number | null);
}

function asSqlError(error: unknown, about = ''): unknown {
  if (!(error instanceof Error) || error instanceof SqlCipherUnavailableException) return error;
  return error instanceof SqlError ? error : new SqlError(about + error.message);
}
