/*
 * Checks the arithmetic of `moveView` with numbers that can be followed by hand, mostly starting
 * from a view enlarged twice around the centre.
 */
import { expect, it } from 'vitest';
import { moveView, wholeView } from './zoom-view.ts';

const box = { width: 400, height: 200 };
const centre = { x: 200, y: 100 };
/**
 * The centre stays where it is: 200 - 200 * 2 gives x = -200, and 100 - 100 * 2 gives y = -100. At
 * this scale x may lie between -400 and 0, y between -200 and 0.
 */
const twice = moveView(wholeView, { from: centre, to: centre, factor: 2 }, box);

it.each([
  ['grows around the fingers', twice, { scale: 2, x: -200, y: -100 }],
  [
    'follows a drag',
    moveView(twice, { from: centre, to: { x: 150, y: 120 } }, box),
    { scale: 2, x: -250, y: -80 },
  ],
  [
    'stays at its edges',
    moveView(twice, { from: centre, to: { x: 900, y: -900 } }, box),
    { scale: 2, x: 0, y: -200 },
  ],
  [
    'is never smaller than its box',
    moveView(twice, { from: centre, to: { x: 0, y: 0 }, factor: 0.1 }, box),
    { scale: 1, x: 0, y: 0 },
  ],
])('%s', (_, view, expected) => {
  expect(view).toEqual(expected);
});
