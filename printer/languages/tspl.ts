/*
 * Runs a label program command by command, drawing on the Paper that the last SIZE began. PRINT
 * hands that paper to the done callback, while unknown commands throw. Arguments are picked by
 * their position in the line.
 */
import { Paper } from '../paper.ts';
import type { BytesReader } from './bytes-reader.ts';

// The TSPL commands that the app uses, at 203 dots per inch.

const DOTS_PER_MM = 203 / 25.4;

const letters: Readonly<Record<string, readonly [width: number, height: number]>> = {
  1: [8, 12],
  2: [12, 20],
  3: [16, 24],
  4: [24, 32],
  5: [32, 48],
};

/** Runs a program, and reports each label with its number of copies. */
export function runTspl(job: BytesReader, done: (paper: Paper, copies: number) => void): void {
  let paper = new Paper(0);
  while (!job.isAtEnd) {
    // Pictures are handled before the line is split, because their raw bytes may contain commas or
    // line ends.
    const command = job.word();
    if (command === 'BITMAP') {
      const [x, y, rowBytes, rows] = Array.from({ length: 5 }, () => Number(job.until(',')));
      // In TSPL pictures, 0 is black.
      const data = job.take(rowBytes! * rows!).map((byte) => byte ^ 0xff);
      paper.picture(data, rowBytes!, x!, y!);
      job.until('\r\n');
      continue;
    }
    const values = valuesOf(job.until('\r\n').trimStart());
    const [x, y] = values.map(Number) as [number, number];
    switch (command) {
      case 'SIZE': {
        // A side of `60 mm` becomes 60 × 203 / 25.4 = 479.5, rounded to 480 dots.
        const [width, height] = values.map((side) => Math.round(Number.parseFloat(side) * DOTS_PER_MM));
        paper = new Paper(width!, height!);
        break;
      }
      case 'TEXT': {
        // A font that is not in the table throws here.
        const [width, height] = letters[values[2]!]!;
        const text = values[6]!;
        paper.write(text, { x, y, height, width: text.length * width });
        break;
      }
      case 'BARCODE':
        paper.bars(values[8]!, x, y, Number(values[6]), Number(values[3]));
        break;
      case 'QRCODE':
        if (values[6] !== 'M2') throw new Error('Phones do not read QR codes of model 1');
        paper.qr(values[7]!, x, y, Number(values[3]));
        break;
      case 'PRINT':
        // The second value is the number of copies: `PRINT 1,3` reports 3.
        done(paper, y);
        break;
      case 'CLS':
      case 'GAP':
      case 'DIRECTION':
      case 'REFERENCE':
        break;
      default:
        throw new Error(`Unknown command ${command}`);
    }
  }
}

/** Splits the values of a command: `16,24,"3",0,"a \["]quoted\["] word"` */
function valuesOf(line: string): string[] {
  // The quoted form is tried first, so commas within quotes do not split a text. An empty quoted
  // text still counts as a value, which keeps later positions right.
  return Array.from(line.matchAll(/"((?:\\\["\]|[^"])*)"|[^,]+/g), ([whole, quoted]) =>
    (quoted ?? whole).replaceAll('\\["]', '"'),
  );
}
