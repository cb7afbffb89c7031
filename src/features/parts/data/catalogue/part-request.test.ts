/*
 * Checks which fields of an edited part are sent to the server. Each case changes a few values of
 * one stored part and compares the whole request, so an extra field fails as well as a missing
 * one.
 */
import { expect, it } from 'vitest';
import { emptyPart, type PartValues, partChanges, partRequest } from './part-request.ts';

const stored: PartValues = {
  ...emptyPart,
  name: 'Écran',
  sku: 'ECR-1',
  buyPrice: 1000,
  sellPrice: 1300,
  sellPriceSemiWholesale: 1200,
};

// A blank place is trimmed to null, which equals the stored value. An open price turns 1300 into 0
// and 1200 into null, while the wholesale price was null already and is not sent.
it.each([
  ['nothing', { location: ' ' }, true, {}],
  ['a place', { location: ' A3 ' }, true, { location: 'A3' }],
  ['the buying price', { buyPrice: 1100 }, true, { buy_price: 1100, price_mode: 'fixed' }],
  ['a buying price taken out', { buyPrice: null }, true, { buy_price: null, price_mode: 'fixed' }],
  ['costs that the member may not see', { buyPrice: null, marginBp: 9 }, false, {}],
  ['a margin', { priceMode: 'margin', marginBp: 2500 }, true, { margin_bp: 2500, price_mode: 'margin' }],
  [
    'an open price',
    { priceMode: 'open' },
    true,
    { sell_price: 0, sell_price_semi_wholesale: null, price_mode: 'open' },
  ],
] as const)('tells the server of %s', (_name, change, seesCosts, expected) => {
  expect(partChanges({ ...stored, ...change }, stored, seesCosts)).toEqual(expected);
});

it('leaves it to the server to make up a SKU', () => {
  expect(partRequest({ ...stored, sku: ' ' }, true)).not.toHaveProperty('sku');
});
