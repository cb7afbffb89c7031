import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { prepareZXingModule, type WriteInputBarcodeFormat, writeBarcode } from 'zxing-wasm/writer';

// For tests: draws what a camera would see.

/** Node.js has no server from which to load the file. */
export function wasmFile(path: string) {
  const file = readFileSync(createRequire(import.meta.url).resolve(path));
  return { overrides: { wasmBinary: new Uint8Array(file).buffer } };
}

prepareZXingModule(wasmFile('zxing-wasm/writer/zxing_writer.wasm'));

const zoom = 4;

/** A barcode on a grey picture, slightly out of focus. */
export async function photograph(text: string, format: WriteInputBarcodeFormat): Promise<ImageData> {
  const { symbol } = await writeBarcode(text, { format });
  const shade = (x: number, y: number) => {
    const column = Math.floor((x - 100) / zoom);
    const row = Math.floor((y - 100) / zoom);
    const inside = column >= 0 && column < symbol.width && row >= 0 && row < symbol.height;
    return inside ? (symbol.data[row * symbol.width + column] ?? 0) : 255;
  };
  const width = 800;
  const height = 400;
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
