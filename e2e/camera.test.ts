/*
 * Draws a barcode, makes a film of one frame from it, and has the browser play that as its camera
 * until the page shows the number it read. Requests to any other host than the page's own are
 * collected meanwhile, and there must be none.
 */
import { writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { testFolder } from '../host/test-host.ts';
import { photograph } from '../src/core/ui/scan/photograph.ts';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';

it.skipIf(!hasBrowser)('reads a barcode that is held in front of the camera, without a network', async () => {
  const film = join(await testFolder(), 'barcode.y4m');
  await writeFile(film, stillFilm(await photograph('REP-00042', 'Code128')));
  const page = await openGallery('scan/', [
    '--use-fake-device-for-media-stream',
    '--use-fake-ui-for-media-stream',
    `--use-file-for-fake-video-capture=${film}`,
  ]);
  const { host } = new URL(page.url());
  const elsewhere: string[] = [];
  page.on('request', (request) => {
    if (new URL(request.url()).host !== host) elsewhere.push(request.url());
  });
  await page.getByTestId('scan').click();
  await page.getByText('REP-00042').waitFor();
  expect(elsewhere).toEqual([]);
});

/** One picture for ever, in the format that the browser takes for its camera. */
function stillFilm({ data, width, height }: ImageData): Buffer {
  // The first of the four bytes of each pixel, its red, serves as the brightness.
  const grey = Buffer.from(data.filter((_value, index) => index % 4 === 0));
  // Two colour planes with a quarter of the pixels each make half a byte per pixel, and 128 means
  // no colour. For 640 by 480, 153,600 bytes follow 307,200 of grey.
  const colour = Buffer.alloc((width * height) / 2, 128);
  const head = `YUV4MPEG2 W${width} H${height} F10:1 Ip A1:1 C420jpeg\nFRAME\n`;
  return Buffer.concat([Buffer.from(head), grey, colour]);
}
