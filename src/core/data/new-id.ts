import { toHex } from './hex.ts';

/** The last id's time, and its number among those of the same millisecond. */
let last = { time: 0, count: 0 };

/** A new row's id: a lower-case UUID whose order is the order of creation (version 7), also within a millisecond. */
export function newId(now = Date.now(), bytes = randomBytes()): string {
  const time = now.toString(16).padStart(12, '0');
  // Begins in the lower half, so that thousands can follow.
  const first = ((bytes[6]! & 0x07) << 8) | bytes[7]!;
  const count = now === last.time ? Math.min(last.count + 1, 0xfff) : first;
  last = { time: now, count };
  bytes[6] = 0x70 | (count >> 8);
  bytes[7] = count & 0xff;
  bytes[8] = 0x80 | (bytes[8]! & 0x3f);
  const rest = toHex(bytes.subarray(6));
  return `${time.slice(0, 8)}-${time.slice(8)}-${rest.slice(0, 4)}-${rest.slice(4, 8)}-${rest.slice(8)}`;
}

let drawn = new Uint8Array();

/** Generated for many ids at a time, as each request takes longer than everything else here. */
function randomBytes(): Uint8Array {
  if (drawn.length === 0) drawn = crypto.getRandomValues(new Uint8Array(256 * 16));
  const bytes = drawn.subarray(0, 16);
  drawn = drawn.subarray(16);
  return bytes;
}

/** Whether a text has the form of a UUID, in either case of letters. */
export function isValidId(text: string): boolean {
  return /^[0-9a-f]{8}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{4}-[0-9a-f]{12}$/i.test(text);
}
