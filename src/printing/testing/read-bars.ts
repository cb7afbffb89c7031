import { prepareZXingModule } from 'zxing-wasm/reader';
import { readImage } from '#core/ui/scan/bundled-reader.ts';
import { wasmFile } from '#core/ui/scan/photograph.ts';
import { type Bar, type Mark, placedBars } from '../layout/marks.ts';
import { POINTS } from '../pdf/page-format.ts';

prepareZXingModule(wasmFile('zxing-wasm/reader/zxing_reader.wasm'));

const MARGIN = 20;

/** Reads the barcodes and QR codes that these bars form, as a scanner would, in alphabetical order. For tests. */
export async function readBars(bars: readonly Bar[], width: number, height: number): Promise<string[]> {
  const picture = { width: width + 2 * MARGIN, height: height + 2 * MARGIN, colorSpace: 'srgb' } as const;
  const data = new Uint8ClampedArray(picture.width * picture.height * 4).fill(255);
  for (const bar of bars) {
    for (let row = 0; row < bar.height; row++) {
      const start = ((bar.y + row + MARGIN) * picture.width + bar.x + MARGIN) * 4;
      for (let pixel = start; pixel < start + bar.width * 4; pixel += 4) data.fill(0, pixel, pixel + 3);
    }
  }
  return (await readImage({ ...picture, data })).sort();
}

/** The codes of a page in dots, as drivers print them: each dot that a bar touches becomes black. */
export function printedCodes(marks: readonly Mark[], dpi: number): Bar[] {
  const codes = marks.flatMap((mark) => (mark.kind === 'bars' && mark.dot ? placedBars(mark) : []));
  const inDots = (points: number) => (points * dpi) / POINTS;
  return codes.map((bar) => {
    const [x, y] = [Math.floor(inDots(bar.x)), Math.floor(inDots(bar.y))];
    const right = Math.ceil(inDots(bar.x + bar.width));
    return { x, y, width: right - x, height: Math.ceil(inDots(bar.y + bar.height)) - y };
  });
}
