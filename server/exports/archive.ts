import { sumOf } from '#core/data/group-by.ts';
import { joinBytes } from '#core/data/join-bytes.ts';
import type { PackedContent } from '#core/zip/packed-content.ts';
import { ZipLayout } from '#core/zip/zip-layout.ts';

type Bytes = Uint8Array<ArrayBuffer>;

/**
 * A ZIP archive that is written file by file, as it need not fit into the memory. What its methods return is to be written, in
 * this order. `lock` encrypts each file.
 */
export class Archive {
  readonly #layout: ZipLayout;
  readonly #lock: ((packed: Bytes) => Bytes) | undefined;

  constructor(lock?: (packed: Bytes) => Bytes) {
    this.#layout = new ZipLayout(lock !== undefined);
    this.#lock = lock;
  }

  async file(name: string, content: PackedContent): Promise<Bytes[]> {
    const { packed, size, checksum } = await content.end();
    const pieces = this.#lock ? [this.#lock(joinBytes(packed))] : packed;
    const packedSize = sumOf(pieces, ({ length }) => length);
    // An encrypted file has better protection against damage, and a checksum would reveal something of its contents.
    return [this.#layout.head({ name, size, packedSize, checksum: this.#lock ? 0 : checksum }), ...pieces];
  }

  async end(): Promise<Bytes> {
    return new Uint8Array(await this.#layout.end().arrayBuffer());
  }
}
