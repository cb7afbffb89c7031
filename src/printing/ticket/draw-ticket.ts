import type { PrintDocument } from '#documents/document.ts';
import { textsOfBlock } from '#documents/texts-of-block.ts';
import { drawBitmap, type MonoBitmap } from '../canvas/mono-bitmap.ts';
import { loadFonts } from '../fonts/font.ts';
import { flow } from '../layout/flow.ts';
import { layOutBlock } from '../layout/lay-out-block.ts';
import { openPictures } from '../layout/pictures.ts';
import { mirrored } from '../layout/strip.ts';
import { type TicketPaper, ticketSheet } from './ticket-sheet.ts';

/** Draws a document dot by dot, as wide as a receipt printer's paper and as long as it gets. */
export async function drawTicket(document: PrintDocument, paper: TicketPaper): Promise<MonoBitmap> {
  const { blocks } = document;
  const [pictures] = await Promise.all([openPictures(blocks), loadFonts(blocks.flatMap(textsOfBlock))]);
  const sheet = ticketSheet(document, paper);
  const [ticket] = flow(
    blocks.map((block) => layOutBlock(block, sheet, pictures)),
    sheet.gap,
  );
  const { height, marks } = sheet.isRightToLeft ? mirrored(ticket!, sheet.width) : ticket!;
  return drawBitmap(sheet.width, Math.max(1, Math.ceil(height)), marks);
}
