/*
 * Checks the text and caret that `writeInPlace` leaves, using a plain object as the input.
 */
import { expect, it } from 'vitest';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { writeInPlace } from './write-in-place.ts';

it('leaves the caret behind what was typed, whatever became of it', () => {
  const input = {
    value: '35 2٧9',
    selectionStart: 5,
    setSelectionRange(start: number) {
      this.selectionStart = start;
    },
  };
  // The caret stood behind the Arabic 7, at 5; without the space before it, that is 4.
  expect(writeInPlace(input, (text) => toLatinDigits(text).replace(' ', ''))).toBe('35279');
  expect(input).toMatchObject({ value: '35279', selectionStart: 4 });
});
