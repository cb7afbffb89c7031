import type { ImportEncoding } from '#core/codes/imports.ts';
import { readWindows1252 } from '#core/data/windows-1252.ts';
import { UnusableFile } from './table.ts';

/** How a text file was written, where its bytes tell. */
export function encodingOf(bytes: Uint8Array): ImportEncoding {
  if (isUtf8(bytes)) return 'utf-8';
  // An Arabic word is a row of letters beyond ASCII, which French never has three of. French reads alike in both.
  return /[\xc0-\xff]{3}/.test(Buffer.from(bytes).toString('latin1')) ? 'windows-1256' : 'windows-1252';
}

export function decodeText(bytes: Uint8Array, encoding: ImportEncoding): string {
  // What Excel calls "Unicode text".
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
