/*
 * Checks that `refusedFields` takes the first message of each field from a 422 refusal, and that
 * `withFormNames` renames fields without losing their messages.
 */
import { expect, it } from 'vitest';
import { errorOfAnswer } from './api-error.ts';
import { refusedFields, withFormNames } from './refused-fields.ts';

const refusal = (body: object) => errorOfAnswer(422, new Headers(), JSON.stringify(body));

it('gives each field its first message', () => {
  const errors = {
    phone: [{ message: 'Pris' }, { message: 'Court' }],
    'items.0.price': 'Trop haut',
    note: [],
  };
  expect(refusedFields(refusal({ code: 'validation_failed', errors }))).toEqual(
    new Map([
      ['phone', 'Pris'],
      ['items.0.price', 'Trop haut'],
    ]),
  );
});

// A refusal without field errors and an error of another class both give undefined, not an empty
// map.
it.each([refusal({ code: 'invalid_credentials' }), new TypeError('x')])('leaves %s to others', (error) => {
  expect(refusedFields(error)).toBeUndefined();
});

it('knows the fields by the names of their form', () => {
  // `shop.phones.1` is the known name plus a dot, so only that beginning is swapped and `.1`
  // stays; `shop.phonetic` merely looks similar and keeps its name.
  const errors = { 'shop.phones.1': 'Court', 'shop.phonetic': 'Long' };
  const told = withFormNames(refusal({ code: 'validation_failed', errors }), { 'shop.phones': 'phones' });
  expect(refusedFields(told)).toEqual(
    new Map([
      ['phones.1', 'Court'],
      ['shop.phonetic', 'Long'],
    ]),
  );
});
