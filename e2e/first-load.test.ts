/*
 * Builds the app and fails once the scripts and styles named by its page reach 200 kB compressed.
 */
import { expect, it } from 'vitest';
import { build } from '../scripts/build.mjs';
import { firstLoad } from './first-load.ts';

it('loads little before the first screen, however many features there are', async () => {
  const size = await firstLoad(await build());
  expect(
    size,
    'kB: see what a file of the start has come to import, and load that when it is needed',
  ).toBeLessThan(200);
});
