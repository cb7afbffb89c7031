/*
 * Rebuilds a WOFF font from an installed package as plain OpenType bytes in memory. readWoff finds
 * each table through the directory of the packed file and inflates it where needed, then
 * joinTables lays the tables out behind a new directory.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { inflateSync } from 'node:zlib';

/**
 * ES modules have no `require`, so this one is made to find files inside packages.
 */
const { resolve } = createRequire(import.meta.url);

/** Unpacks one of the fonts that are shipped with the app: `readWoff('ibm-plex-sans-arabic', 'arabic', 400)`. */
export function readWoff(family: string, letters: string, weight: number): Uint8Array<ArrayBuffer> {
  const packed = readFileSync(
    resolve(`@fontsource/${family}/files/${family}-${letters}-${weight}-normal.woff`),
  );
  const count = packed.readUInt16BE(12);
  const tables = Array.from({ length: count }, (_, index) => {
    // The entry of the third table, index 2, begins at 44 + 40 = 84.
    const entry = 44 + 20 * index;
    const [start, packedSize, size] = [4, 8, 12].map((place) => packed.readUInt32BE(entry + place)) as [
      number,
      number,
      number,
    ];
    const bytes = packed.subarray(start, start + packedSize);
    // WOFF keeps a table raw when packing would not make it smaller. Equal sizes therefore mean
    // plain bytes, on which inflateSync would throw.
    return { tag: packed.subarray(entry, entry + 4), bytes: packedSize < size ? inflateSync(bytes) : bytes };
  });
  return joinTables(packed.subarray(4, 8), tables);
}

interface Table {
  readonly tag: Uint8Array;
  readonly bytes: Uint8Array;
}

/** Joins the tables as an OpenType file: first a directory, then each table, padded to a multiple of four bytes. */
function joinTables(kind: Uint8Array, tables: readonly Table[]): Uint8Array<ArrayBuffer> {
  const head = Buffer.alloc(12 + 16 * tables.length);
  head.set(kind);
  head.writeUInt16BE(tables.length, 4);
  let start = head.length;
  const parts: Uint8Array[] = [head];
  for (const [index, { tag, bytes }] of tables.entries()) {
    const entry = 12 + 16 * index;
    head.set(tag, entry);
    head.writeUInt32BE(start, entry + 8);
    // The directory holds the true length, while `start` moves on by the padded one: 10 bytes are
    // listed as 10 but take up 12.
    head.writeUInt32BE(bytes.length, entry + 12);
    const room = Math.ceil(bytes.length / 4) * 4;
    parts.push(bytes, new Uint8Array(room - bytes.length));
    start += room;
  }
  // Buffer.concat may return a view into a larger shared pool. The copy has an ArrayBuffer of its
  // own, which matters because fontOf passes on `file.buffer` whole.
  return new Uint8Array(Buffer.concat(parts));
}
