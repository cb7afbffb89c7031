/*
 * Pairs names as written with their search form, covering accents, ligatures, Arabic letters and
 * marks, and spaces.
 */
import { expect, it } from 'vitest';
import { normaliseSearchName } from './search-name.ts';

it.each([
  ['  Zoé   LŒUVRE ', 'zoe loeuvre'],
  ['أَحْمَد', 'احمد'],
  ['فاطمة ومصطفى', 'فاطمه ومصطفي'],
  ['محـــمد', 'محمد'],
])('searches %s as %s', (name, expected) => {
  expect(normaliseSearchName(name)).toBe(expected);
});
