/*
 * Checks the selection helpers with three shown rows and a selection that may also hold an id
 * outside them. The table of cases pairs the state that howMany reports with what toggleAll
 * returns for the same input.
 */
import { describe, expect, it } from 'vitest';
import { howMany, selectedRows, toggleAll, toggleRow } from './selection.ts';

const shown = ['a', 'b', 'c'];

describe('a selection that may hold rows no longer shown', () => {
  it.each([
    [[], 'none', shown],
    [['gone'], 'none', shown],
    [['b', 'gone'], 'some', shown],
    [['a', 'b', 'gone'], 'some', shown],
    [['a', 'b', 'c'], 'all', []],
    [['a', 'b', 'c', 'gone'], 'all', []],
  ])('%o counts as %s; select-all then gives %o', (selected, count, afterAll) => {
    const selection = new Set(selected);
    expect(howMany(shown, selection)).toBe(count);
    // Spreading the set into an array makes the order count too: select-all gives the shown order.
    expect([...toggleAll(shown, selection)]).toEqual(afterAll);
  });

  it('drops them at the next change, and never changes the given set', () => {
    const selection = new Set(['a', 'gone']);
    expect(toggleRow(shown, selection, 'b')).toEqual(new Set(['a', 'b']));
    // Toggling a removes it, and gone is filtered out in the same step, so nothing is left.
    expect(toggleRow(shown, selection, 'a')).toEqual(new Set());
    expect(selection).toEqual(new Set(['a', 'gone']));
  });

  it('gives a bulk action the shown rows in their order', () => {
    const rows = shown.map((id) => ({ id }));
    expect(selectedRows(rows, (row) => row.id, new Set(['gone', 'c', 'a']))).toEqual([
      { id: 'a' },
      { id: 'c' },
    ]);
  });
});
