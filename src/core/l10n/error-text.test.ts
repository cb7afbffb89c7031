import { expect, it } from 'vitest';
import { type DescribedError, errorDetailKey, errorText } from './error-text.ts';

it.each([
  ['invalid_phone', 'errors.invalid_phone.detail'],
  ['not_found', 'errors.not_found'],
  ['permission_denied', 'errors.forbidden'],
  ['token_expired', 'errors.unauthenticated'],
  ['idempotency_in_progress', 'errors.idempotency_in_progress.detail'],
  ['brand_new_code', undefined],
])('finds the message for %s under %s', (code, key) => {
  expect(errorDetailKey(code)).toBe(key);
});

const none = { extras: {}, meta: {} };
const outOfStock = (body: Partial<DescribedError['body']>) => ({
  catalogueKey: 'errors.insufficient_stock.detail',
  body: { ...none, ...body },
});

it.each([
  [
    'its own words first',
    { catalogueKey: 'errors.not_found', body: { ...none, detail: 'No such row' } },
    'Item not found.',
  ],
  [
    'the server’s words when its own need values',
    outOfStock({ detail: 'Only 3 left', meta: { available: 3 } }),
    'Only 3 left',
  ],
  [
    'its own words with the values sent, meta before extras',
    outOfStock({ title: 'Stock', extras: { available: 9 }, meta: { available: 0 } }),
    'Not enough stock for this part: 0 available.',
  ],
  ['the title when a value is missing', outOfStock({ title: 'Stock', meta: { available: [3] } }), 'Stock'],
  ['the general text when nothing else is left', outOfStock({}), 'Something went wrong. Please try again.'],
  ['the general text for a bug', new TypeError('x is undefined'), 'Something went wrong. Please try again.'],
  ['the general text for what is no error', undefined, 'Something went wrong. Please try again.'],
])('says %s', (_name, error, expected) => {
  expect(errorText('en', error)).toBe(expected);
});
