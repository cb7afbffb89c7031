/*
 * Checks which columns `columnsFor` keeps at a given table width, and how wide each one is at
 * least.
 */
import { expect, it } from 'vitest';
import { text } from '#core/l10n/text.ts';
import { type Column, columnsFor } from './column.ts';

const title = text('', '', '');
const columns: readonly Column<never>[] = [
  { key: 'name', title, value: () => '', minWidth: 200 },
  { key: 'phone', title, value: () => '', width: 140 },
  { key: 'tags', title, value: () => '', desktopOnly: true },
  { key: 'balance', title, value: () => '', width: 120 },
];

// All four need 200 + 140 + 96 + 120 + 32 = 588, and 640 leaves 624 beside the scrollbar. At 520
// `tags` goes: 492 fits into 504. At 400 the narrowed ones need 304 of 384, at 300 there is only
// 284.
it.each([
  ['all with room', 640, {}, 'name 200, phone 140, tags 96, balance 120'],
  ['what its cells hold', 640, { balance: 130 }, 'name 200, phone 140, tags 96, balance 130'],
  ['less on a tablet', 520, {}, 'name 200, phone 140, balance 120'],
  ['no more than needed in a narrow table', 400, { phone: 112 }, 'name 80, phone 112, balance 80'],
  ['as much as usual if it scrolls', 300, { phone: 112 }, 'name 200, phone 140, balance 120'],
])('a table shows %s', (_, width, needed, shown) => {
  const fitting = columnsFor(width, columns, needed, false);
  expect(fitting.map(({ key, width, minWidth }) => `${key} ${width ?? minWidth}`).join(', ')).toBe(shown);
});
