/*
 * Checks where the tour's bubble lands for targets near the edges, in the middle and on a narrow
 * screen.
 */
import { expect, it } from 'vitest';
import { bubblePlace, spotlight } from './bubble-place.ts';

const phone = { width: 390, height: 800 };

// First row: the spotlight is 294 to 346 across and 4 to 56 down. Centring gives left 160, the
// right margin limits it to 54, and the edge is 56 + 12 = 68.
it.each([
  ['under what is in the upper half', { left: 300, top: 10, width: 40 }, phone, 54, 320, 'below', 68],
  ['over what is in the lower half', { left: 0, top: 740, width: 78 }, phone, 16, 320, 'above', 722],
  [
    'centred where there is room',
    { left: 600, top: 8, width: 400 },
    { width: 1440, height: 800 },
    640,
    320,
    'below',
    66,
  ],
  [
    'as wide as a small screen',
    { left: 0, top: 0, width: 40 },
    { width: 300, height: 600 },
    16,
    268,
    'below',
    58,
  ],
] as const)('puts the bubble %s', (_, target, screen, left, width, side, edge) => {
  expect(bubblePlace(spotlight({ ...target, height: 40 }), screen)).toEqual({ left, width, side, edge });
});
