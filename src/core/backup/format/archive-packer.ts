import { PackedContent } from '#core/zip/packed-content.ts';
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
