import type { PaperDocument } from '#documents/document.ts';
import type { Measure } from '../fonts/font.ts';
import { flow } from '../layout/flow.ts';
import { layOutBlock, type Piece } from '../layout/lay-out-block.ts';
import type { Pictures } from '../layout/pictures.ts';
import type { Sheet } from '../layout/sheet.ts';
import { blank, heightOf, joined, type Strip } from '../layout/strip.ts';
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
      pages: flow(withClosing(document, blocks, sheet.gap, pageHeight / 2), sheet.gap, pageHeight),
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

/** A signature says nothing on a sheet of its own: what stands above it, from the last rule on, goes there too. */
function withClosing(
  { blocks }: PaperDocument,
  pieces: readonly (readonly Piece[])[],
  gap: number,
  mostHeight: number,
): readonly (readonly Piece[])[] {
  const start = blocks.findLastIndex((block) => block.kind === 'divider' && block.light);
  if (start < 0 || !blocks.slice(start).some(({ kind }) => kind === 'signatures')) return pieces;
  const closing = joined(
    pieces.slice(start).flatMap((block) => [...block.flatMap(({ strips }) => strips), blank(gap)]),
  );
  return closing.height > mostHeight ? pieces : [...pieces.slice(0, start), [{ strips: [closing] }]];
}
