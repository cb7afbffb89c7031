/*
 * Checks that a text is found despite other spellings, digits or dividers.
 */
import { expect, it } from 'vitest';
import { hasTyped } from './typed-words.ts';

// Words are looked up one by one, so `ouzou ١٥` matches although the number comes first in the
// text.
it.each([
  ['16 - الجزائر', 'الجزاير', true],
  ['24 - قالمة', 'ڨالمه', true],
  ['بلقاسم', 'بلڤاسم', true],
  ["28 - M'Sila", 'msila', true],
  ['15 - Tizi Ouzou', 'ouzou ١٥', true],
  ['16 - Alger', 'oran', false],
])('looks in %s for %s: %s', (text, search, found) => {
  expect(hasTyped(text, search)).toBe(found);
});
