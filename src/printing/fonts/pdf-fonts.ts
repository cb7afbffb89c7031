import { windows1252Letters } from '#core/data/windows-1252.ts';
import { withoutMarks } from '#core/l10n/isolate.ts';

// Every PDF reader has Helvetica. So the font need not be in the file, and its text can be searched and copied.

const bytes = new Map(
  Array.from({ length: 224 }, (_, index) => {
    const byte = index + 32;
    return [windows1252Letters[byte - 128] ?? String.fromCharCode(byte), byte];
  }),
)
  .set(' ', 32)
  .set('−', 127);

/** The minus sign is missing from the standard encoding, so it gets the unused byte 127. */
export const pdfEncoding = '<< /BaseEncoding /WinAnsiEncoding /Differences [127 /minus] >>';

const UNKNOWN = '?'.charCodeAt(0);

/** The width of each character, in thousandths of the font size. */
const regular = [
  278, 278, 355, 556, 556, 889, 667, 191, 333, 333, 389, 584, 278, 333, 278, 278, 556, 556, 556, 556, 556,
  556, 556, 556, 556, 556, 278, 278, 584, 584, 584, 556, 1015, 667, 667, 722, 722, 667, 611, 778, 722, 278,
  500, 667, 556, 833, 722, 778, 667, 778, 722, 667, 611, 722, 667, 944, 667, 667, 611, 278, 278, 278, 469,
  556, 333, 556, 556, 500, 556, 556, 278, 556, 556, 222, 222, 500, 222, 833, 556, 556, 556, 556, 333, 500,
  278, 556, 500, 722, 500, 500, 500, 334, 260, 334, 584, 584, 556, 350, 222, 556, 333, 1000, 556, 556, 333,
  1000, 667, 333, 1000, 350, 611, 350, 350, 222, 222, 333, 333, 350, 556, 1000, 333, 1000, 500, 333, 944, 350,
  500, 667, 278, 333, 556, 556, 556, 556, 260, 556, 333, 737, 370, 556, 584, 333, 737, 333, 400, 584, 333,
  333, 333, 556, 537, 278, 333, 333, 365, 556, 834, 834, 834, 611, 667, 667, 667, 667, 667, 667, 1000, 722,
  667, 667, 667, 667, 278, 278, 278, 278, 722, 722, 778, 778, 778, 778, 778, 584, 778, 722, 722, 722, 722,
  667, 667, 611, 556, 556, 556, 556, 556, 556, 889, 500, 556, 556, 556, 556, 278, 278, 278, 278, 556, 556,
  556, 556, 556, 556, 556, 584, 611, 556, 556, 556, 556, 500, 556, 500,
];
const bold = [
  278, 333, 474, 556, 556, 889, 722, 238, 333, 333, 389, 584, 278, 333, 278, 278, 556, 556, 556, 556, 556,
  556, 556, 556, 556, 556, 333, 333, 584, 584, 584, 611, 975, 722, 722, 722, 722, 667, 611, 778, 722, 278,
  556, 722, 611, 833, 722, 778, 667, 778, 722, 667, 611, 722, 667, 944, 667, 667, 611, 333, 278, 333, 584,
  556, 333, 556, 611, 556, 611, 556, 333, 611, 611, 278, 278, 556, 278, 889, 611, 611, 611, 611, 389, 556,
  333, 611, 556, 778, 556, 556, 500, 389, 280, 389, 584, 584, 556, 350, 278, 556, 500, 1000, 556, 556, 333,
  1000, 667, 333, 1000, 350, 611, 350, 350, 278, 278, 500, 500, 350, 556, 1000, 333, 1000, 556, 333, 944, 350,
  500, 667, 278, 333, 556, 556, 556, 556, 280, 556, 333, 737, 370, 556, 584, 333, 737, 333, 400, 584, 333,
  333, 333, 611, 556, 278, 333, 333, 365, 556, 834, 834, 834, 611, 722, 722, 722, 722, 722, 722, 1000, 722,
  667, 667, 667, 667, 278, 278, 278, 278, 722, 722, 778, 778, 778, 778, 778, 584, 778, 722, 722, 722, 722,
  667, 667, 611, 556, 556, 556, 556, 556, 556, 889, 556, 556, 556, 556, 556, 278, 278, 278, 278, 611, 611,
  611, 611, 611, 611, 611, 584, 611, 611, 611, 611, 611, 556, 611, 556,
];

/** Whether Helvetica has all characters of a text. It has no Arabic ones. */
export function fitsStandardPdfFonts(text: string): boolean {
  return Array.from(plain(text)).every((character) => bytes.has(character));
}

/** A text in the encoding of the PDF's fonts. */
export function pdfBytes(text: string): number[] {
  return Array.from(plain(text), (character) => bytes.get(character) ?? UNKNOWN);
}

/** In thousandths of the font size. */
export function helveticaWidth(text: string, isBold: boolean): number {
  const widths = isBold ? bold : regular;
  let width = 0;
  for (const character of plain(text)) width += widths[(bytes.get(character) ?? UNKNOWN) - 32]!;
  return width;
}

/** Replaces special spaces by ordinary ones, for people who copy an amount. Line breaks are already decided. */
function plain(text: string): string {
  return withoutMarks(text).replace(/[\u00a0\u202f]/g, ' ');
}
