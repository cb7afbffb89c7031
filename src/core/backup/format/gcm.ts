import { Ghash } from './ghash.ts';

type Bytes = Uint8Array<ArrayBuffer>;

export const NONCE_LENGTH = 12;
export const TAG_LENGTH = 16;
/** How many bytes are processed at a time: a multiple of the block size. */
export const PORTION = 1024 * 1024;

/**
 * AES-256-GCM in portions, for files larger than the memory. The result is the same as from `crypto.subtle`, which needs the
 * whole file at once.
 */
export class Gcm {
  readonly #key: CryptoKey;
  readonly #nonce: Bytes;

  private constructor(key: CryptoKey, nonce: Bytes) {
    this.#key = key;
    this.#nonce = nonce;
  }

  static async create(key: Bytes, nonce: Bytes): Promise<Gcm> {
    return new Gcm(await crypto.subtle.importKey('raw', key, 'AES-CTR', false, ['encrypt']), nonce);
  }

  /** Encrypts or decrypts a portion. `place` is its position in the file, a multiple of 16. */
  crypt(bytes: Bytes, place: number): Promise<Bytes> {
    return this.#xor(bytes, this.#counter(2 + place / 16));
  }

  async sum(): Promise<Ghash> {
    return new Ghash(await this.#xor(new Uint8Array(16), new Uint8Array(16)));
  }

  /** The tag for all ciphertext that was added to the sum. */
  tag(sum: Ghash): Promise<Bytes> {
    return this.#xor(sum.end(), this.#counter(1));
  }

  #counter(block: number): Bytes {
    const counter = new Uint8Array(16);
    counter.set(this.#nonce);
    new DataView(counter.buffer).setUint32(NONCE_LENGTH, block);
    return counter;
  }

  async #xor(bytes: Bytes, counter: Bytes): Promise<Bytes> {
    return new Uint8Array(
      await crypto.subtle.encrypt({ name: 'AES-CTR', counter, length: 32 }, this.#key, bytes),
    );
  }
}
