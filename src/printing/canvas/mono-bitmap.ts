import type { Mark } from '../layout/marks.ts';
import { paintMarks } from './paint-marks.ts';

/** A black and white picture in the form that printers use. */
export interface MonoBitmap {
  readonly width: number;
  readonly height: number;
  /**
   * Row by row, one bit for each dot. A set bit is black, the highest bit is the leftmost dot, and each row begins with
   * a new byte.
   */
  readonly data: Uint8Array;
}

export function bytesInRow(width: number): number {
  return Math.ceil(width / 8);
}

/** Draws marks and turns each dot black or white. */
export function drawBitmap(width: number, height: number, marks: readonly Mark[]): MonoBitmap {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d', { willReadFrequently: true })!;
  context.fillStyle = 'white';
  context.fillRect(0, 0, width, height);
  paintMarks(context, marks.map(onWholeDots));
  return toMonoBitmap(context.getImageData(0, 0, width, height));
}

/** Moves bars to whole dots. Otherwise some would be printed thicker than others. */
function onWholeDots(mark: Mark): Mark {
  return mark.kind === 'bars' ? { ...mark, x: Math.round(mark.x), y: Math.round(mark.y) } : mark;
}

/** Darker values become black. */
const threshold = 160;

function toMonoBitmap({
  width,
  height,
  data: pixels,
}: Pick<ImageData, 'width' | 'height' | 'data'>): MonoBitmap {
  const rowBytes = bytesInRow(width);
  const data = new Uint8Array(rowBytes * height);
  for (let y = 0, pixel = 0; y < height; y++) {
    for (let x = 0; x < width; x++, pixel += 4) {
      const light = (299 * pixels[pixel]! + 587 * pixels[pixel + 1]! + 114 * pixels[pixel + 2]!) / 1000;
      if (light < threshold) data[y * rowBytes + (x >> 3)]! |= 0x80 >> (x & 7);
    }
  }
  return { width, height, data };
}

/** The picture as a canvas, for the screen or a PDF. */
export function pictureOfBitmap(bitmap: MonoBitmap): HTMLCanvasElement {
  const { width, height, data } = bitmap;
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const image = new ImageData(width, height);
  const pixels = new Uint32Array(image.data.buffer);
  const rowBytes = bytesInRow(width);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const isBlack = data[y * rowBytes + (x >> 3)]! & (0x80 >> (x & 7));
      pixels[y * width + x] = isBlack ? 0xff000000 : 0xffffffff;
    }
  }
  canvas.getContext('2d')!.putImageData(image, 0, 0);
  return canvas;
}
