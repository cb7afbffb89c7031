import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { beforeAll, expect, it } from 'vitest';
import * as reader from 'zxing-wasm/reader';
import * as writer from 'zxing-wasm/writer';
import { readImage } from './bundled-reader.ts';

const require = createRequire(import.meta.url);

/** Node.js has no server to load these from. */
const load = (path: string) => ({
  overrides: { wasmBinary: new Uint8Array(readFileSync(require.resolve(path))).buffer },
});

beforeAll(() => {
  reader.prepareZXingModule(load('zxing-wasm/reader/zxing_reader.wasm'));
  writer.prepareZXingModule(load('zxing-wasm/writer/zxing_writer.wasm'));
});

const zoom = 4;

/** A barcode as a camera sees it: somewhere on a grey picture, a little out of focus. */
async function photograph(text: string, format: writer.WriteInputBarcodeFormat): Promise<ImageData> {
  const { symbol } = await writer.writeBarcode(text, { format });
  const shade = (x: number, y: number) => {
    const [column, row] = [Math.floor((x - 100) / zoom), Math.floor((y - 100) / zoom)];
    const inside = column >= 0 && column < symbol.width && row >= 0 && row < symbol.height;
    return inside ? (symbol.data[row * symbol.width + column] ?? 0) : 255;
  };
  const [width, height] = [800, 400];
  const data = new Uint8ClampedArray(width * height * 4).fill(255);
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) {
      const blurred = (shade(x - 1, y) + 2 * shade(x, y) + shade(x + 1, y)) / 4;
      const pixel = (y * width + x) * 4;
      data.fill(40 + blurred * 0.6, pixel, pixel + 3);
    }
  }
  return { data, width, height, colorSpace: 'srgb' };
}

it.each([
  ['Code128', 'REP-00042'],
  ['Code39', 'SKU-77'],
  ['EAN13', '6130001234563'],
  ['EAN8', '96385074'],
  ['QRCode', 'https://suivi.example/t/4Zx9'],
  ['QRCode', 'شاشة A54'],
] as const)('reads a %s with %s', async (format, text) => {
  expect(await readImage(await photograph(text, format))).toEqual([text]);
});

it('finds nothing where there is no code', async () => {
  const blank = await photograph('1234', 'Code128');
  blank.data.fill(120);
  expect(await readImage(blank)).toEqual([]);
});
