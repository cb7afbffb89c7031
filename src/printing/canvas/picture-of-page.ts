/*
 * Turns a page into a canvas in layers: white ground, watermark, then marks, so that the content
 * covers the watermark.
 */
import type { Page } from '../pdf/page.ts';
import { POINTS } from '../pdf/page-format.ts';
import { paintMarks } from './paint-marks.ts';

/** Draws a page at a resolution of `dpi` dots per inch. */
export function pictureOfPage({ width, height, marks, watermark }: Page, dpi: number): HTMLCanvasElement {
  const scale = dpi / POINTS;
  const canvas = document.createElement('canvas');
  canvas.width = Math.ceil(width * scale);
  canvas.height = Math.ceil(height * scale);
  const context = canvas.getContext('2d')!;
  // From here on, coordinates are in the unit of the page.
  context.scale(scale, scale);
  context.fillStyle = 'white';
  context.fillRect(0, 0, width, height);
  if (watermark) {
    context.save();
    // The watermark is turned around the middle of the page, where its coordinates start.
    context.translate(width / 2, height / 2);
    context.rotate(-Math.PI / 4);
    paintMarks(context, [watermark]);
    context.restore();
  }
  paintMarks(context, marks);
  return canvas;
}
