import { inflateRawSync } from 'node:zlib';

/** A file of an archive as text, for tests. Like other programs, it uses the directory at the end. */
export function unzip(archive: Uint8Array, wanted: string): string {
  const bytes = Buffer.from(archive);
  let entry = bytes.readUInt32LE(bytes.length - 6);
  for (;;) {
    const nameEnd = entry + 46 + bytes.readUInt16LE(entry + 28);
    const name = bytes.toString('utf8', entry + 46, nameEnd);
    const start = bytes.readUInt32LE(entry + 42) + 30 + Buffer.byteLength(name);
    const size = bytes.readUInt32LE(entry + 20);
    if (name === wanted) return inflateRawSync(bytes.subarray(start, start + size)).toString();
    entry = nameEnd;
  }
}
