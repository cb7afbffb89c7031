/*
 * Turns the blocks of a document into ESC/POS bytes, one block after the other. `blockCommands`
 * picks a function by the kind of block; these lay text out by counting characters, because the
 * built-in fonts have a fixed width. The start commands choose the code page and must come first.
 * Each block puts back the bold, size, font and alignment that it changed, so blocks can follow
 * each other in any order. Only a barcode too wide for the printer's own command is sent as a
 * picture.
 */
import { sumOf } from '#core/data/group-by.ts';
import { joinBytes } from '#core/data/join-bytes.ts';
import { barcodeModules } from '#documents/code-128.ts';
import type {
  DocAlign,
  DocBlock,
  DocCode,
  DocPatternGrid,
  DocRow,
  DocSignatures,
  DocTable,
  DocText,
  DocTextStyle,
} from '#documents/document.ts';
import { textsOfBlock } from '#documents/texts-of-block.ts';
import { bytesInRow } from '../canvas/mono-bitmap.ts';
import { type TicketPaper, ticketWidths } from '../ticket/ticket-sheet.ts';
import { escPosRasterImage } from './escpos-raster.ts';
import { encodeEscPosText, isPrinterText, wrapText } from './escpos-text.ts';

// Prints documents with the printer's built-in fonts. That is fast, but limited to the characters of code page 1252.

/** The number of characters in a line, for the normal and the small font. */
interface Columns {
  readonly usual: number;
  readonly small: number;
}

/**
 * The small font fits a third more characters, rounded down: 32 becomes 42. `signatures` relies on
 * this ratio to put two fonts below each other.
 */
const columnsByPaper: Readonly<Record<TicketPaper, Columns>> = {
  '80mm': { usual: 48, small: 64 },
  '58mm': { usual: 32, small: 42 },
};

/**
 * `reset` switches each setting back by itself. The initialising command 1b 40 would do that too,
 * but would also drop the code page that `start` chose.
 */
const commands = {
  start: [0x1b, 0x40, 0x1b, 0x74, 16],
  boldOn: [0x1b, 0x45, 1],
  boldOff: [0x1b, 0x45, 0],
  smallOn: [0x1b, 0x4d, 1],
  smallOff: [0x1b, 0x4d, 0],
  reset: [0x1b, 0x45, 0, 0x1d, 0x21, 0, 0x1b, 0x4d, 0, 0x1b, 0x61, 0],
} as const;

const align = (where: DocAlign) => [0x1b, 0x61, { start: 0, center: 1, end: 2 }[where]];
const feed = (lines: number) => [0x1b, 0x64, lines];
const line = (text: string) => [...encodeEscPosText(text), 0x0a];

const styles: Readonly<
  Record<DocTextStyle, (columns: Columns) => { begin: readonly number[]; columns: number }>
> = {
  tiny: ({ small }) => ({ begin: commands.smallOn, columns: small }),
  small: ({ small }) => ({ begin: commands.smallOn, columns: small }),
  normal: ({ usual }) => ({ begin: [], columns: usual }),
  bold: ({ usual }) => ({ begin: commands.boldOn, columns: usual }),
  title: ({ usual }) => ({ begin: [...commands.boldOn, 0x1d, 0x21, 0x01], columns: usual }),
  // Letters are twice as wide here, so only half as many fit: 24 of 48. A title is only twice as
  // high and keeps the full count.
  huge: ({ usual }) => ({ begin: [...commands.boldOn, 0x1d, 0x21, 0x11], columns: usual / 2 }),
};

/**
 * Whether all blocks can be printed with the built-in fonts. Documents with pictures cannot: they are printed as one
 * picture.
 */
export function isTextModePrintable(blocks: readonly DocBlock[]): boolean {
  // A document without blocks passes too.
  return blocks.every((block) => block.kind !== 'logo' && textsOfBlock(block).every(isPrinterText));
}

/**
 * The commands that print a document on a roll, without cutting it. Only for blocks that pass `isTextModePrintable`.
 */
export function escPosBlocks(blocks: readonly DocBlock[], paper: TicketPaper): number[] {
  return [...commands.start, ...blocks.flatMap((block) => blockCommands(block, paper))];
}

function blockCommands(block: DocBlock, paper: TicketPaper): number[] {
  const columns = columnsByPaper[paper];
  switch (block.kind) {
    case 'text':
      return paragraph(block, columns);
    case 'row':
      return labelAndValue(block, columns);
    case 'divider':
      return line((block.light ? '-' : '=').repeat(columns.usual));
    case 'spacer':
      // A height of 10 gives 2.5, which becomes 3 lines. Low spacers still feed one line.
      return feed(Math.max(1, Math.round(block.height / 4)));
    case 'code':
      return codes(block, paper);
    case 'table':
      return table(block, columns.usual);
    case 'signatures':
      return signatures(block, columns);
    case 'pattern':
      return pattern(block);
    case 'logo':
      throw new Error('logos need raster mode');
  }
}

function paragraph({ text, style, align: where, boxed }: DocText, all: Columns): number[] {
  const { begin, columns } = styles[style](all);
  const lines = wrapText(text, columns);
  if (!boxed) return [...align(where), ...begin, ...lines.flatMap(line), ...commands.reset];
  // Two characters of margin on either side, as far as the line has room: a word of 9 letters gets
  // a frame of 13.
  const width = Math.min(Math.max(...lines.map(({ length }) => length)) + 4, columns);
  const frame = line('*'.repeat(width));
  // The lines are padded to the width of the frame, so the printer's own centring shifts them all
  // alike.
  const inside = lines.flatMap((words) => line(centred(words, width)));
  return [...align('center'), ...begin, ...frame, ...inside, ...frame, ...commands.reset];
}

function labelAndValue({ label, value, style, indent }: DocRow, all: Columns): number[] {
  // Titles in a row are only bold: twice as high, label and value would no longer look like one row.
  const { begin, columns } = styles[style === 'title' ? 'bold' : style](all);
  const start = ' '.repeat(indent) + label;
  // At least one space must stay between label and value. With 5 and 12 characters in 32 columns,
  // the value is padded to 27. Otherwise both are wrapped separately, and the value is aligned to
  // the end of lines of its own.
  const fits = start.length + 1 + value.length <= columns;
  const lines = fits
    ? [start + value.padStart(columns - start.length)]
    : [...wrapText(start, columns), ...wrapText(value, columns).map((words) => words.padStart(columns))];
  return [...begin, ...lines.flatMap(line), ...commands.reset];
}

function codes({ barcodeData, barcodeHeight, qrData }: DocCode, paper: TicketPaper): number[] {
  // The printer takes the height as a single byte, hence the limit: 40 gives 320, which becomes
  // 255.
  const dots = Math.min(Math.max(Math.round(barcodeHeight * 8), 1), 255);
  return [
    ...align('center'),
    ...(fitsInCharacters(barcodeData, paper)
      ? barcode(barcodeData, dots)
      : [...narrowBarcode(barcodeData, dots, paper), ...line(barcodeData)]),
    ...(qrData ? [0x0a, ...qrCode(qrData, paper === '80mm' ? 7 : 5)] : []),
    ...align('start'),
  ];
}

/** A Code 128 barcode with its text below. */
function barcode(text: string, height: number): number[] {
  const look = [0x1d, 0x68, height, 0x1d, 0x77, 2, 0x1d, 0x48, 2];
  // The prefix selects code set B of Code 128 and counts as data, so a text of 5 characters has
  // length 7.
  const data = [...ascii('{B'), ...ascii(text)];
  return [...look, 0x1d, 0x6b, 73, data.length, ...data];
}

/** Whether the printer's own barcode has room. Each character takes 11 times its thinnest bar, which has two dots. */
function fitsInCharacters(text: string, paper: TicketPaper): boolean {
  // A start and a check character are added to the text, and the stop sign takes 13 bars' widths.
  // So 13 characters need 2 * (11 * 15 + 13) = 356 dots, and 16 need 422.
  return 2 * (11 * (text.length + 2) + 13) <= ticketWidths[paper];
}

/** A barcode whose thinnest bar is one dot. Printers draw none of their own that thin, and leave out a wider one. */
function narrowBarcode(text: string, height: number, paper: TicketPaper): Uint8Array {
  const modules = barcodeModules(text);
  const width = ticketWidths[paper];
  const row = new Uint8Array(bytesInRow(width));
  const start = Math.floor((width - modules.length) / 2);
  for (const [place, isBlack] of modules.entries()) {
    const x = start + place;
    // The leftmost dot is the highest bit of its byte: x = 10 sets 0x20 in byte 1. One row is
    // enough, since the bars look the same at every height.
    if (isBlack) row[x >> 3]! |= 0x80 >> (x & 7);
  }
  return escPosRasterImage({ width, height, data: joinBytes(Array<Uint8Array>(height).fill(row)) });
}

function qrCode(text: string, moduleSize: number): number[] {
  const data = new TextEncoder().encode(text);
  const command = (parameters: readonly number[]) => {
    // The length has two bytes, the low one first, and counts the fixed parameters as well as the
    // data.
    return [0x1d, 0x28, 0x6b, parameters.length & 0xff, parameters.length >> 8, ...parameters];
  };
  // The order matters: the fourth command only stores the text in the printer, and the fifth
  // prints what is stored with the settings made before.
  return [
    ...command([0x31, 0x41, 0x32, 0]),
    ...command([0x31, 0x43, moduleSize]),
    ...command([0x31, 0x45, 0x31]),
    ...command([0x31, 0x50, 0x30, ...data]),
    ...command([0x31, 0x51, 0x30]),
  ];
}

function ascii(text: string): number[] {
  return Array.from(text, (character) => {
    const code = character.codePointAt(0)!;
    if (code < 32 || code > 126) throw new Error('A barcode has letters of ASCII only');
    return code;
  });
}

function table({ header, rows, weights, endAligned }: DocTable, columns: number): number[] {
  const sum = sumOf(weights);
  const widths = weights.map((weight) => Math.floor((columns * weight) / sum));
  const row = (cells: readonly string[]) => {
    const fitted = cells.map((cell, index) => {
      const isLast = index === cells.length - 1;
      // The last column takes what rounding down leaves over, so that rows fill the line: weights
      // 1, 1, 1 in 32 columns give 10, 10 and 12. Longer cells are cut to their column, which
      // keeps a row on one line.
      const width = isLast ? columns - sumOf(widths.slice(0, index)) : widths[index]!;
      const shown = cell.slice(0, width);
      return endAligned.includes(index) ? shown.padStart(width) : shown.padEnd(width);
    });
    return line(fitted.join(''));
  };
  return [
    ...commands.boldOn,
    ...row(header),
    ...commands.boldOff,
    ...rows.flatMap(({ cells }) => row(cells)),
  ];
}

function pattern({ digits }: DocPatternGrid): number[] {
  // Both forms are three characters wide, so the grid stays straight. It shows which digits are
  // used, not their order.
  const cell = (digit: number) => (digits.includes(digit) ? `[${digit}]` : ` ${digit} `);
  const rows = [1, 4, 7].map((first) => [first, first + 1, first + 2].map(cell).join(' '));
  return [...align('center'), ...rows.flatMap(line), ...align('start')];
}

function signatures({ captions }: DocSignatures, { usual, small }: Columns): number[] {
  const width = Math.floor(usual / captions.length);
  // The rules are printed in the normal font and the captions in the small one. On 58 mm paper,
  // two captions get 16 normal characters each, which is as wide as 21 small ones.
  const captionWidth = Math.floor((width * small) / usual);
  const rules = captions.map(() => centred('_'.repeat(width - 2), width));
  // One character less, so that neighbouring captions do not touch.
  const names = captions.map((caption) => wrapText(caption, captionWidth - 1));
  const height = Math.max(...names.map(({ length }) => length));
  // Puts the wrapped captions side by side, line by line. A caption with fewer lines is filled up
  // with spaces, or the next one would slide to the left.
  const below = Array.from({ length: height }, (_, row) =>
    line(names.map((words) => centred(words[row] ?? '', captionWidth)).join('')),
  );
  return [...feed(3), ...line(rules.join('')), ...commands.smallOn, ...below.flat(), ...commands.smallOff];
}

function centred(text: string, width: number): string {
  // An odd space goes to the end: 5 characters in 8 get one space before and two after. Longer
  // texts stay whole.
  return (' '.repeat(Math.max(0, Math.floor((width - text.length) / 2))) + text).padEnd(width);
}
