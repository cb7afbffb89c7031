/*
 * Checks how `parseFlavor` splits a flavour into environment and distribution: spaces around it
 * are dropped, and a blank one means `prod`.
 */
import { expect, it } from 'vitest';
import { parseFlavor } from './app-config.ts';

it.each([
  ['prodDirect', 'prod', 'direct'],
  [' prodDirect ', 'prod', 'direct'],
  ['stagingDirect', 'staging', 'direct'],
  ['dev', 'dev', 'play'],
  [' ', 'prod', 'play'],
])('a build with the flavour "%s"', (text, environment, distribution) => {
  expect(parseFlavor(text)).toEqual({ environment, distribution });
});

// Case counts, and 'Direct' alone leaves no environment once the ending is removed.
it.each(['Direct', 'production', 'Prod', 'prodDIRECT'])('refuses the flavour "%s"', (text) => {
  expect(() => parseFlavor(text)).toThrow('Unknown flavor');
});
