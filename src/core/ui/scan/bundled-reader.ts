import { prepareZXingModule, type ReaderOptions, readBarcodes } from 'zxing-wasm/reader';
import wasm from 'zxing-wasm/reader/zxing_reader.wasm?url';
import { cleanedText } from '#core/data/cleaned-text.ts';

// Reads barcodes in browsers that cannot. The module is large, so it is loaded when a camera is first opened. It comes from
// the device itself, so scanning needs no network.

prepareZXingModule({ overrides: { locateFile: () => wasm } });

const options: ReaderOptions = {
  formats: ['Code128', 'Code39Std', 'EAN13', 'EAN8', 'QRCode'],
  textMode: 'Plain',
};

export async function readImage(image: ImageData): Promise<string[]> {
  const codes = await readBarcodes(image, options);
  return codes.map(({ text }) => cleanedText(text));
}
