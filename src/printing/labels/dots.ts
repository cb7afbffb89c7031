import { barcodeModules } from '#documents/code-128.ts';
import type { LabelBarcode, LabelQr, PrintLabel } from '#documents/label.ts';
import { qrModules } from '../qr-modules.ts';

// Labels are described in millimetres and printed in dots. Printers have 203 or 300 dots per inch.

export function dotsIn(millimetres: number, dpi: number): number {
  return Math.round((millimetres * dpi) / 25.4);
}

export function labelInDots({ width, height }: PrintLabel, dpi: number): { width: number; height: number } {
  return { width: dotsIn(width, dpi), height: dotsIn(height, dpi) };
}

/** The preferred width of the thinnest bar, in millimetres. Long codes need thinner ones. */
const GOOD_MODULE = 0.25;

interface BarcodeInDots {
  readonly x: number;
  readonly y: number;
  readonly height: number;
  /** The width of the thinnest bar in dots, at least 1. */
  readonly module: number;
  readonly modules: readonly boolean[];
}

/** Undefined if the text cannot be written as a barcode. */
export function barcodeInDots(barcode: LabelBarcode, dpi: number): BarcodeInDots | undefined {
  const modules = barcodeModules(barcode.data);
  if (modules.length === 0) return undefined;
  const room = dotsIn(barcode.width, dpi);
  const module = Math.max(1, Math.min(dotsIn(GOOD_MODULE, dpi), Math.floor(room / modules.length)));
  const free = Math.max(0, room - module * modules.length);
  const x = dotsIn(barcode.x, dpi) + Math.floor(free / 2);
  return { x, y: dotsIn(barcode.y, dpi), height: dotsIn(barcode.height, dpi), module, modules };
}

export function qrInDots(qr: LabelQr, dpi: number) {
  const rows = qrModules(qr.data);
  const module = Math.max(1, Math.floor(dotsIn(qr.size, dpi) / rows.length));
  return { x: dotsIn(qr.x, dpi), y: dotsIn(qr.y, dpi), module, rows };
}
