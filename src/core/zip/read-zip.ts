/**
 * Reads a ZIP archive in parts, without holding all of it in memory. The end record leads to the
 * directory, the directory gives a map of files, and a file's own bytes are read only when its
 * `content()` is iterated. The source must therefore stay readable for as long as contents are
 * wanted. Positions count from the start of the archive.
 */
type Bytes = Uint8Array<ArrayBuffer>;

/** An archive that can be read in parts. */
export interface ZipSource {
  readonly size: number;
  /**
   * Gives the bytes from `from` up to, but not including, `to`. A shorter result is continued from
   * where it stopped; an empty one counts as the end.
   */
  read(from: number, to: number): Promise<Bytes>;
}

export interface ZippedFile {
  readonly name: string;
  readonly size: number;
  /** The contents, piece by piece. Throws a `ZipDamagedError` if the length differs from what the archive says. */
  content(): AsyncGenerator<Bytes>;
}

/** The file is no ZIP archive, or of a kind that this app does not write. */
class ZipDamagedError extends Error {
  override name = 'ZipDamagedError';
}

const END = 22;
/**
 * The comment after the end record has a two-byte length, so it can push the record this far from
 * the end.
 */
const LONGEST_COMMENT = 0xffff;
/**
 * In a four-byte position, this value says to look in the longer field.
 */
const FAR = 0xffff_ffff;
const PIECE = 256 * 1024;

/** The files of an archive by name, read from the directory at its end. */
export async function readZip(source: ZipSource): Promise<ReadonlyMap<string, ZippedFile>> {
  const { start, size } = await findDirectory(source);
  // Checked before reading, so that a damaged size does not ask for a huge range.
  if (start + size > source.size) throw new ZipDamagedError('the directory lies outside');
  const directory = await viewOf(source, start, start + size);
  const files = new Map<string, ZippedFile>();
  for (let at = 0; at + 46 <= directory.byteLength; ) {
    // Signatures are compared in byte order, high byte first; the numbers are stored low byte
    // first, hence `true` elsewhere.
    if (directory.getUint32(at) !== 0x504b0102) throw new ZipDamagedError('no entry where one should be');
    const [pathLength, extraLength, commentLength] = [28, 30, 32].map((place) =>
      directory.getUint16(at + place, true),
    ) as [number, number, number];
    const extra = at + 46 + pathLength;
    // An entry is 46 fixed bytes plus three variable parts: a name of 5 bytes with no extra or
    // comment puts the next entry 51 bytes on.
    const next = extra + extraLength + commentLength;
    if (next > directory.byteLength) throw new ZipDamagedError('an entry is cut off');
    const name = new TextDecoder().decode(new Uint8Array(directory.buffer, at + 46, pathLength));
    const place = directory.getUint32(at + 42, true);
    const entry = {
      name,
      method: directory.getUint16(at + 10, true),
      packedSize: directory.getUint32(at + 20, true),
      size: directory.getUint32(at + 24, true),
      place: place === FAR ? farPlace(directory, extra, extraLength) : place,
    };
    // If a name occurs twice, the later entry replaces the earlier one.
    files.set(name, { name, size: entry.size, content: () => contentOf(source, entry) });
    at = next;
  }
  return files;
}

async function findDirectory(source: ZipSource): Promise<{ start: number; size: number }> {
  // The last 20 bytes leave room for the locator that precedes the end record in long archives.
  const from = Math.max(0, source.size - END - LONGEST_COMMENT - 20);
  const tail = await viewOf(source, from, source.size);
  let end = tail.byteLength - END;
  // Searches backwards, as a comment of unknown length may follow the record.
  while (end >= 0 && tail.getUint32(end) !== 0x504b0506) end--;
  if (end < 0) throw new ZipDamagedError('no end');
  const locator = end - 20;
  // Without a locator, the usual four-byte fields hold the true values.
  if (locator < 0 || tail.getUint32(locator) !== 0x504b0607) {
    return { size: tail.getUint32(end + 12, true), start: tail.getUint32(end + 16, true) };
  }
  const place = Number(tail.getBigUint64(locator + 8, true));
  const longEnd = await viewOf(source, place, place + 56);
  if (longEnd.byteLength < 56 || longEnd.getUint32(0) !== 0x504b0606)
    throw new ZipDamagedError('no long end');
  return { size: Number(longEnd.getBigUint64(40, true)), start: Number(longEnd.getBigUint64(48, true)) };
}

/** The position of a file beyond four gigabytes, which needs the longer field. */
function farPlace(directory: DataView, extra: number, length: number): number {
  // Each extra field is a two-byte id, a two-byte length and its data; the position is field 1, as
  // `ZipLayout.head` writes it.
  for (let at = extra; at + 12 <= extra + length; at += 4 + directory.getUint16(at + 2, true)) {
    if (directory.getUint16(at, true) === 1) return Number(directory.getBigUint64(at + 4, true));
  }
  // Without the longer field the value is meant literally: a file at exactly 4,294,967,295 gets
  // none from `ZipLayout`.
  return FAR;
}

interface Entry {
  readonly name: string;
  readonly method: number;
  readonly packedSize: number;
  readonly size: number;
  readonly place: number;
}

async function* contentOf(
  source: ZipSource,
  { name, method, packedSize, size, place }: Entry,
): AsyncGenerator<Bytes> {
  const head = await viewOf(source, place, place + 30);
  if (head.byteLength < 30 || head.getUint32(0) !== 0x504b0304) throw new ZipDamagedError(`${name}: no file`);
  // The lengths come from the file's own header, as its extra part can differ from the
  // directory's: a far position adds 12 bytes there only.
  const start = place + 30 + head.getUint16(26, true) + head.getUint16(28, true);
  if (method !== 0 && method !== 8) throw new ZipDamagedError(`${name}: packed in an unknown way`);
  const packed = piecesOf(source, start, start + packedSize);
  const pieces = method === 8 ? packed.pipeThrough(new DecompressionStream('deflate-raw')) : packed;
  const reader = pieces.getReader();
  let length = 0;
  try {
    for (;;) {
      // Failed reads and broken compressed data both surface here, and get the file's name.
      const { done, value } = await reader.read().catch((error: unknown) => {
        throw new ZipDamagedError(`${name}: ${error}`);
      });
      if (done) break;
      length += value.length;
      // A file that unpacks to more than its stated size could fill the memory.
      if (length > size) break;
      yield value;
    }
  } finally {
    // Also runs when the consumer stops early. A failure to cancel is dropped so that it does not
    // hide the first error.
    await reader.cancel().catch(() => {});
  }
  if (length !== size) throw new ZipDamagedError(`${name}: not as long as it should be`);
}

function piecesOf(source: ZipSource, start: number, end: number): ReadableStream<Bytes> {
  let from = start;
  return new ReadableStream({
    async pull(stream) {
      if (from >= end) return stream.close();
      const piece = await source.read(from, Math.min(from + PIECE, end));
      // Without this, a source that ends too soon would be asked for the same range forever.
      if (piece.length === 0) return stream.close();
      from += piece.length;
      stream.enqueue(piece);
    },
  });
}

async function viewOf(source: ZipSource, from: number, to: number): Promise<DataView<ArrayBuffer>> {
  // Copied, as the bytes may be part of a larger buffer.
  return new DataView((await source.read(from, to)).slice().buffer);
}
