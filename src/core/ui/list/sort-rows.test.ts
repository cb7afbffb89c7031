/*
 * Checks the order that sortRows gives and the sort that follows a press on a header. Rows are
 * compared by their ids, so a case shows at once which ones moved.
 */
import { describe, expect, it } from 'vitest';
import { nextSort, sortRows } from './sort-rows.ts';

interface Part {
  id: number;
  name?: string;
  stock?: number | null;
}

/**
 * The supplier column has no sort function, and margin is not listed at all. Both must leave the
 * rows as they are.
 */
const columns = [
  { key: 'name', sort: (part: Part) => part.name },
  { key: 'stock', sort: (part: Part) => part.stock },
  { key: 'supplier' },
];

describe('sortRows', () => {
  // Ids 1 and 4 tie at 5, while 2 and 5 have no value, one undefined and one null. Both pairs must
  // keep their order in either direction, so descending is not simply the reverse of ascending.
  const stocks = [
    { id: 1, stock: 5 },
    { id: 2 },
    { id: 3, stock: 10 },
    { id: 4, stock: 5 },
    { id: 5, stock: null },
  ];
  const names = [
    { id: 1, name: 'Écran A50' },
    { id: 2, name: 'nappe' },
    { id: 3, name: 'Ecran A5' },
    { id: 4, name: 'بطارية' },
    { id: 5, name: 'Batterie' },
  ];

  it.each([
    ['rows without a value last, equal ones in their order', stocks, 'stock', true, [1, 4, 3, 2, 5]],
    ['rows without a value first when descending', stocks, 'stock', false, [2, 5, 3, 1, 4]],
    ['texts as people look them up', names, 'name', true, [5, 3, 1, 2, 4]],
    ['a column that does not sort', stocks, 'supplier', true, [1, 2, 3, 4, 5]],
    ['a column that is gone', stocks, 'margin', true, [1, 2, 3, 4, 5]],
  ])('%s', (_case, rows: Part[], key, ascending, expected) => {
    expect(sortRows(rows, columns, { key, ascending }).map(({ id }) => id)).toEqual(expected);
  });
});

it.each([
  [undefined, { key: 'name', ascending: true }],
  [
    { key: 'stock', ascending: false },
    { key: 'name', ascending: true },
  ],
  [
    { key: 'name', ascending: true },
    { key: 'name', ascending: false },
  ],
  [
    { key: 'name', ascending: false },
    { key: 'name', ascending: true },
  ],
])('a press on the name header turns %o into %o', (current, expected) => {
  expect(nextSort(current, 'name')).toEqual(expected);
});
