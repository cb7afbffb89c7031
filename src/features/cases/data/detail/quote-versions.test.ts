/*
 * Checks which offers `awaitedOffers` still counts as open, using plain objects and no database.
 * Each case asks about the first version, of 900 for the phone, while a later version and the
 * device's proposed price vary.
 */
import { expect, it } from 'vitest';
import { awaitedOffers } from './quote-versions.ts';

it.each<
  [says: string, status: 'proposed' | 'accepted', later: string | undefined, price: number, awaited: boolean]
>([
  ['the price on offer', 'proposed', undefined, 900, true],
  ['one with a later price for the same device', 'proposed', 'phone', 1200, false],
  ['one that was named after that later price', 'proposed', 'phone', 900, true],
  ['one with a later price for another device', 'proposed', 'laptop', 900, true],
  ['an accepted one', 'accepted', undefined, 900, false],
])('knows whether %s awaits an answer', (_, status, laterOf, proposedPrice, awaited) => {
  const version = { id: 'v1', caseItemId: 'phone', version: 1, amount: 900, status };
  // The later version costs 1200, so a `proposedPrice` of 900 points back to the first despite its
  // lower number.
  const later = laterOf ? [{ ...version, id: 'v2', caseItemId: laterOf, version: 2, amount: 1200 }] : [];
  const phone = { id: 'phone', decision: 'pending', agreedPrice: null, proposedPrice } as const;
  expect(awaitedOffers([phone], [version, ...later]).includes('v1')).toBe(awaited);
});
