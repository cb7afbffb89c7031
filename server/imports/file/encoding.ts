import type { ImportEncoding } from '#core/codes/imports.ts';
import { readWindows1252 } from '#core/data/windows-1252.ts';
import { UnusableFile } from './table.ts';

/** Guesses the encoding of a text file. */
export function encodingOf(bytes: Uint8Array): ImportEncoding {
  if (isUtf8(bytes)) return 'utf-8';
  // Three letters beyond ASCII in a row occur in Arabic words but not in French. For French text both encodings give
  // the same.
  return /[\xc0-\xff]{3}/.test(Buffer.from(bytes).toString('latin1')) ? 'windows-1256' : 'windows-1252';
}

export function decodeText(bytes: Uint8Array, encoding: ImportEncoding): string {
  // UTF-16, which Excel calls "Unicode text".
  const [first, second] = bytes;
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes);
  const text = encoding === 'windows-1252' ? readWindows1252(bytes) : new TextDecoder(encoding).decode(bytes);
  if (text.slice(0, 1_000).includes('\0')) throw new UnusableFile('other_kind');
  return text;
}

function isUtf8(bytes: Uint8Array): boolean {
  if (bytes[0] === 0xff && bytes[1] === 0xfe) return true;
  try {
    new TextDecoder('utf-8', { fatal: true }).decode(bytes);
    return true;
  } catch {
    return false;
  }
}
