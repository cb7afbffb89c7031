import { magic } from '../format/container.ts';
import type { Sealing } from '../format/sealer.ts';
import type { SupportExportKeyConfig } from './support-key.ts';

const FOR_SUPPORT = 2;
const info = new TextEncoder().encode('tolvan-ix support export v2');

/**
 * Seals a file for the support, naming the key that opens it. This device only has the key's public half, so it cannot open
 * the file again.
 */
export async function sealedForSupport({ keyId, publicKey }: SupportExportKeyConfig): Promise<Sealing> {
  const name = new TextEncoder().encode(keyId);
  if (name.length === 0 || name.length > 255 || publicKey.length !== 32) {
    throw new RangeError('Invalid support key');
  }
  const own = (await crypto.subtle.generateKey('X25519', false, ['deriveBits'])) as CryptoKeyPair;
  const ownPublicKey = new Uint8Array(await crypto.subtle.exportKey('raw', own.publicKey));
  const theirs = await crypto.subtle.importKey('raw', publicKey, 'X25519', false, []);
  const agreed = await crypto.subtle.deriveBits({ name: 'X25519', public: theirs }, own.privateKey, 256);
  const secret = await crypto.subtle.importKey('raw', agreed, 'HKDF', false, ['deriveBits']);
  const salt = Uint8Array.from([...ownPublicKey, ...publicKey]);
  const key = await crypto.subtle.deriveBits({ name: 'HKDF', hash: 'SHA-256', salt, info }, secret, 256);
  return {
    head: Uint8Array.from([...magic, FOR_SUPPORT, name.length, ...name, ...ownPublicKey]),
    key: new Uint8Array(key),
  };
}
