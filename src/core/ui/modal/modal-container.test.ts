/*
 * Checks which form a modal takes at a screen width and how wide it then is, with cases on both
 * sides of the 600 px limit.
 */
import { expect, it } from 'vitest';
import { chooseModalContainer, modalWidth } from './modal-container.ts';

const plain = {};
const wishful = { fullScreenOnPhone: true, sidePanelOnWide: true };

it.each([
  [599.9, plain, 'sheet'],
  [599.9, wishful, 'fullScreen'],
  [600, plain, 'dialog'],
  [600, wishful, 'sidePanel'],
] as const)('on a screen of %d px with %o opens a %s', (width, wishes, container) => {
  expect(chooseModalContainer(wishes, width)).toBe(container);
});

// A dialog of size m on 600 px gets min(600, 600 - 48) = 552, while a side panel of size l on 700
// px keeps its 640, as 652 are free.
it.each([
  ['dialog', 'm', 1440, 600],
  ['dialog', 'm', 600, 552],
  ['sidePanel', 's', 700, 480],
  ['sidePanel', 'l', 700, 640],
  ['sidePanel', 'l', 680, 632],
  ['sheet', 's', 390, 390],
] as const)('a %s of size %s on %d px is %d px wide', (container, size, screen, width) => {
  expect(modalWidth(container, size, screen)).toBe(width);
});
