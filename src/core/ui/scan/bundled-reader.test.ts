/*
 * Draws barcodes as pictures and reads them back with the bundled reader, including a text in
 * Arabic script.
 */
import { expect, it } from 'vitest';
import { prepareZXingModule } from 'zxing-wasm/reader';
import { readImage } from './bundled-reader.ts';
import { photograph, wasmFile } from './photograph.ts';

// Runs after the imports, so it follows the reader's own setup and supplies the module's bytes in
// place of a URL.
prepareZXingModule(wasmFile('zxing-wasm/reader/zxing_reader.wasm'));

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
  const picture = await photograph('1234', 'Code128');
  picture.data.fill(120);
  expect(await readImage(picture)).toEqual([]);
});
