import { createCipheriv, createDecipheriv, randomBytes } from 'node:crypto';
import type { SecureStore } from '#platform/secure-store.ts';
import {
  DatabaseKeyCorruptedException,
  DatabaseKeyLostException,
  KeyOutOfReachException,
} from '#platform/sql-engine.ts';
import type { DataFolder } from './data-folder.ts';
import { DamagedFileError, JsonFile } from './json-file.ts';
import type { KeyGuard } from './key-guards.ts';

interface Stored {
  /** The name of the guard that keeps the key, and what it needs to return it. */
  readonly guard: string;
  readonly sealedKey: string;
  /** The nonce, tag and encrypted text of each secret, by name. */
  readonly entries: Readonly<Record<string, string>>;
}

const algorithm = 'aes-256-gcm';

/**
 * The secrets of this device in one file. It stays with the guard that it was created with. If that fails, reading and writing
 * fail, and nothing is replaced.
 */
export function openSecureStore(folder: DataFolder, guards: readonly KeyGuard[]): SecureStore {
  const file = new JsonFile<Stored>(folder, 'secure-store.json');
  let unsealed: Promise<Buffer> | undefined;

  function keyOf({ guard: name, sealedKey }: Stored): Promise<Buffer> {
    unsealed ??= (async () => {
      const guard = guards.find((each) => each.name === name);
      // The folder comes from another machine, or the key file is gone.
      if (!guard) throw new DatabaseKeyLostException();
      const key = await guard.unseal(sealedKey).catch((error: NodeJS.ErrnoException) => {
        throw error.code === 'ENOENT' ? new DatabaseKeyLostException() : new KeyOutOfReachException();
      });
      return Buffer.from(key, 'base64');
    })();
    unsealed.catch(() => {
      unsealed = undefined;
    });
    return unsealed;
  }

  return {
    async read(name) {
      const stored = await file.read().catch((error) => {
        throw error instanceof DamagedFileError ? new DatabaseKeyCorruptedException() : error;
      });
      if (!stored || !Object.hasOwn(stored.entries, name)) return undefined;
      return decrypt(await keyOf(stored), name, stored.entries[name]!);
    },
    write: (name, value) =>
      file.change(async (stored) => {
        // After a first write that failed, the key of that attempt is still in memory.
        if (!stored) unsealed = undefined;
        const store = stored ?? (await begin(guards));
        return { ...store, entries: { ...store.entries, [name]: encrypt(await keyOf(store), name, value) } };
      }),
    async delete(name) {
      if (!(await file.read())) return;
      await file.change((stored) => {
        const { [name]: _gone, ...entries } = stored!.entries;
        return { ...stored!, entries };
      });
    },
  };
}

/** Creates a store with the first guard that returns a test key correctly. */
async function begin(guards: readonly KeyGuard[]): Promise<Stored> {
  const key = randomBytes(32).toString('base64');
  for (const guard of guards) {
    try {
      const sealedKey = await guard.seal(key);
      if ((await guard.unseal(sealedKey)) === key) return { guard: guard.name, sealedKey, entries: {} };
    } catch {
      // This device does not have the guard, or cannot use it now.
    }
  }
  throw new Error('Nothing on this device can keep a secret');
}

function encrypt(key: Buffer, name: string, text: string): string {
  const nonce = randomBytes(12);
  const cipher = createCipheriv(algorithm, key, nonce).setAAD(Buffer.from(name));
  const encrypted = Buffer.concat([cipher.update(text, 'utf8'), cipher.final()]);
  return Buffer.concat([nonce, cipher.getAuthTag(), encrypted]).toString('base64');
}

function decrypt(key: Buffer, name: string, entry: string): string {
  const bytes = Buffer.from(entry, 'base64');
  try {
    const decipher = createDecipheriv(algorithm, key, bytes.subarray(0, 12), { authTagLength: 16 })
      .setAAD(Buffer.from(name))
      .setAuthTag(bytes.subarray(12, 28));
    return Buffer.concat([decipher.update(bytes.subarray(28)), decipher.final()]).toString('utf8');
  } catch {
    throw new DatabaseKeyCorruptedException();
  }
}
