import type { DocumentOutput } from '#documents/document.ts';
import { pictureOfBitmap } from '../canvas/mono-bitmap.ts';
import { pictureOfPage } from '../canvas/picture-of-page.ts';
import { pagesOf } from '../pdf/printable-pdf.ts';
import { drawTicket } from '../ticket/draw-ticket.ts';
import type { TicketPaper } from '../ticket/ticket-sheet.ts';

/** The least width of a page on the screen, in pixels. */
const LEAST_WIDTH = 320;

/**
 * Draws what the printer will print, page by page. Receipts on a roll show the exact dots of the printer, everything
 * else the PDF.
 */
export async function pagePictures(
  printable: DocumentOutput,
  roll: TicketPaper | undefined,
): Promise<HTMLCanvasElement[]> {
  if (roll && 'blocks' in printable) return [pictureOfBitmap(await drawTicket(printable, roll))];
  // 96 dots per inch, times the screen's pixel ratio. Small labels are enlarged.
  const dpiOf = (width: number) => Math.max(96, (72 * LEAST_WIDTH) / width) * devicePixelRatio;
  return (await pagesOf(printable)).map((page) => pictureOfPage(page, dpiOf(page.width)));
}
