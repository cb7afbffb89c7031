import { Gcm, NONCE_LENGTH, PORTION } from './gcm.ts';
import type { Ghash } from './ghash.ts';

type Bytes = Uint8Array<ArrayBuffer>;

/** How a file is sealed: the unencrypted bytes at its beginning, and a key for this file alone. */
export interface Sealing {
  readonly head: Bytes;
  readonly key: Bytes;
}

/** Encrypts data as it is written. Finished parts need no memory, as the browser keeps large blobs on the disk. */
export class Sealer {
  readonly #gcm: Gcm;
  readonly #sum: Ghash;
  readonly #pieces: Blob[];
  #portion = new Uint8Array(PORTION);
  #filled = 0;
  #place = 0;

  private constructor(gcm: Gcm, sum: Ghash, start: Blob) {
    this.#gcm = gcm;
    this.#sum = sum;
    this.#pieces = [start];
  }

  static async create({ head, key }: Sealing): Promise<Sealer> {
    const nonce = crypto.getRandomValues(new Uint8Array(NONCE_LENGTH));
    const gcm = await Gcm.create(key, nonce);
    return new Sealer(gcm, await gcm.sum(), new Blob([head, nonce]));
  }

  async write(bytes: Uint8Array): Promise<void> {
    for (let from = 0; from < bytes.length; ) {
      const part = bytes.subarray(from, from + PORTION - this.#filled);
      this.#portion.set(part, this.#filled);
      this.#filled += part.length;
      from += part.length;
      if (this.#filled === PORTION) await this.#seal();
    }
  }

  /** Returns the whole sealed file. */
  async end(): Promise<Blob> {
    await this.#seal();
    return new Blob([...this.#pieces, await this.#gcm.tag(this.#sum)]);
  }

  async #seal(): Promise<void> {
    const sealed = await this.#gcm.crypt(this.#portion.subarray(0, this.#filled), this.#place);
    this.#sum.add(sealed);
    this.#pieces.push(new Blob([sealed]));
    this.#place += this.#filled;
    this.#filled = 0;
  }
}
