/*
 * Checks that an unfinished quote takes over a part's new price without losing a price that was
 * typed.
 */
import { expect, it } from 'vitest';
import { parts } from '#core/db/tables/parts.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { someLine, someQuote } from '../../testing/some-quote.ts';
import { atPresentPrices } from './present-prices.ts';

it('goes on with a quote at the prices of today, but for those that somebody has typed', async () => {
  const db = testDatabase();
  await db.run(someRow(parts, { id: 'screen', sellPrice: 900 }));
  const screen = { kind: 'part', partId: 'screen', givenPrice: 500 } as const;
  // Both lines were given 500. The first still asks 500 and follows the part to 900; the second
  // asks 450, which counts as typed and stays.
  const counterLines = [someLine({ ...screen, unitPrice: 500 }), someLine({ ...screen, unitPrice: 450 })];
  const left = someQuote({ devices: [], counterLines });
  const shop = { tenantId: 'shop', pricesIncludeTax: true };
  const renewed = await atPresentPrices(db, left, shop);
  expect(renewed.counterLines).toMatchObject([
    { givenPrice: 900, unitPrice: 900 },
    { givenPrice: 900, unitPrice: 450 },
  ]);
  // `toBe` asks for the same object, not just an equal one.
  expect(await atPresentPrices(db, renewed, shop)).toBe(renewed);
});
