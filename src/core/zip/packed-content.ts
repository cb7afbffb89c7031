import { createCRC32, createSHA256, type IHasher } from 'hash-wasm';
import { sumOf } from '#core/data/group-by.ts';

type Bytes = Uint8Array<ArrayBuffer>;

/**
 * One file of an archive, compressed as it arrives.
 *
 *     const content = await PackedContent.create(true); // false for what compression would not make smaller
 *     await content.add(bytes);
 *     const { packed, ...facts } = await content.end();
 *     await write([layout.head({ name, ...facts }), ...packed]);
 */
export class PackedContent {
  readonly #hash: IHasher;
  readonly #checksum: IHasher;
  readonly #deflating: WritableStreamDefaultWriter<BufferSource> | undefined;
  readonly #deflated: Promise<Bytes[]> | undefined;
  readonly #stored: Bytes[] = [];
  #size = 0;

  private constructor(hash: IHasher, checksum: IHasher, isSqueezed: boolean) {
    this.#hash = hash;
    this.#checksum = checksum;
    if (!isSqueezed) return;
    const stream = new CompressionStream('deflate-raw');
    this.#deflating = stream.writable.getWriter();
    this.#deflated = piecesOf(stream.readable);
  }

  static async create(isSqueezed: boolean): Promise<PackedContent> {
    return new PackedContent((await createSHA256()).init(), (await createCRC32()).init(), isSqueezed);
  }

  async add(bytes: Bytes): Promise<void> {
    this.#hash.update(bytes);
    this.#checksum.update(bytes);
    this.#size += bytes.length;
    if (this.#deflating) await this.#deflating.write(bytes);
    else this.#stored.push(...asStoredBlocks(bytes));
  }

  async end() {
    await this.#deflating?.close();
    const packed = (await this.#deflated) ?? [...this.#stored, lastBlock];
    return {
      packed,
      packedSize: sumOf(packed, ({ length }) => length),
      size: this.#size,
      checksum: Number.parseInt(this.#checksum.digest('hex'), 16),
      hash: this.#hash.digest('hex'),
    };
  }
}

async function piecesOf(stream: ReadableStream<Uint8Array<ArrayBuffer>>): Promise<Bytes[]> {
  const pieces: Bytes[] = [];
  const reader = stream.getReader();
  for (;;) {
    const { done, value } = await reader.read();
    if (done) return pieces;
    pieces.push(value);
  }
}

const LONGEST_BLOCK = 0xffff;
/** An empty block that marks the end. */
const lastBlock = Uint8Array.of(1, 0, 0, 0xff, 0xff);

/** Puts bytes uncompressed into the blocks that the deflate format has for that. */
function asStoredBlocks(bytes: Bytes): Bytes[] {
  const blocks: Bytes[] = [];
  for (let from = 0; from < bytes.length; from += LONGEST_BLOCK) {
    const block = bytes.subarray(from, from + LONGEST_BLOCK);
    const head = new DataView(new ArrayBuffer(5));
    head.setUint16(1, block.length, true);
    head.setUint16(3, ~block.length & 0xffff, true);
    blocks.push(new Uint8Array(head.buffer), block);
  }
  return blocks;
}
