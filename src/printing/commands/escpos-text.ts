import { breakLines } from '../layout/break-lines.ts';

// The built-in fonts contain the characters of code page 1252. These characters are replaced by similar ones.

const standIns: Readonly<Record<string, string>> = {
  '\u202f': ' ',
  '•': '*',
  '−': '-',
  '–': '-',
  '—': '-',
  '’': "'",
};

/** Whether the built-in fonts have all characters of a text. */
export function isPrinterText(text: string): boolean {
  return [...text].every((character) => character.codePointAt(0)! <= 255 || character in standIns);
}

/**
 * The bytes of a text. Control characters become spaces, because they could be commands, such as the one that opens the
 * till.
 */
export function encodeEscPosText(text: string): number[] {
  return Array.from(text, (character) => {
    const code = (standIns[character] ?? character).codePointAt(0)!;
    if (code < 32 || code === 127) return 32;
    return code <= 255 ? code : 63;
  });
}

/** Breaks a text into lines of at most `columns` characters. */
export function wrapText(text: string, columns: number): string[] {
  return breakLines(text, columns, ({ length }) => length);
}
