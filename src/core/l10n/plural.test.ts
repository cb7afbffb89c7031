/*
 * Runs count-dependent texts through the translator that `textIn` returns and compares the
 * finished sentences, so form choice and filling in `{count}` are checked together.
 */
import { expect, it } from 'vitest';
import { plural } from './plural.ts';
import { textIn } from './text.ts';

const parts = plural(
  { zero: 'aucune', one: '{count} pièce', other: '{count} pièces' },
  { one: '{count} part', other: '{count} parts' },
  { zero: 'zero', one: 'one', two: 'two', few: 'few {count}', many: 'many {count}', other: 'other {count}' },
);
/**
 * Arabic has no `two` here, so 2 must fall back to `few`, while 0 and 1 land on `other`.
 */
const days = plural(
  { one: '{count} jour', other: '{count} jours' },
  { zero: 'today', one: '{count} day', other: '{count} days' },
  { few: 'few {count}', other: 'other {count}' },
);

it.each([
  ['fr', parts, { 0: 'aucune', 1: '1 pièce', 2: '2 pièces', 1000000: '1000000 pièces' }],
  ['fr', days, { 0: '0 jour', 1: '1 jour', 2: '2 jours' }],
  ['en', parts, { 0: '0 parts', 1: '1 part', 2: '2 parts', 101: '101 parts' }],
  ['en', days, { 0: 'today', 1: '1 day', 21: '21 days' }],
  ['ar', parts, { 0: 'zero', 1: 'one', 2: 'two', 3: 'few 3', 10: 'few 10', 11: 'many 11', 99: 'many 99' }],
  ['ar', parts, { 100: 'other 100', 101: 'other 101', 102: 'other 102', 103: 'few 103', 111: 'many 111' }],
  ['ar', days, { 0: 'other 0', 1: 'other 1', 2: 'few 2', 11: 'other 11' }],
] as const)('%s picks the form for each count', (language, text, expected) => {
  const t = textIn(language);
  // Object keys are strings, so each count becomes a number again before the lookup.
  // `Object.fromEntries` turns it back into a key, which lets one comparison cover the row.
  const said = Object.keys(expected).map((count) => [count, t(text, { count: Number(count) })]);
  expect(Object.fromEntries(said)).toEqual(expected);
});
