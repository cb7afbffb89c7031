import { crc32 } from './crc32.ts';

export interface ZipEntry {
  /** A path with forward slashes. */
  readonly name: string;
  readonly bytes: Uint8Array<ArrayBuffer>;
}

/** What a field for sizes and places can say; one for counts ends at 65,535. */
const MOST_BYTES = 0xffff_ffff;
const MOST_FILES = 0xffff;

const NEEDED_VERSION = 20;
const UTF8_NAMES = 0x0800;
const DEFLATED = 8;
/** Always the same day, 1 January 1980, so that equal contents give equal archives. */
const [TIME, DATE] = [0, 0x21];
const NONE = 0;

/**
 * A ZIP archive of files that are in memory, in this order.
 *
 *     await writeZip([{ name: 'data/cases.jsonl', bytes }, { name: 'manifest.json', bytes: manifest }]);
 */
export async function writeZip(entries: readonly ZipEntry[]): Promise<Uint8Array<ArrayBuffer>> {
  const files: Uint8Array<ArrayBuffer>[] = [];
  const directory: Uint8Array<ArrayBuffer>[] = [];
  let place = 0;
  for (const { name, bytes } of entries) {
    const path = new TextEncoder().encode(name);
    const packed = await deflate(bytes);
    const facts = [
      ...shorts(NEEDED_VERSION, UTF8_NAMES, DEFLATED, TIME, DATE),
      ...longs(crc32(bytes), packed.length, bytes.length),
      ...shorts(path.length, NONE),
    ];
    const head = Uint8Array.from([...longs(0x04034b50), ...facts]);
    const [comment, disk, textOrNot, rights] = [NONE, NONE, NONE, NONE];
    const entry = [
      ...longs(0x02014b50),
      ...shorts(NEEDED_VERSION),
      ...facts,
      ...shorts(comment, disk, textOrNot),
      ...longs(rights, place),
    ];
    files.push(head, path, packed);
    directory.push(Uint8Array.from(entry), path);
    place += head.length + path.length + packed.length;
  }
  const size = directory.reduce((sum, { length }) => sum + length, 0);
  if (entries.length > MOST_FILES || place + size > MOST_BYTES) {
    throw new RangeError('Too much for one ZIP archive');
  }
  const [disk, comment, count] = [NONE, NONE, entries.length];
  const end = [
    ...longs(0x06054b50),
    ...shorts(disk, disk, count, count),
    ...longs(size, place),
    ...shorts(comment),
  ];
  return bytesOf(new Blob([...files, ...directory, Uint8Array.from(end)]).stream());
}

/** Numbers of two bytes each, the low byte first. */
function shorts(...numbers: readonly number[]): number[] {
  return numbers.flatMap((number) => [number & 0xff, number >>> 8]);
}

/** Numbers of four bytes each, the lowest byte first. */
function longs(...numbers: readonly number[]): number[] {
  return numbers.flatMap((number) => shorts(number & 0xffff, number >>> 16));
}

function deflate(bytes: Uint8Array<ArrayBuffer>): Promise<Uint8Array<ArrayBuffer>> {
  return bytesOf(new Blob([bytes]).stream().pipeThrough(new CompressionStream('deflate-raw')));
}

async function bytesOf(stream: ReadableStream<Uint8Array<ArrayBuffer>>): Promise<Uint8Array<ArrayBuffer>> {
  return new Uint8Array(await new Response(stream).arrayBuffer());
}
