import type { Font } from '../fonts/font.ts';

// What is printed, and where. Layouts produce marks, which are then drawn on a canvas or in a PDF. Lengths are in the
// unit of the paper (dots of a printer or points of a PDF), from its top left corner.

export interface TextMark {
  readonly kind: 'text';
  /** From left to right. */
  readonly runs: readonly TextRun[];
  readonly x: number;
  /** The baseline of the text. */
  readonly y: number;
  readonly width: number;
  /** From 0 (black) to 1 (white). */
  readonly shade?: number;
}

/** A piece of text in one font and one direction. */
export interface TextRun {
  readonly text: string;
  readonly font: Font;
  readonly isRightToLeft: boolean;
  readonly width: number;
}

/** Black rectangles, such as a line, a frame or a barcode. Their positions are relative to the mark. */
export interface BarsMark {
  readonly kind: 'bars';
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly bars: readonly Bar[];
  readonly shade?: number;
  /** For a code on a page: the size of the printer's dots, if its bars are only a few of them wide. */
  readonly dot?: number | undefined;
}

export interface Bar {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

interface PictureMark {
  readonly kind: 'picture';
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  readonly picture: CanvasImageSource;
}

/** An unlock pattern in a square. */
export interface PatternMark {
  readonly kind: 'pattern';
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly digits: readonly number[];
}

export type Mark = TextMark | BarsMark | PictureMark | PatternMark;

export function rule(x: number, y: number, width: number, height: number, shade = 0): BarsMark {
  return { kind: 'bars', x, y, width, bars: [{ x: 0, y: 0, width, height }], shade };
}

/** Converts a row of modules to bars. Black neighbours become one bar. */
function barsOf(modules: readonly boolean[], module: number, y: number, height: number): Bar[] {
  const bars: Bar[] = [];
  for (let start = 0; start < modules.length; start++) {
    if (!modules[start]) continue;
    const end = modules.indexOf(false, start);
    const length = (end < 0 ? modules.length : end) - start;
    bars.push({ x: start * module, y, width: length * module, height });
    start += length;
  }
  return bars;
}

interface BarcodePlace {
  readonly x: number;
  readonly y: number;
  /** The width of the thinnest bar. */
  readonly module: number;
  readonly height: number;
}

export function barcodeMark(modules: readonly boolean[], { x, y, module, height }: BarcodePlace): BarsMark {
  return { kind: 'bars', x, y, width: modules.length * module, bars: barsOf(modules, module, 0, height) };
}

export function qrMark(
  rows: readonly (readonly boolean[])[],
  x: number,
  y: number,
  module: number,
): BarsMark {
  const bars = rows.flatMap((row, index) => barsOf(row, module, index * module, module));
  return { kind: 'bars', x, y, width: rows.length * module, bars };
}

/** A code that was laid out in dots of a printer, in the unit of a page. `dot` is the size of one. */
export function codeOfDots(mark: BarsMark, dot: number): BarsMark {
  const bars = mark.bars.map(({ x, y, width, height }) => ({
    x: x * dot,
    y: y * dot,
    width: width * dot,
    height: height * dot,
  }));
  return { ...mark, x: mark.x * dot, y: mark.y * dot, width: mark.width * dot, bars, dot };
}

/**
 * The places of bars on a page. Those of a code begin with a dot of the printer, or some would be printed thicker than
 * others. They end a little before the next one, as many drivers blacken each dot that a bar touches.
 */
export function placedBars({ x, y, bars, dot }: BarsMark): Bar[] {
  if (!dot) return bars.map((bar) => ({ ...bar, x: x + bar.x, y: y + bar.y }));
  const [left, top] = [x, y].map((place) => Math.round(place / dot) * dot) as [number, number];
  return bars.map((bar) => ({
    x: left + bar.x + 0.1 * dot,
    y: top + bar.y,
    width: bar.width - 0.2 * dot,
    height: bar.height,
  }));
}

/** The runs of a line with their positions. */
export function placedRuns({ runs, x }: TextMark): (TextRun & { x: number })[] {
  let end = x;
  return runs.map((run) => {
    end += run.width;
    return { ...run, x: end - run.width };
  });
}
