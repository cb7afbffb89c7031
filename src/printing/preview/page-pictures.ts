import type { DocumentOutput } from '#documents/document.ts';
import { pictureOfBitmap } from '../canvas/mono-bitmap.ts';
import { paintMarks } from '../canvas/paint-marks.ts';
import type { Page } from '../pdf/page.ts';
import { pagesOf } from '../pdf/printable-pdf.ts';
import { drawTicket } from '../ticket/draw-ticket.ts';

/**
 * Draws what will come out of the printer, page by page. A receipt printer that takes commands is shown with its very
 * dots, anything else as the PDF that it gets.
 */
export async function pagePictures(
  printable: DocumentOutput,
  takesCommands: boolean,
): Promise<HTMLCanvasElement[]> {
  if (takesCommands && 'blocks' in printable && (printable.size === '80mm' || printable.size === '58mm')) {
    return [pictureOfBitmap(await drawTicket(printable, printable.size))];
  }
  return (await pagesOf(printable)).map(pictureOfPage);
}

/** 96 to the inch, and as many more as the screen has. */
function pictureOfPage({ width, height, marks, watermark }: Page): HTMLCanvasElement {
  const scale = (96 / 72) * devicePixelRatio;
  const canvas = document.createElement('canvas');
  canvas.width = Math.ceil(width * scale);
  canvas.height = Math.ceil(height * scale);
  const context = canvas.getContext('2d')!;
  context.scale(scale, scale);
  context.fillStyle = 'white';
  context.fillRect(0, 0, width, height);
  if (watermark) {
    context.save();
    context.translate(width / 2, height / 2);
    context.rotate(-Math.PI / 4);
    paintMarks(context, [watermark]);
    context.restore();
  }
  paintMarks(context, marks);
  return canvas;
}
