import type { DocBlock, PaperDocument } from '#documents/document.ts';
import type { Measure } from '../fonts/font.ts';
import { flow } from '../layout/flow.ts';
import { layOutBlock, type Piece } from '../layout/lay-out-block.ts';
import type { Pictures } from '../layout/pictures.ts';
import type { Sheet } from '../layout/sheet.ts';
import { blank, heightOf, type Strip } from '../layout/strip.ts';
import { densities, pdfSheet } from './pdf-sheet.ts';

interface FittedPages {
  readonly sheet: Sheet;
  readonly pages: readonly Strip[];
}

/** How much may be too much for one page less, as a part of a page, for a tighter setting to be tried. */
const NEARLY_NOTHING = 0.5;

/** Sets a document as it usually looks, or tighter where that saves a sheet with a few lines on it. */
export function fitPages(
  document: PaperDocument,
  pictures: Pictures,
  { pageHeight, measure }: { pageHeight: number; measure: Measure | undefined },
): FittedPages {
  const set = (density: (typeof densities)[number]): FittedPages => {
    const sheet = pdfSheet(document, { measure, density });
    const blocks = document.blocks.map((block) => layOutBlock(block, sheet, pictures));
    return {
      sheet,
      pages: flow(together(document, blocks, sheet.gap, pageHeight / 2), sheet.gap, pageHeight),
    };
  };
  const [usual, ...tighter] = densities;
  const asUsual = set(usual);
  if (asUsual.pages.length < 2) return asUsual;
  const tooMuch = heightOf(asUsual.pages) - (asUsual.pages.length - 1) * pageHeight;
  if (tooMuch > NEARLY_NOTHING * pageHeight) return asUsual;
  for (const density of tighter) {
    const fitted = set(density);
    if (fitted.pages.length < asUsual.pages.length) return fitted;
  }
  return asUsual;
}

/** What says little alone stays on one page, unless it would take more than `mostHeight` of that. */
function together(
  { blocks }: PaperDocument,
  pieces: readonly (readonly Piece[])[],
  gap: number,
  mostHeight: number,
): readonly (readonly Piece[])[] {
  const parts = [...pieces];
  /** Makes one part of several, in place of the first. */
  function join(start: number, end: number): void {
    const all = parts.slice(start, end).filter((part) => part.length > 0);
    const strips = all.flatMap((part, index) => [
      ...(index > 0 ? [blank(gap)] : []),
      ...part.flatMap((piece) => piece.strips),
    ]);
    if (heightOf(strips) > mostHeight) return;
    parts.fill([], start, end);
    parts[start] = [{ strips }];
  }

  let start = 0;
  for (const [index, { staysWithNext }] of blocks.entries()) {
    if (staysWithNext) continue;
    if (index > start) join(start, index + 1);
    start = index + 1;
  }
  const closing = closingOf(blocks);
  if (closing >= 0) join(closing, blocks.length);
  return parts;
}

/** A signature says nothing on a sheet of its own: what stands above it, from the last rule on, goes there too. */
function closingOf(blocks: readonly DocBlock[]): number {
  const start = blocks.findLastIndex((block) => block.kind === 'divider' && block.light);
  return blocks.slice(start).some(({ kind }) => kind === 'signatures') ? start : -1;
}
