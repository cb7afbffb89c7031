import { expect, it } from 'vitest';
import { barRoom } from './bar-room.ts';

it.each([
  ['a phone with sync and account', { width: 360, hasBack: false, fixed: 2 }, 2],
  ['a small phone whose bar is full', { width: 320, hasBack: true, fixed: 5 }, 0],
  ['one pixel short of a slot', { width: 56 + 120 + 48 * 3 - 1, hasBack: true, fixed: 1 }, 1],
])('%s has room for %#', (_name, content, room) => {
  expect(barRoom(content)).toBe(room);
});
