/*
 * Passes `currencyOf` codes in both cases, an unsupported one and null.
 */
import { expect, it } from 'vitest';
import { currencyOf } from './currency.ts';

it('reads a currency in any letters, and takes dinars for one it does not know', () => {
  expect(['eur', 'USD', 'GBP', null].map(currencyOf)).toEqual(['EUR', 'USD', 'DZD', 'DZD']);
});
