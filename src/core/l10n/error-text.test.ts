/*
 * Checks two steps: that a server's code finds its words, and that `errorText` picks the best
 * wording for an error. The second table follows the order of fallbacks, from the app's own words
 * to the generic text.
 */
import { expect, it } from 'vitest';
import { errorText } from './error-text.ts';
import { errorTexts } from './error-texts.ts';
import { ExplainedError } from './explained-error.ts';
import { refusalText } from './refusal-texts.ts';

// Codes may share the app's general texts: `permission_denied` reads like `errors.forbidden`.
it.each([
  ['invalid_phone', 'This phone number is not valid.'],
  ['user_inactive', "This account is inactive. Ask the shop's owner."],
  ['not_found', errorTexts['errors.not_found'].en],
  ['permission_denied', errorTexts['errors.forbidden'].en],
  ['token_expired', errorTexts['errors.unauthenticated'].en],
  [
    'idempotency_in_progress',
    'A request with the same Idempotency-Key is still being processed. Retry in a few seconds.',
  ],
  ['brand_new_code', undefined],
])('finds the message for %s: %s', (code, words) => {
  // An unknown code gives undefined, not an error.
  expect(refusalText(code)?.en).toBe(words);
});

/**
 * `errorText` spreads both objects, and `RefusalBody` requires them.
 */
const none = { extras: {}, meta: {} };
/**
 * The constructor takes no body, so it is added afterwards.
 */
const refused = (code: string, body: object) =>
  Object.assign(new ExplainedError(code, refusalText(code)!), { body: { ...none, ...body } });
/**
 * This refusal's text has an {available} placeholder.
 */
const outOfStock = (body: object) => refused('insufficient_stock', body);

// The 0 in `meta` counts as a value and wins over the 9. The array [3] does not, so the title is
// used.
it.each([
  ['its own words first', refused('not_found', { detail: 'No such row' }), 'Item not found.'],
  [
    "the server's words when its own need values",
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
