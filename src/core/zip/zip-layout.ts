const UTF8_NAMES = 0x0800;
const DEFLATED = 8;
/** How the entry of a file looks with and without a password, which means AES-256 over the compressed bytes. */
const open = { version: 20, flags: UTF8_NAMES, method: DEFLATED, extra: [] };
const locked = {
  version: 51,
  flags: UTF8_NAMES | 1,
  method: 99,
  extra: [...shorts(0x9901, 7, 2), ...new TextEncoder().encode('AE'), 3, ...shorts(DEFLATED)],
};
/** Always 1 January 1980, so that equal contents give equal archives. */
const TIME = 0;
const DATE = 0x21;
const NONE = 0;

/** The limits of the usual fields. Beyond them, longer fields follow. */
const MOST_BYTES = 0xffff_ffff;
const MOST_FILES = 0xffff;
const LONGER_FIELDS = 45;

interface PackedFile {
  /** A path with forward slashes. */
  readonly name: string;
  /** The size of the file itself. */
  readonly size: number;
  /** Its size when compressed. */
  readonly packedSize: number;
  readonly checksum: number;
}

/**
 * Writes the parts of a ZIP archive that surround the files, for archives that are written in pieces: `head` before each
 * compressed file, `end` after the last one.
 */
export class ZipLayout {
  readonly #form: typeof locked | typeof open;
  readonly #directory: Uint8Array<ArrayBuffer>[] = [];
  #place = 0;

  constructor(isLocked = false) {
    this.#form = isLocked ? locked : open;
  }

  head({ name, size, packedSize, checksum }: PackedFile): Uint8Array<ArrayBuffer> {
    if (size > MOST_BYTES || packedSize > MOST_BYTES)
      throw new RangeError(`Too large for an archive: ${name}`);
    const { version, flags, method, extra } = this.#form;
    const path = new TextEncoder().encode(name);
    const facts = [...shorts(flags, method, TIME, DATE), ...longs(checksum, packedSize, size)];
    const head = Uint8Array.from([
      ...longs(0x04034b50),
      ...shorts(version),
      ...facts,
      ...shorts(path.length, extra.length),
      ...path,
      ...extra,
    ]);
    const isFar = this.#place > MOST_BYTES;
    const where = isFar ? [...shorts(1, 8), ...longLongs(this.#place)] : [];
    const needs = isFar ? Math.max(version, LONGER_FIELDS) : version;
    const [comment, disk, kind, rights] = [NONE, NONE, NONE, NONE];
    this.#directory.push(
      Uint8Array.from([
        ...longs(0x02014b50),
        ...shorts(needs, needs),
        ...facts,
        ...shorts(path.length, where.length + extra.length, comment, disk, kind),
        ...longs(rights, Math.min(this.#place, MOST_BYTES)),
        ...path,
        ...where,
        ...extra,
      ]),
    );
    this.#place += head.length + packedSize;
    return head;
  }

  end(): Blob {
    const start = this.#place;
    const count = this.#directory.length;
    const directory = new Blob(this.#directory);
    const isLong = count > MOST_FILES || start + directory.size > MOST_BYTES;
    const [disk, disks, comment] = [NONE, 1, NONE];
    const longEnd = [
      ...longs(0x06064b50),
      ...longLongs(44),
      ...shorts(LONGER_FIELDS, LONGER_FIELDS),
      ...longs(disk, disk),
      ...longLongs(count, count, directory.size, start),
      ...longs(0x07064b50, disk),
      ...longLongs(start + directory.size),
      ...longs(disks),
    ];
    const files = Math.min(count, MOST_FILES);
    const end = [
      ...longs(0x06054b50),
      ...shorts(disk, disk, files, files),
      ...longs(Math.min(directory.size, MOST_BYTES), Math.min(start, MOST_BYTES)),
      ...shorts(comment),
    ];
    return new Blob([directory, Uint8Array.from([...(isLong ? longEnd : []), ...end])]);
  }
}

/** Numbers of two bytes each, the low byte first. */
function shorts(...numbers: readonly number[]): number[] {
  return numbers.flatMap((number) => [number & 0xff, (number >>> 8) & 0xff]);
}

/** Numbers of four bytes each, the lowest byte first. */
function longs(...numbers: readonly number[]): number[] {
  return numbers.flatMap((number) => shorts(number & 0xffff, number >>> 16));
}

/** Numbers of eight bytes each, the lowest byte first. */
function longLongs(...numbers: readonly number[]): number[] {
  return numbers.flatMap((number) => longs(number % 2 ** 32, Math.floor(number / 2 ** 32)));
}
