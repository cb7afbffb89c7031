/*
 * Pins the rounding at the edges: 1,048,575 bytes stay at 1023 Ko for the server but become 1024
 * KB locally.
 */
import { expect, it } from 'vitest';
import { textIn } from '#core/l10n/text.ts';
import { localFileSize, serverFileSize } from './file-size.ts';

it.each([
  [0, '1 Ko', '0 KB'],
  [1, '1 Ko', '1 KB'],
  [1_048_575, '1023 Ko', '1024 KB'],
  [1_048_576, '1.0 Mo', '1.0 MB'],
])('writes %i bytes as each list does', (bytes, ofServer, ofDevice) => {
  expect(serverFileSize(textIn('fr'), bytes)).toBe(ofServer);
  expect(localFileSize(bytes)).toBe(ofDevice);
});
