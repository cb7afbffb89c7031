import { fromHex, toHex } from '#core/data/hex.ts';
import { once } from '#core/data/once.ts';
import { secureStoreProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import type { SecureStore } from '#platform/secure-store.ts';

export type Bytes = Uint8Array<ArrayBuffer>;

const KEY = 'tvx.attachments.aes_key.v1';
const NONCE_LENGTH = 12;
const TAG_LENGTH = 16;
/** By how much sealing makes a file longer. */
export const SEAL_LENGTH = NONCE_LENGTH + TAG_LENGTH;

/** Encrypts bytes so that only this device can read them, with AES-256-GCM: a nonce, the ciphertext and its tag. */
export class Seal {
  readonly #secrets: SecureStore;
  readonly #key = once(() => this.#readOrMakeKey());

  constructor(secrets: SecureStore) {
    this.#secrets = secrets;
  }

  async close(bytes: Uint8Array): Promise<Bytes> {
    const nonce = crypto.getRandomValues(new Uint8Array(NONCE_LENGTH));
    const key = await this.#key();
    const ciphertext = await crypto.subtle.encrypt({ name: 'AES-GCM', iv: nonce }, key, bytes.slice());
    const sealed = new Uint8Array(NONCE_LENGTH + ciphertext.byteLength);
    sealed.set(nonce);
    sealed.set(new Uint8Array(ciphertext), NONCE_LENGTH);
    return sealed;
  }

  /** Undefined for bytes that are damaged or sealed with a lost key. Throws only if the device itself fails. */
  async open(sealed: Uint8Array): Promise<Bytes | undefined> {
    if (sealed.length < SEAL_LENGTH) return undefined;
    const key = await this.#key();
    const iv = sealed.slice(0, NONCE_LENGTH);
    try {
      return new Uint8Array(
        await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, sealed.slice(NONCE_LENGTH)),
      );
    } catch {
      return undefined;
    }
  }

  async #readOrMakeKey(): Promise<CryptoKey> {
    let hex = await this.#secrets.read(KEY);
    if (hex === undefined) {
      hex = toHex(crypto.getRandomValues(new Uint8Array(32)));
      await this.#secrets.write(KEY, hex);
    }
    return crypto.subtle.importKey('raw', fromHex(hex), 'AES-GCM', false, ['encrypt', 'decrypt']);
  }
}

/** A single one for the whole app: on a new device, two would each create a key. */
export const sealProvider = service('seal', (ref) => new Seal(ref.watch(secureStoreProvider)));
