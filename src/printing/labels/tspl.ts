import { joinBytes } from '#core/data/join-bytes.ts';
import type { LabelElement, LabelText, PrintLabel } from '#documents/label.ts';
import { bytesInRow } from '../canvas/mono-bitmap.ts';
import { barcodeInDots, dotsIn, qrInDots } from './dots.ts';
import { drawLabelText } from './draw-label.ts';

type Part = string | Uint8Array;

/** The printer's built-in fonts, with the size of their characters in dots. */
const fonts = [
  ['1', 8, 12],
  ['2', 12, 20],
  ['3', 16, 24],
  ['4', 24, 32],
  ['5', 32, 48],
] as const;

/** The TSPL program that prints a label. Texts that the built-in fonts cannot print are sent as pictures. */
export function tsplProgram(label: PrintLabel, copies: number, dpi: number): Uint8Array<ArrayBuffer> {
  const parts: Part[] = [
    `SIZE ${label.width} mm,${label.height} mm\r\n`,
    'GAP 2 mm,0 mm\r\nDIRECTION 1\r\nREFERENCE 0,0\r\nCLS\r\n',
    ...label.elements.flatMap((element) => commandsOf(element, dpi)),
    `PRINT 1,${copies}\r\n`,
  ];
  return joinBytes(parts.map((part) => (typeof part === 'string' ? new TextEncoder().encode(part) : part)));
}

function commandsOf(element: LabelElement, dpi: number): Part[] {
  switch (element.kind) {
    case 'text':
      return isKeyboardText(element.text) && !(element.isWhole && !fontFor(element, dpi))
        ? [textCommand(element, dpi)]
        : pictureCommand(element, dpi);
    case 'barcode': {
      const barcode = barcodeInDots(element, dpi);
      if (!barcode) return [];
      const { x, y, height, module } = barcode;
      return [`BARCODE ${x},${y},"128",${height},0,0,${module},${module},${quoted(element.data)}\r\n`];
    }
    case 'qr': {
      if (!isKeyboardText(element.data))
        throw new Error('A QR code of this printer holds plain characters only');
      const { x, y, module } = qrInDots(element, dpi);
      // Phones read model 2 only, and the printer's default is model 1.
      return [`QRCODE ${x},${y},M,${module},A,0,M2,${quoted(element.data)}\r\n`];
    }
  }
}

const usualFont = (size: number, dpi: number) =>
  fonts.findLast(([, , height]) => height <= dotsIn(size, dpi)) ?? fonts[0];

/** For a number that must not be shortened, a smaller font is chosen. */
function fontFor({ text, size, width }: LabelText, dpi: number) {
  const [, , highest] = usualFont(size, dpi);
  return fonts.findLast(
    ([, letter, height]) => height <= highest && letter * text.length <= dotsIn(width, dpi),
  );
}

function textCommand(element: LabelText, dpi: number): string {
  const { text, x, y, size, width, anchor } = element;
  const room = dotsIn(width, dpi);
  const [name, letter] = fontFor(element, dpi) ?? usualFont(size, dpi);
  const shown = text.slice(0, Math.floor(room / letter));
  const taken = letter * shown.length;
  const before = { left: 0, center: Math.floor(taken / 2), right: taken }[anchor];
  const start = Math.max(0, dotsIn(x, dpi) - before);
  return `TEXT ${start},${dotsIn(y, dpi)},"${name}",0,1,1,${quoted(shown)}\r\n`;
}

/** In TSPL pictures, 0 is black. */
function pictureCommand(element: LabelText, dpi: number): Part[] {
  const { x, y, bitmap } = drawLabelText(element, dpi);
  const head = `BITMAP ${x},${y},${bytesInRow(bitmap.width)},${bitmap.height},0,`;
  return [head, bitmap.data.map((byte) => byte ^ 0xff), '\r\n'];
}

/** Whether a text has only ordinary characters. A line break, for example, would begin a new command. */
function isKeyboardText(text: string): boolean {
  return /^[ -~]*$/.test(text);
}

function quoted(text: string): string {
  return `"${text.replaceAll('"', '\\["]')}"`;
}
