/*
 * Checks that the JSON readers give empty results, not errors, for damaged, missing or unexpected
 * text.
 */
import { expect, it } from 'vitest';
import { readJson, readObject, readTexts } from './json.ts';

it.each([
  ['{"fr":"Écran"}', { fr: 'Écran' }, []],
  ['["sim",5,null,"case"]', {}, ['sim', 'case']],
  ['"sim"', {}, []],
  ['null', {}, []],
  ['{"fr":', {}, []],
  ['', {}, []],
  [null, {}, []],
])('reads %j without failing', (text, object, texts) => {
  expect(readObject(text)).toEqual(object);
  expect(readTexts(text)).toEqual(texts);
});

// 'no' is not JSON, so it reads as undefined, while `false` stays a value.
it('gives any value that a JSON text holds', () => {
  expect(['2.5', 'false', 'no'].map(readJson)).toEqual([2.5, false, undefined]);
});
