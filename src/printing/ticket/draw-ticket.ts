/*
 * Turns a document into a one-bit picture for a receipt printer. `drawTicket` waits for pictures
 * and fonts, has `layOutTicket` place the blocks on a sheet measured in dots, and paints the
 * resulting marks. The layout is synchronous and can take another `measure`, so it also works
 * without a canvas.
 */
import type { PrintDocument } from '#documents/document.ts';
import { textsOfBlock } from '#documents/texts-of-block.ts';
import { drawBitmap, type MonoBitmap } from '../canvas/mono-bitmap.ts';
import { loadFonts, type Measure } from '../fonts/font.ts';
import { flow } from '../layout/flow.ts';
import { layOutBlock } from '../layout/lay-out-block.ts';
import { openPictures, type Pictures } from '../layout/pictures.ts';
import { mirrored, type Strip } from '../layout/strip.ts';
import { type TicketPaper, ticketSheet, ticketWidths } from './ticket-sheet.ts';

/** Draws a document at the resolution and width of a receipt printer. It can have any length. */
export async function drawTicket(document: PrintDocument, paper: TicketPaper): Promise<MonoBitmap> {
  const { blocks } = document;
  const [pictures] = await Promise.all([openPictures(blocks), loadFonts(blocks.flatMap(textsOfBlock))]);
  const { height, marks } = layOutTicket(document, paper, pictures);
  // A bitmap needs whole rows: a height of 812.4 becomes 813, and an empty ticket still gets one
  // row.
  return drawBitmap(ticketWidths[paper], Math.max(1, Math.ceil(height)), marks);
}

/** Load the fonts and pictures first. */
export function layOutTicket(
  document: PrintDocument,
  paper: TicketPaper,
  pictures: Pictures,
  measure?: Measure,
): Strip {
  const sheet = ticketSheet(document, paper, measure);
  const blocks = document.blocks.map((block) => layOutBlock(block, sheet, pictures));
  const ticket = flow(blocks, sheet.gap)[0]!;
  // Blocks are placed from left to right in either case, and the finished strip is mirrored across
  // the full paper width.
  return sheet.isRightToLeft ? mirrored(ticket, sheet.width) : ticket;
}
