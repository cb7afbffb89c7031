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
 */
export async function writeZip(entries: readonly ZipEntry[]): Promise<Uint8Array<ArrayBuffer>> {
  const layout = new ZipLayout();
  const pieces: BlobPart[] = [];
  for (const { name, bytes } of entries) {
    const packed = await deflate(bytes, 'deflate-raw');
    const facts = { size: bytes.length, packedSize: packed.length, checksum: crc32(bytes) };
    pieces.push(layout.head({ name, ...facts }), packed);
  }
  return new Uint8Array(await new Blob([...pieces, layout.end()]).arrayBuffer());
}
