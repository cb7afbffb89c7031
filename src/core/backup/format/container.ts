import { BackupException } from '../backup-exception.ts';
import { Gcm, NONCE_LENGTH, PORTION, TAG_LENGTH } from './gcm.ts';
import type { Sealing } from './sealer.ts';

type Bytes = Uint8Array<ArrayBuffer>;

// The layout of the file: "TVXB", the version, the number of hash rounds for the password (4 bytes, highest first), 16 bytes
// of salt, the nonce, the encrypted archive, and the tag that proves it complete.

/** The first bytes of every file that the app seals. The next byte says who can open it. */
export const magic = new TextEncoder().encode('TVXB');
const BY_PASSWORD = 1;
const ITERATIONS = 120_000;
/** This many take some seconds. A file that asks for more was made to keep the device busy. */
const MOST_ITERATIONS = 10_000_000;
const SALT = 9;
const HEAD_LENGTH = 25;

/** Seals a file with a password. */
export async function sealedByPassword(password: string): Promise<Sealing> {
  const salt = crypto.getRandomValues(new Uint8Array(HEAD_LENGTH - SALT));
  const head = new Uint8Array(HEAD_LENGTH);
  head.set([...magic, BY_PASSWORD]);
  new DataView(head.buffer).setUint32(5, ITERATIONS);
  head.set(salt, SALT);
  return { head, key: await keyOf(password, salt, ITERATIONS) };
}

/** A decrypted archive that was proved complete, for reading in any order. */
export interface OpenedArchive {
  readonly size: number;
  read(from: number, to: number): Promise<Bytes>;
}

/** Throws a `BackupException` for a wrong password, and for a file that is damaged or no backup. */
export async function openBackup(file: Blob, password: string): Promise<OpenedArchive> {
  if (file.size < HEAD_LENGTH + NONCE_LENGTH + TAG_LENGTH) throw new BackupException('corrupt', 'too short');
  const start = await bytesOf(file, 0, HEAD_LENGTH + NONCE_LENGTH);
  const iterations = new DataView(start.buffer).getUint32(5);
  const isBackup = [...magic, BY_PASSWORD].every((byte, index) => start[index] === byte);
  if (!isBackup || iterations === 0 || iterations > MOST_ITERATIONS) {
    throw new BackupException('corrupt', 'not the head of a backup');
  }
  const key = await keyOf(password, start.slice(SALT, HEAD_LENGTH), iterations);
  const gcm = await Gcm.create(key, start.slice(HEAD_LENGTH));
  const sealed = file.slice(start.length, file.size - TAG_LENGTH);
  const tag = await bytesOf(file, file.size - TAG_LENGTH, file.size);
  // The archive's first two letters confirm the password, even if the rest of the file is missing.
  const opened = new TextDecoder().decode(await gcm.crypt(await bytesOf(sealed, 0, 2), 0));
  if (opened !== 'PK') throw new BackupException('wrongPassword');
  if (!(await isWhole(gcm, sealed, tag))) throw new BackupException('corrupt', 'cut off or changed');
  return {
    size: sealed.size,
    async read(from, to) {
      const block = from - (from % 16);
      return (await gcm.crypt(await bytesOf(sealed, block, to), block)).subarray(from - block);
    },
  };
}

async function isWhole(gcm: Gcm, sealed: Blob, tag: Bytes): Promise<boolean> {
  const sum = await gcm.sum();
  for (let from = 0; from < sealed.size; from += PORTION) {
    sum.add(await bytesOf(sealed, from, from + PORTION));
  }
  const expected = await gcm.tag(sum);
  return expected.every((byte, index) => byte === tag[index]);
}

async function bytesOf(file: Blob, from: number, to: number): Promise<Bytes> {
  return new Uint8Array(await file.slice(from, to).arrayBuffer());
}

async function keyOf(password: string, salt: Bytes, iterations: number): Promise<Bytes> {
  const secret = await crypto.subtle.importKey('raw', new TextEncoder().encode(password), 'PBKDF2', false, [
    'deriveBits',
  ]);
  const hashing = { name: 'PBKDF2', hash: 'SHA-256', salt, iterations };
  return new Uint8Array(await crypto.subtle.deriveBits(hashing, secret, 256));
}
