import { Paper } from '../paper.ts';
import type { BytesReader } from './bytes-reader.ts';

// The ZPL commands that the app uses. A label begins with ^XA and ends with ^XZ.

const sides = { L: 'start', C: 'middle', R: 'end' } as const;

/** Runs a program, and reports each label with its number of copies. */
export function runZpl(job: BytesReader, done: (paper: Paper, copies: number) => void): void {
  // The last height of a barcode moves QR codes down, also on the next label.
  let height = 10;
  while (!job.isAtEnd) {
    const program = job.until('^XZ\n');
    const paper = new Paper(numberOf(program, 'PW'), numberOf(program, 'LL'));
    // Cut up first: an expression for whole fields would read on to the end for each field that has none.
    for (const part of program.split('^FS').slice(0, -1)) {
      const [, x, y, field] = /\^FO(\d+),(\d+)(.*)$/s.exec(part) ?? [];
      if (field === undefined) continue;
      height = Number(/\^BY\d+,\d+,(\d+)/.exec(field)?.[1] ?? height);
      print(paper, field, Number(x), Number(y) + (field.includes('^BQ') ? height : 0));
    }
    done(paper, numberOf(program, 'PQ'));
  }
}

function print(paper: Paper, field: string, x: number, y: number): void {
  const data = unescaped(/\^FH\^FD(.*)$/s.exec(field)?.[1] ?? '');
  const text = /^\^A0N,(\d+),\d+\^FB(\d+),1,0,([LCR])/.exec(field);
  const bars = /^\^BY(\d+),2,(\d+)\^BCN,\d+,N,N,N,A/.exec(field);
  const qr = /^(?:\^BY[\d,]+)?\^BQN,2,(\d+)/.exec(field);
  const picture = /^\^GFA,\d+,\d+,(\d+),([\dA-F]*)$/.exec(field);
  if (text) {
    const align = sides[text[3] as keyof typeof sides];
    paper.write(data, { x, y, height: Number(text[1]), width: Number(text[2]), align });
  } else if (bars) paper.bars(data, x, y, Number(bars[1]), Number(bars[2]));
  else if (qr) paper.qr(data.replace(/^MA,/, ''), x, y, Number(qr[1]));
  else if (picture) paper.picture(Buffer.from(picture[2]!, 'hex'), Number(picture[1]), x, y);
  else throw new Error(`Unknown field ${field.slice(0, 20)}`);
}

/** Decodes a text such as `R_C3_A9paration`. */
function unescaped(data: string): string {
  const bytes = data.replace(/_([\dA-F]{2})/g, (_, code) => String.fromCharCode(Number.parseInt(code, 16)));
  return Buffer.from(bytes, 'latin1').toString();
}

function numberOf(program: string, command: string): number {
  return Number(new RegExp(`\\^${command}(\\d+)`).exec(program)?.[1] ?? 1);
}
