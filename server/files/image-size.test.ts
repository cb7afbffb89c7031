/*
 * Gives `imageSize` short headers in hex.
 */
import { expect, it } from 'vitest';
import { imageSize } from './image-size.ts';

// In the PNG, bytes 16 to 19 are `00000140`, so the width is 320.
it.each([
  ['a PNG', '89504e470d0a1a0a0000000d49484452000001400000006b', { width: 320, height: 107 }],
  ['a JPEG', 'ffd8ffe000044a46ffc400040000ffc0000b0804b006400101', { width: 1600, height: 1200 }],
  ['a JPEG that is cut off', 'ffd8ffe000044a46ffc0', undefined],
  ['a PDF', '255044462d312e370a25', undefined],
])('reads the size of %s', (_, hex, size) => {
  expect(imageSize(Buffer.from(hex, 'hex'))).toEqual(size);
});
