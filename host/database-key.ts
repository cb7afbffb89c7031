import { randomBytes } from 'node:crypto';
import type { SecureStore } from '#platform/secure-store.ts';
import { DatabaseKeyCorruptedException, DatabaseKeyLostException } from '#platform/sql-engine.ts';

/** The key's name in the secure store. Only the host may read this entry. */
export const databaseKeyEntry = 'tvx.db.sqlcipher_key.v1';

/** The 32 bytes that encrypt the database. Printing it does not show them. */
export class DatabaseKey {
  readonly #bytes: Buffer;

  private constructor(bytes: Buffer) {
    this.#bytes = bytes;
  }

  static generate(): DatabaseKey {
    return new DatabaseKey(randomBytes(32));
  }

  static fromHex(text: string): DatabaseKey {
    if (!/^[0-9a-f]{64}$/.test(text)) throw new SyntaxError('Stored database key is not 64 hex characters');
    return new DatabaseKey(Buffer.from(text, 'hex'));
  }

  toHex(): string {
    return this.#bytes.toString('hex');
  }

  toString(): string {
    return 'DatabaseKey(<redacted>)';
  }
}

/** The key in raw form: the bytes are used as they are, with no derivation. */
export function sqlCipherKeyPragma(key: DatabaseKey): string {
  return `PRAGMA key = "x'${key.toHex()}'"`;
}

/** Creates a key only if there is no database yet, as no other key could open an existing one. */
export async function loadOrCreateDatabaseKey(store: SecureStore, fileExists: boolean): Promise<DatabaseKey> {
  const stored = await store.read(databaseKeyEntry);
  if (stored !== undefined) return parse(stored);
  if (fileExists) throw new DatabaseKeyLostException();
  const key = DatabaseKey.generate();
  await store.write(databaseKeyEntry, key.toHex());
  if ((await store.read(databaseKeyEntry)) !== key.toHex()) {
    throw new Error('Database key store did not persist the new key');
  }
  return key;
}

function parse(stored: string): DatabaseKey {
  try {
    return DatabaseKey.fromHex(stored);
  } catch {
    throw new DatabaseKeyCorruptedException();
  }
}
