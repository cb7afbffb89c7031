/*
 * Tests the checks at the edges of what they accept: values that just pass, values that are
 * refused with a certain message, and the limit that is handed to the message.
 */
import { expect, it } from 'vitest';
import { missing, tooLong, wrongAmount, wrongQuantity } from './checks.ts';

// `missing` accepts 0 and 'invalid', because something was entered; judging it is left to the
// other checks. The 120 letters pass with blanks around them, since the length is taken after
// trimming.
it.each([
  ['what is there', missing('Amel'), missing(0), missing(true), missing('invalid')],
  ['a text of just that length', tooLong(` ${'x'.repeat(120)} `, 120)],
  ['no amount, where none is needed', wrongAmount(undefined), wrongQuantity(undefined)],
  ['an amount of nothing, where it may be', wrongAmount(0, { mayBeZero: true })],
  ['the highest numbers', wrongAmount(100_000_000_000), wrongQuantity(1_000_000)],
])('takes %s', (_, ...problems) => {
  // Comparing with an empty list, rather than counting, shows the unexpected problem when a row
  // fails.
  expect(problems.filter(Boolean)).toEqual([]);
});

it.each([
  ['what is blank', missing('  '), 'This field is required.'],
  ['what is not ticked', missing(false), 'This field is required.'],
  ['what is no amount', wrongAmount('invalid'), 'Invalid amount.'],
  ['nothing to pay', wrongAmount(0), 'The amount must be greater than zero.'],
  ['what is no whole number', wrongQuantity('invalid'), 'Enter a whole number.'],
])('refuses %s', (_, problem, words) => {
  expect(problem).toMatchObject({ en: words });
});

it('says the limit of what is too long, too high or too low', () => {
  expect(tooLong('x'.repeat(31), 30)).toMatchObject({ values: { count: 30 } });
  expect(wrongAmount(100_000_000_001)).toMatchObject({ amounts: { most: 100_000_000_000 } });
  // Four pieces divide the highest amount of 100_000_000_000 into 25_000_000_000 each, so one
  // centime more is refused, although the price alone would be valid.
  expect(wrongAmount(25_000_000_001, { times: 4 })).toMatchObject({ amounts: { most: 25_000_000_000 } });
  expect(wrongQuantity(1_000_001)).toMatchObject({ numbers: { most: 1_000_000 } });
  expect(wrongQuantity(0)).toMatchObject({ numbers: { least: 1 } });
});
