/*
 * Checks `lowestFreeEdge` for a window 800 high, with each box given as its top and bottom.
 */
import { expect, it } from 'vitest';
import { lowestFreeEdge } from './keep-clear.ts';

// Boxes can stack: 735 to 800 moves the edge to 735, then 670 to 735 moves it to 670.
it.each([
  ['nothing there', [], 800],
  [
    'a save bar on the navigation bar',
    [
      [670, 735],
      [735, 800],
    ],
    670,
  ],
  [
    'a floating button over the navigation bar',
    [
      [735, 800],
      [663, 719],
    ],
    663,
  ],
  ['the buttons of a dialog in the middle', [[450, 514]], 800],
  ['the bar of a hidden page', [[0, 0]], 800],
])('stands above %s', (_case, boxes, edge) => {
  expect(
    lowestFreeEdge(
      boxes.map(([top = 0, bottom = 0]) => ({ top, bottom })),
      800,
    ),
  ).toBe(edge);
});
