/*
 * Checks `codes` with one set that has a fallback and one without, both in its values and in its
 * types.
 */
import { expect, expectTypeOf, it } from 'vitest';
import { text } from '#core/l10n/text.ts';
import { type CodeOf, codes } from './codes.ts';

const sizes = codes({ s: text('Petit', 'Small', 'صغير'), l: text('Grand', 'Large', 'كبير') }, 's');
const colours = codes({ red: text('Rouge', 'Red', 'أحمر') });

it('reads a stored code, and an unknown one as the fallback', () => {
  // 'toString' shows that names inherited by every object do not count as codes.
  expect(['l', 'L', 'toString', null, 5].map(sizes.read)).toEqual(['l', 's', 's', 's', 's']);
  expect(['red', 'blue'].map(colours.read)).toEqual(['red', undefined]);
});

it('types what it reads', () => {
  expectTypeOf<CodeOf<typeof sizes>>().toEqualTypeOf<'s' | 'l'>();
  expectTypeOf(sizes.read('?')).toEqualTypeOf<'s' | 'l'>();
  expectTypeOf(colours.read('?')).toEqualTypeOf<'red' | undefined>();
});
