import { breakLines } from '../layout/break-lines.ts';

// The printer's own letters are those of code page 1252; a few signs have a stand-in there.

const standIns: Readonly<Record<string, string>> = {
  '\u202f': ' ',
  '•': '*',
  '−': '-',
  '–': '-',
  '—': '-',
  '’': "'",
};

/** Whether the printer has all the letters of a text itself. */
export function isPrinterText(text: string): boolean {
  return [...text].every((character) => character.codePointAt(0)! <= 255 || character in standIns);
}

/** The bytes of a text. What would be a command, such as one that opens the till, becomes a space. */
export function encodeEscPosText(text: string): number[] {
  return Array.from(text, (character) => {
    const code = (standIns[character] ?? character).codePointAt(0)!;
    if (code < 32 || code === 127) return 32;
    return code <= 255 ? code : 63;
  });
}

/** Breaks a text into lines of so many characters. */
export function wrapText(text: string, columns: number): string[] {
  return breakLines(text, columns, ({ length }) => length);
}
