/*
 * Checks which address `updateAddress` picks; each row gives what was sent, the platform, the
 * flavor and the expected result.
 */
import { expect, it } from 'vitest';
import { parseFlavor } from '#core/config/app-config.ts';
import { updateAddress } from './update-address.ts';

const downloadPage = 'https://app.example/download';
const inStore = expect.stringContaining('id=com.tolvanix.app');

// A sent address counts only if it is https after trimming; otherwise the build's own page is
// expected. The installer scheme is for Windows alone, where the query is escaped: `?x=1&y`
// becomes `%3Fx%3D1%26y`.
it.each([
  [undefined, 'android', 'prod', inStore],
  [undefined, 'android', 'prodDirect', downloadPage],
  [undefined, 'windows', 'prod', downloadPage],
  [' https://app.example/new.exe ', 'windows', 'prod', 'https://app.example/new.exe'],
  [
    'https://app.example/a b.APPINSTALLER?x=1&y',
    'windows',
    'prod',
    'ms-appinstaller:?source=https://app.example/a%20b.APPINSTALLER%3Fx%3D1%26y',
  ],
  ['https://app.example/a.appinstaller', 'android', 'prod', 'https://app.example/a.appinstaller'],
  ['file:///C:/Windows/System32/calc.exe', 'windows', 'prod', downloadPage],
  ['http://app.example/new.exe', 'windows', 'prod', downloadPage],
  ['https://[', 'android', 'prod', inStore],
] as const)('sent %s, on %s, built as %s', (sent, platform, flavor, address) => {
  expect(updateAddress(sent, platform, { flavor: parseFlavor(flavor), downloadPage })).toEqual(address);
});
