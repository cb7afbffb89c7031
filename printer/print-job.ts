import { BytesReader, CutOff } from './languages/bytes-reader.ts';
import { EscPosPrinter } from './languages/escpos.ts';
import { runTspl } from './languages/tspl.ts';
import { runZpl } from './languages/zpl.ts';
import type { Paper } from './paper.ts';

/** A printed ticket or label. */
export interface Print {
  readonly paper: Paper;
  readonly copies: number;
  /** Why the print is incomplete: the connection broke off, or a command is unknown. */
  readonly problem?: string;
}

/** Marks a print as incomplete because the connection broke off. */
export const cutOff = (print: Print): Print => ({ ...print, problem: 'cut off' });

/** Prints the data of one connection, in whichever language it is. */
export function printJob(bytes: Buffer): Print[] {
  const prints: Print[] = [];
  const done = (paper: Paper, copies = 1) => void prints.push({ paper, copies });
  const job = new BytesReader(bytes);
  const roll = new EscPosPrinter(done);
  const start = bytes.toString('latin1', 0, 5);
  try {
    if (start.startsWith('^XA')) runZpl(job, done);
    else if (start === 'SIZE ') runTspl(job, done);
    else roll.run(job);
    roll.finish();
  } catch (error) {
    const problem = error instanceof CutOff ? 'cut off' : String(error);
    prints.push({ paper: roll.tearOff(), copies: 1, problem });
  }
  return prints;
}
