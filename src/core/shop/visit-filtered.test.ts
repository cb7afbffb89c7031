/*
 * Checks that a filter set for one visit gives way afterwards to the member's own, or stays
 * cleared. The fake navigator reads the filter at the moment the page would open, and can clear it
 * during the visit.
 */
import { expect, it } from 'vitest';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import { Container, override, state } from '#core/providers/index.ts';
import { visitFiltered } from './visit-filtered.ts';

it.each([
  ['what its member had filtered for', { search: 'Amel' }, undefined, { search: 'Amel' }],
  ['nothing, where that was cleared meanwhile', { search: 'Amel' }, 'clear', { search: '' }],
])('shows some rows of a list for one visit, and then %s', async (_, own, meanwhile, after) => {
  const unfiltered = { search: '' };
  const list = { unfiltered, filter: state('filter', () => own) };
  const shown: unknown[] = [];
  const visit = async () => {
    shown.push(container.read(list.filter));
    // Sets the very object `unfiltered`: visitFiltered recognises a cleared filter by identity,
    // not by its contents.
    if (meanwhile) container.set(list.filter, unfiltered);
  };
  const container = new Container([override(navigatorProvider, () => ({ visit }) as never)]);
  await visitFiltered(container, '/cases', list, { search: 'MNT' });
  expect(shown).toEqual([{ search: 'MNT' }]);
  expect(container.read(list.filter)).toEqual(after);
});
