/*
 * Checks column counts against tiles and room: five tiles with room for four give three columns,
 * leaving two below.
 */
import { expect, it } from 'vitest';
import { tileColumns } from './tile-columns.ts';

it.each([
  ['all, where they fit', 5, 8, 5],
  ['as many on each line', 8, 5, 4],
  ['none alone on the last line', 5, 4, 3],
  ['none alone, at the price of another line', 7, 3, 2],
  ['nothing yet', 0, 4, 1],
])('sets side by side: %s', (_, tiles, room, columns) => {
  expect(tileColumns(tiles, room)).toBe(columns);
});
