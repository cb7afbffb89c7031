import { deflateSync } from 'node:zlib';
import { crc32 } from '#core/zip/crc32.ts';

/** A PNG file from rows of dots. Set bits are black, others transparent. */
export function pngOf(rows: Uint8Array, rowBytes: number): Buffer {
  const height = rows.length / rowBytes;
  const lines = Array.from({ length: height }, (_, row) => [
    Buffer.of(0),
    rows.subarray(row * rowBytes, (row + 1) * rowBytes),
  ]);
  const header = Buffer.alloc(13);
  header.writeUInt32BE(rowBytes * 8, 0);
  header.writeUInt32BE(height, 4);
  // One bit for each dot, as an index into the palette.
  header.set([1, 3, 0, 0, 0], 8);
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    chunk('IHDR', header),
    chunk('PLTE', Buffer.of(255, 255, 255, 0, 0, 0)),
    chunk('tRNS', Buffer.of(0, 255)),
    chunk('IDAT', deflateSync(Buffer.concat(lines.flat()))),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function chunk(name: string, data: Uint8Array): Buffer {
  const content = Buffer.concat([Buffer.from(name), data]);
  const length = Buffer.alloc(4);
  const sum = Buffer.alloc(4);
  length.writeUInt32BE(data.length);
  sum.writeUInt32BE(crc32(content));
  return Buffer.concat([length, content, sum]);
}
