import { joinBytes } from '#core/data/join-bytes.ts';
import { bytesInRow, type MonoBitmap } from '../canvas/mono-bitmap.ts';

/** The height of a strip in dots. Small printers cannot store more of a picture at once. */
const BAND = 128;

/** The commands that print a picture, in strips. */
export function escPosRasterImage({ width, height, data }: MonoBitmap): Uint8Array {
  const row = bytesInRow(width);
  const bands = Array.from({ length: Math.ceil(height / BAND) }, (_, index) => {
    const top = index * BAND;
    const rows = Math.min(BAND, height - top);
    const start = [0x1d, 0x76, 0x30, 0, row & 0xff, row >> 8, rows & 0xff, rows >> 8];
    return [Uint8Array.from(start), data.subarray(top * row, (top + rows) * row)];
  });
  return joinBytes(bands.flat());
}
