/*
 * Builds 422 refusals from JSON texts with `errorOfAnswer` and checks how `formErrors` divides
 * their messages between the fields a form knows and the rest.
 */
import { expect, it } from 'vitest';
import { errorOfAnswer } from './api-error.ts';
import { formErrors } from './form-errors.ts';

it('gives each field its first message, and lists what belongs to none', () => {
  // Both prices fall back to `items`, where the first one stays; `plan` and `quota` are unknown to
  // the form and share one text, listed once; `note` has no message and appears nowhere.
  const errors = {
    phone: [{ message: 'Pris' }, { message: 'Court' }],
    'items.0.price': 'Trop haut',
    'items.1.price': 'Trop bas',
    plan: 'Épuisé',
    quota: 'Épuisé',
    note: [],
  };
  const refusal = errorOfAnswer(422, new Headers(), JSON.stringify({ code: 'validation_failed', errors }));
  expect(formErrors(refusal, ['phone', 'items', 'note'])).toEqual({
    fields: { phone: 'Pris', items: 'Trop haut' },
    others: ['Épuisé'],
  });
});

it('leaves to others what is no refusal of fields', () => {
  const wrong = errorOfAnswer(422, new Headers(), JSON.stringify({ code: 'invalid_credentials' }));
  expect(formErrors(wrong, ['phone'])).toBeUndefined();
  expect(formErrors(new TypeError('x'), ['phone'])).toBeUndefined();
});
