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

/** If the last page is filled to no more than this part, a tighter layout may save it. */
const NEARLY_NOTHING = 0.5;

/** Lays out a document normally, or more tightly if that saves an almost empty last page. */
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

/**
 * Joins blocks that belong together, so that they stay on one page. Groups that are higher than `mostHeight` can still
 * be divided.
 */
function together(
  { blocks }: PaperDocument,
  pieces: readonly (readonly Piece[])[],
  gap: number,
  mostHeight: number,
): readonly (readonly Piece[])[] {
  const parts = [...pieces];
  /** Joins the pieces of several blocks to one. */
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

/**
 * Where the end of the document begins that must stay together. A signature alone on a page would be meaningless, so
 * everything from the last rule on goes with it.
 */
function closingOf(blocks: readonly DocBlock[]): number {
  const start = blocks.findLastIndex((block) => block.kind === 'divider' && block.light);
  return blocks.slice(start).some(({ kind }) => kind === 'signatures') ? start : -1;
}
