import { expect, it } from 'vitest';
import { LARGEST_FILE, limitSize } from './prepare-image.ts';

it.each([
  ['no bytes', 0, false],
  ['a kind that this browser cannot draw', LARGEST_FILE, true],
  ['the same, and more than the server takes', LARGEST_FILE + 1, false],
])('picks a photo of %s, or not', async (_, size, isTaken) => {
  const photo = { bytes: new Uint8Array(size), mime: 'image/heic' };
  expect(await limitSize(async () => undefined, photo)).toBe(isTaken ? photo : undefined);
});
