import type { DocumentOutput } from '#documents/document.ts';
import { pictureOfBitmap } from '../canvas/mono-bitmap.ts';
import { pictureOfPage } from '../canvas/picture-of-page.ts';
import { pagesOf } from '../pdf/printable-pdf.ts';
import { drawTicket } from '../ticket/draw-ticket.ts';
import type { TicketPaper } from '../ticket/ticket-sheet.ts';

/** In the pixels of a page. */
const LEAST_WIDTH = 320;

/**
 * Draws what will come out of the printer, page by page: with the very dots of a receipt printer on its roll, anything else
 * as the PDF that it gets.
 */
export async function pagePictures(
  printable: DocumentOutput,
  roll: TicketPaper | undefined,
): Promise<HTMLCanvasElement[]> {
  if (roll && 'blocks' in printable) return [pictureOfBitmap(await drawTicket(printable, roll))];
  // 96 to the inch, and as many more as the screen has. A small label is shown larger than it is.
  const dpiOf = (width: number) => Math.max(96, (72 * LEAST_WIDTH) / width) * devicePixelRatio;
  return (await pagesOf(printable)).map((page) => pictureOfPage(page, dpiOf(page.width)));
}
