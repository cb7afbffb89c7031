import { sumOf } from '#core/data/group-by.ts';
import { crc32 } from './crc32.ts';
import { deflate } from './deflate.ts';

export interface ZipEntry {
  /** A path with forward slashes. */
  readonly name: string;
  readonly bytes: Uint8Array<ArrayBuffer>;
}

/** What a field for sizes and places can say; one for counts ends at 65,535. */
const MOST_BYTES = 0xffff_ffff;
const MOST_FILES = 0xffff;

const UTF8_NAMES = 0x0800;
const DEFLATED = 8;
/** How a file's entry says that a password opens it, by 256-bit AES over deflated bytes, and what it needs to be read. */
const open = { version: 20, flags: UTF8_NAMES, method: DEFLATED, extra: [] };
const locked = {
  version: 51,
  flags: UTF8_NAMES | 1,
  method: 99,
  extra: [...shorts(0x9901, 7, 2), ...new TextEncoder().encode('AE'), 3, ...shorts(DEFLATED)],
};
/** Always the same day, 1 January 1980, so that equal contents give equal archives. */
const TIME = 0;
const DATE = 0x21;
const NONE = 0;

/**
 * A ZIP archive of files that are in memory, in this order.
 *
 *     await writeZip([{ name: 'data/cases.jsonl', bytes }, { name: 'manifest.json', bytes: manifest }]);
 *
 * `lock` encrypts each file, in the form that other programs ask a password for.
 */
export async function writeZip(
  entries: readonly ZipEntry[],
  lock?: (packed: Uint8Array<ArrayBuffer>) => Uint8Array<ArrayBuffer>,
): Promise<Uint8Array<ArrayBuffer>> {
  const { version, flags, method, extra } = lock ? locked : open;
  const files: Uint8Array<ArrayBuffer>[] = [];
  const directory: Uint8Array<ArrayBuffer>[] = [];
  let place = 0;
  for (const { name, bytes } of entries) {
    const path = new TextEncoder().encode(name);
    const deflated = await deflate(bytes, 'deflate-raw');
    const packed = lock ? lock(deflated) : deflated;
    const facts = [
      ...shorts(version, flags, method, TIME, DATE),
      // A locked file has a better proof, and its checksum would give some of it away.
      ...longs(lock ? NONE : crc32(bytes), packed.length, bytes.length),
      ...shorts(path.length, extra.length),
    ];
    const head = Uint8Array.from([...longs(0x04034b50), ...facts, ...path, ...extra]);
    const comment = NONE;
    const disk = NONE;
    const kind = NONE;
    const rights = NONE;
    const entry = [
      ...longs(0x02014b50),
      ...shorts(version),
      ...facts,
      ...shorts(comment, disk, kind),
      ...longs(rights, place),
      ...path,
      ...extra,
    ];
    files.push(head, packed);
    directory.push(Uint8Array.from(entry));
    place += head.length + packed.length;
  }
  const size = sumOf(directory, ({ length }) => length);
  if (entries.length > MOST_FILES || place + size > MOST_BYTES) {
    throw new RangeError('Too much for one ZIP archive');
  }
  const disk = NONE;
  const comment = NONE;
  const count = entries.length;
  const end = [
    ...longs(0x06054b50),
    ...shorts(disk, disk, count, count),
    ...longs(size, place),
    ...shorts(comment),
  ];
  return new Uint8Array(await new Blob([...files, ...directory, Uint8Array.from(end)]).arrayBuffer());
}

/** Numbers of two bytes each, the low byte first. */
function shorts(...numbers: readonly number[]): number[] {
  return numbers.flatMap((number) => [number & 0xff, number >>> 8]);
}

/** Numbers of four bytes each, the lowest byte first. */
function longs(...numbers: readonly number[]): number[] {
  return numbers.flatMap((number) => shorts(number & 0xffff, number >>> 16));
}
