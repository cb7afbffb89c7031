/*
 * Checks how a form's problems turn into messages keyed by path, and how the server's refusals
 * move to the form's own field names and lapse once the values they were about have changed.
 */
import { expect, it } from 'vitest';
import { type Text, text, textIn } from '#core/l10n/text.ts';
import { problemMessages, standingRefusals } from './form-problems.ts';

const missing = text('Manque', 'Missing', 'ناقص');

it('names the problems of a form and of its lines', () => {
  // An undefined problem gives no entry and `true` gives an empty message. The empty first line
  // adds nothing either, but it still counts, so the price is at `lines.1`.
  const problems = { name: missing, note: undefined, password: true, lines: [{}, { price: missing }] };
  expect([...problemMessages((problem) => textIn('fr')(problem as Text), problems)]).toEqual([
    ['name', 'Manque'],
    ['password', ''],
    ['lines.1.price', 'Manque'],
  ]);
});

const sent = { sellPrice: 5, tags: ['a'], lines: [{ unitPrice: 1 }, { unitPrice: 1 }] };

it.each([
  ['at the field that the server means', 'sell_price', sent, 'sellPrice'],
  ['at the field of a line', 'lines.1.unit_price', sent, 'lines.1.unitPrice'],
  ['at the line, where that has no such field', 'lines.1.part_id', sent, 'lines.1'],
  ['at the closest field there is', 'tags.0', sent, 'tags'],
  ['under its own name where the form has no such field', 'quota', sent, 'quota'],
  ['no longer once the value is another', 'sell_price', { ...sent, sellPrice: 6 }, undefined],
  [
    'no longer once the lines are others',
    'lines.1.unit_price',
    { ...sent, lines: [{ unitPrice: 1 }] },
    undefined,
  ],
])('shows a refusal %s', (_, name, values, path) => {
  // A refusal that has lapsed leaves the map empty, so the first key is `undefined`.
  expect([...standingRefusals(new Map([[name, 'Refusé']]), sent, values).keys()][0]).toBe(path);
});
