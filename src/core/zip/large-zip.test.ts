/*
 * Checks that `readZip` understands what `ZipLayout` writes once an archive outgrows the usual
 * fields, by number of files in one test and by position in the other. Both read the last file
 * back, so the directory, the longer fields and the file's own header must agree.
 */
import { expect, it } from 'vitest';
import { readZip, type ZipSource } from './read-zip.ts';
import { ZipLayout } from './zip-layout.ts';

/** What deflate makes of “ok”, without making it smaller. */
const packed = Uint8Array.of(1, 2, 0, 0xfd, 0xff, 0x6f, 0x6b);
const file = { size: 2, packedSize: packed.length, checksum: 0x79dcdd47 };

async function textIn(source: ZipSource, name: string): Promise<string> {
  let text = '';
  for await (const piece of (await readZip(source)).get(name)!.content())
    text += new TextDecoder().decode(piece);
  return text;
}

it('holds more files than the usual fields can count', async () => {
  const layout = new ZipLayout();
  // More than 65,535, the most that the two-byte count can hold.
  const names = Array.from({ length: 70_000 }, (_, index) => `attachments/${index}`);
  const archive = new Blob([
    ...names.flatMap((name) => [layout.head({ name, ...file }), packed]),
    layout.end(),
  ]);
  const read = async (from: number, to: number) =>
    new Uint8Array(await archive.slice(from, to).arrayBuffer());
  const source = { size: archive.size, read };
  expect((await readZip(source)).size).toBe(70_000);
  expect(await textIn(source, 'attachments/69999')).toBe('ok');
});

it('finds a file that begins beyond four gigabytes', async () => {
  const layout = new ZipLayout();
  const pieces: { at: number; bytes: Uint8Array<ArrayBuffer> }[] = [];
  let size = 0;
  // A `length` beyond the bytes given leaves a gap that takes up room in the archive but no
  // memory.
  const add = (bytes: Uint8Array<ArrayBuffer>, length = bytes.length) => {
    pieces.push({ at: size, bytes });
    size += length;
  };
  // One such file would end below 4,294,967,295; two put `last` beyond 8,000,000,000, so its
  // position needs eight bytes.
  for (const name of ['a', 'b']) {
    add(layout.head({ name, size: 1, checksum: 0, packedSize: 4_000_000_000 }));
    add(new Uint8Array(), 4_000_000_000);
  }
  add(layout.head({ name: 'last', ...file }));
  add(packed);
  add(new Uint8Array(await layout.end().arrayBuffer()));
  // Bytes in a gap read as zero.
  const read = async (from: number, to: number) => {
    const part = new Uint8Array(to - from);
    for (const { at, bytes } of pieces) {
      bytes.forEach((byte, index) => {
        if (at + index >= from && at + index < to) part[at + index - from] = byte;
      });
    }
    return part;
  };
  expect(await textIn({ size, read }, 'last')).toBe('ok');
});
