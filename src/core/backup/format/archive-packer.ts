import { createCRC32, createSHA256, type IHasher } from 'hash-wasm';
import { sumOf } from '#core/data/group-by.ts';
import { ZipLayout } from '#core/zip/zip-layout.ts';
import { Sealer, type Sealing } from './sealer.ts';

type Bytes = Uint8Array<ArrayBuffer>;

/** Texts are compressed. Bytes are photos, which compression would not make smaller. */
export type Piece = string | Bytes;

/** Puts files into a sealed archive, one after another and in pieces, so that only a little is in memory at a time. */
export class ArchivePacker {
  readonly #sealer: Sealer;
  readonly #layout = new ZipLayout();
  readonly #hashes: Record<string, string> = {};
  #file: { readonly name: string; readonly content: PackedContent } | undefined;

  private constructor(sealer: Sealer) {
    this.#sealer = sealer;
  }

  static async create(sealing: Sealing): Promise<ArchivePacker> {
    return new ArchivePacker(await Sealer.create(sealing));
  }

  /** Adds a piece to the file with this name. Another name starts the next file. */
  async add(name: string, piece: Piece): Promise<void> {
    if (this.#file?.name !== name) {
      await this.#endFile();
      this.#file = { name, content: await PackedContent.create(typeof piece === 'string') };
    }
    await this.#file!.content.add(typeof piece === 'string' ? new TextEncoder().encode(piece) : piece);
  }

  /** Returns the finished archive. Its manifest lists the contents, with a hash of each file. */
  async end(manifest: object): Promise<Blob> {
    await this.#endFile();
    await this.add('manifest.json', JSON.stringify({ ...manifest, sha256: this.#hashes }));
    await this.#endFile();
    await this.#sealer.write(new Uint8Array(await this.#layout.end().arrayBuffer()));
    return this.#sealer.end();
  }

  async #endFile(): Promise<void> {
    if (!this.#file) return;
    const { name, content } = this.#file;
    const { packed, hash, ...facts } = await content.end();
    this.#file = undefined;
    this.#hashes[name] = hash;
    await this.#sealer.write(this.#layout.head({ name, ...facts }));
    for (const piece of packed) await this.#sealer.write(piece);
  }
}

/** One file of the archive, compressed as it arrives. */
class PackedContent {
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
