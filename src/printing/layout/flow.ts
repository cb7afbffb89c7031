/*
 * Fills pages from top to bottom, moving a piece to the next page if it does not fit. A piece
 * higher than a page is split between its strips.
 */
import type { Piece } from './lay-out-block.ts';
import { blank, heightOf, joinedStrips, type Strip } from './strip.ts';

/** Distributes blocks over pages, with a gap below each. */
export function flow(
  blocks: readonly (readonly Piece[])[],
  gap: number,
  pageHeight = Number.POSITIVE_INFINITY,
): Strip[] {
  const pages: Strip[][] = [[]];
  let used = 0;
  let shownHeading: Piece['heading'];

  const put = (strips: readonly Strip[]) => {
    pages.at(-1)!.push(...strips);
    used += heightOf(strips);
  };
  const putHeading = ({ heading }: Piece) => {
    if (heading && heading !== shownHeading) put(heading);
    shownHeading = heading;
  };
  /** Begins a new page if there is not enough space left on this one. */
  const makeRoom = (height: number) => {
    // An empty page takes anything, so an oversized strip cannot leave blank pages behind it.
    if (used === 0 || used + height <= pageHeight + 0.01) return;
    pages.push([]);
    used = 0;
    // Forgotten so that a table continuing here gets its heading again.
    shownHeading = undefined;
  };

  for (const pieces of blocks) {
    if (pieces.length === 0) continue;
    for (const piece of pieces) {
      const heading = piece.heading === shownHeading ? [] : (piece.heading ?? []);
      makeRoom(heightOf(heading) + heightOf(piece.strips));
      for (const strip of piece.strips) {
        makeRoom(strip.height);
        putHeading(piece);
        put([strip]);
      }
    }
    // Added without `makeRoom`, so a gap alone never begins a page.
    put([blank(gap)]);
  }
  return pages.map(joinedStrips);
}
