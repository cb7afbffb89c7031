/*
 * Tries isUsable with a renderer that can draw nothing, so above the size limit only a JPEG
 * passes, as it is accepted without being rendered.
 */
import { expect, it } from 'vitest';
import { isUsable, LARGEST_FILE } from './prepare-image.ts';

it.each([
  ['no bytes', 'image/jpeg', 0, false],
  ['a kind that this browser cannot draw', 'image/heic', LARGEST_FILE, true],
  ['the same, and more than the server takes', 'image/heic', LARGEST_FILE + 1, false],
  ['200 megapixels from a camera', 'image/jpeg', 2 * LARGEST_FILE, true],
])('picks a photo of %s, or not', async (_, mime, size, isTaken) => {
  expect(await isUsable(async () => undefined, { bytes: new Uint8Array(size), mime })).toBe(isTaken);
});
