/*
 * Checks only the fields that each row names, as `toMatchObject` ignores the rest. A percent of
 * 5.5 gives 550, the unreadable "5,5" gives 0, and the bare 7 is dropped.
 */
import { expect, it } from 'vitest';
import { priceSettingsOf } from './price-settings.ts';

it.each([
  [{}, { defaultTaxRate: 1900, taxRates: [0, 1900, 900], roundTotalTo: 100, taxEnabled: false }],
  [{ 'tax.rates': 'tva19' }, { taxRates: [0, 1900, 900] }],
  [
    { 'tax.rates': [{ code: 'a', percent: 5.5 }, { code: 'b', percent: '5,5' }, 7], 'tax.default_rate': 'a' },
    { defaultTaxRate: 550, taxRates: [0, 550] },
  ],
  [{ 'tax.default_rate': 'gone' }, { defaultTaxRate: 0 }],
])('reads %j', (settings, expected) => {
  expect(priceSettingsOf(settings, 'DZD')).toMatchObject(expected);
});
