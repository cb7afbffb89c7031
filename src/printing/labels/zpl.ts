import { toHex } from '#core/data/hex.ts';
import { fittingSize, type LabelElement, type LabelText, type PrintLabel } from '#documents/label.ts';
import { bytesInRow, type MonoBitmap } from '../canvas/mono-bitmap.ts';
import { barcodeInDots, dotsIn, labelInDots, qrInDots } from './dots.ts';
import { drawLabelText } from './draw-label.ts';

/** The ZPL program that prints a label. Texts that the built-in font cannot print are sent as pictures. */
export function zplProgram(label: PrintLabel, copies: number, dpi: number): string {
  const { width, height } = labelInDots(label, dpi);
  return [
    '^XA',
    '^CI28',
    `^PW${width}`,
    `^LL${height}`,
    '^LH0,0',
    ...label.elements.flatMap((element) => fieldOf(element, dpi) ?? []),
    `^PQ${copies}`,
    '^XZ',
    '',
  ].join('\n');
}

function fieldOf(element: LabelElement, dpi: number): string | undefined {
  switch (element.kind) {
    case 'text':
      return /^[ -~\u00a0-\u00ff]*$/.test(element.text)
        ? textField(element, dpi)
        : pictureField(element, dpi);
    case 'barcode': {
      const barcode = barcodeInDots(element, dpi);
      if (!barcode) return undefined;
      const { x, y, height, module } = barcode;
      return `^FO${x},${y}^BY${module},2,${height}^BCN,${height},N,N,N,A^FH^FD${fieldData(element.data)}^FS`;
    }
    case 'qr': {
      const { x, y, module } = qrInDots(element, dpi);
      // Printers move a QR code down by the height in the last ^BY, even that of another label.
      return `^FO${x},${Math.max(0, y - 1)}^BY2,2,1^BQN,2,${module}^FH^FDMA,${fieldData(element.data)}^FS`;
    }
  }
}

function textField(element: LabelText, dpi: number): string {
  const { x, y, width, bold, anchor } = element;
  const height = dotsIn(fittingSize(element), dpi);
  const letter = bold ? Math.round(height * 1.1) : height;
  const room = dotsIn(width, dpi);
  const [before, side] = { left: [0, 'L'], center: [Math.floor(room / 2), 'C'], right: [room, 'R'] }[
    anchor
  ] as [number, string];
  const start = Math.max(0, dotsIn(x, dpi) - before);
  const data = fieldData(fitLabelText(element));
  return `^FO${start},${dotsIn(y, dpi)}^A0N,${height},${letter}^FB${room},1,0,${side}^FH^FD${data}^FS`;
}

function pictureField(element: LabelText, dpi: number): string {
  const { x, y, bitmap } = drawLabelText(element, dpi);
  return `^FO${x},${y}${graphicField(bitmap)}^FS`;
}

function graphicField(bitmap: MonoBitmap): string {
  const { length } = bitmap.data;
  return `^GFA,${length},${length},${bytesInRow(bitmap.width)},${toHex(bitmap.data).toUpperCase()}`;
}

/**
 * The text as UTF-8. Characters that could be part of a command are written as hexadecimal numbers: `é^` becomes
 * `_C3_A9_5E`.
 */
function fieldData(text: string): string {
  return Array.from(new TextEncoder().encode(text), (byte) => {
    const isPlain = byte >= 0x20 && byte <= 0x7d && byte !== 0x5e && byte !== 0x5f;
    return isPlain ? String.fromCharCode(byte) : `_${toHex(Uint8Array.of(byte)).toUpperCase()}`;
  }).join('');
}

/** Shortens a text to its space. Only an estimate, because the width of the printer's characters is not known here. */
function fitLabelText({ text, end = '', width, size, isWhole }: LabelText): string {
  const room = Math.floor(width / (size * 0.55));
  if (isWhole || text.length <= room) return text;
  const left = Math.max(room - end.length, 0);
  const start = text.slice(0, left > 3 ? left - 3 : left);
  return start + (left > 3 ? '...' : '') + end;
}
