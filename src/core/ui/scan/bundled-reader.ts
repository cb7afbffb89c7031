import { prepareZXingModule, type ReaderOptions, readBarcodes } from 'zxing-wasm/reader';
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url';
import { cleanedText } from '#core/data/cleaned-text.ts';

// Reads barcodes where the browser cannot. It is large and loaded when a camera first opens, from the device itself:
// scanning needs no network.

prepareZXingModule({ overrides: { locateFile: () => wasm } });

const options: ReaderOptions = {
  formats: ['Code128', 'Code39Std', 'EAN13', 'EAN8', 'QRCode'],
  textMode: 'Plain',
};

export async function readImage(image: ImageData): Promise<string[]> {
  const codes = await readBarcodes(image, options);
  return codes.map(({ text }) => cleanedText(text));
}
