import { crc32 } from './crc32.ts';
import { deflate } from './deflate.ts';
import { ZipLayout } from './zip-layout.ts';

export interface ZipEntry {
  /** A path with forward slashes. */
  readonly name: string;
  readonly bytes: Uint8Array<ArrayBuffer>;
}

/**
 * Creates a ZIP archive from files in memory, in this order.
 *
 *     await writeZip([{ name: 'data/cases.jsonl', bytes }, { name: 'manifest.json', bytes: manifest }]);
 *
 * `lock` encrypts each file in the usual way, so that other programs ask for the password.
 */
export async function writeZip(
  entries: readonly ZipEntry[],
  lock?: (packed: Uint8Array<ArrayBuffer>) => Uint8Array<ArrayBuffer>,
): Promise<Uint8Array<ArrayBuffer>> {
  const layout = new ZipLayout(lock !== undefined);
  const pieces: BlobPart[] = [];
  for (const { name, bytes } of entries) {
    const deflated = await deflate(bytes, 'deflate-raw');
    const packed = lock ? lock(deflated) : deflated;
    // An encrypted file has better protection against damage, and a checksum would reveal something of its contents.
    const checksum = lock ? 0 : crc32(bytes);
    pieces.push(layout.head({ name, size: bytes.length, packedSize: packed.length, checksum }), packed);
  }
  return new Uint8Array(await new Blob([...pieces, layout.end()]).arrayBuffer());
}
