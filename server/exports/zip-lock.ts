import { createCipheriv, createHmac, pbkdf2Sync, randomBytes } from 'node:crypto';

const BLOCK = 16;

/**
 * Encrypts the files of an archive in the form that ZIP programs open with a password:
 * `new Archive(zipLock(password))`.
 */
export function zipLock(password: string): (packed: Uint8Array) => Uint8Array<ArrayBuffer> {
  return (packed) => {
    const salt = randomBytes(16);
    // The ZIP format prescribes this key derivation, and two bytes that reveal a mistyped password at once.
    const keys = pbkdf2Sync(password, salt, 1000, 66, 'sha1');
    const key = keys.subarray(0, 32);
    const proofKey = keys.subarray(32, 64);
    const check = keys.subarray(64);
    const encrypted = encrypt(packed, key);
    const proof = createHmac('sha1', proofKey).update(encrypted).digest().subarray(0, 10);
    return new Uint8Array(Buffer.concat([salt, check, encrypted, proof]));
  };
}

/** AES in counter mode with a little-endian counter, which Node.js does not offer. */
function encrypt(bytes: Uint8Array, key: Uint8Array): Uint8Array {
  const counters = Buffer.alloc(Math.ceil(bytes.length / BLOCK) * BLOCK);
  for (let block = 0; block * BLOCK < counters.length; block++)
    counters.writeUInt32LE(block + 1, block * BLOCK);
  const mask = createCipheriv('aes-256-ecb', key, null).setAutoPadding(false).update(counters);
  return bytes.map((byte, place) => byte ^ mask[place]!);
}
