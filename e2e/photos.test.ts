/*
 * Puts a photo through the picture samples in a browser and checks what is kept of it: turned,
 * scaled down and without its Exif block. A second picture comes from the browser's fake camera,
 * which the launch arguments turn on and allow without a prompt.
 */
import { expect, it } from 'vitest';
import { openGallery } from './open-gallery.ts';
import { hasBrowser } from './run-app.ts';

it.skipIf(!hasBrowser)('keeps photos upright, small, and silent on where they were taken', async () => {
  const page = await openGallery('pictures', [
    '--use-fake-device-for-media-stream',
    '--use-fake-ui-for-media-stream',
  ]);
  const photo = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 });
    canvas.getContext('2d')?.fillRect(0, 0, 100, 100);
    return canvas.toDataURL('image/jpeg').replace(/.*,/, '');
  });
  const buffer = withExif(Buffer.from(photo, 'base64'));
  const asked = page.waitForEvent('filechooser');
  await page.getByTestId('files').click();
  await (await asked).setFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer });
  // The 4000 × 3000 picture is turned to 3000 × 4000 and then scaled by 0.4.
  await page.getByText('1200 × 1600').waitFor();
  const kept = await page.locator('figure img').evaluate(async (image: HTMLImageElement) => {
    const text = await (await fetch(image.src)).text();
    return { width: image.naturalWidth, height: image.naturalHeight, tellsMore: text.includes('Exif') };
  });
  // The image on the page is smaller again, 240 × 320, in the same ratio of 3 to 4.
  expect(kept).toEqual({ width: 240, height: 320, tellsMore: false });

  await page.getByTestId('camera').click();
  await page.getByTestId('take-photo.take').click();
  await page.locator('figure').nth(1).waitFor();
});

/** What a phone notes that was held upright: the picture wants a quarter turn. */
function withExif(jpeg: Buffer): Buffer {
  const notes = Buffer.from(
    'ffe1002245786966000049492a0008000000010012010300010000000600000000000000',
    'hex',
  );
  // The block goes right behind the first two bytes, the marker that starts every JPEG.
  return Buffer.concat([jpeg.subarray(0, 2), notes, jpeg.subarray(2)]);
}
