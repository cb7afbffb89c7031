/*
 * Follows one price change through time: the old price counts as the list price while a device
 * without news may still sell at it, and is deleted afterwards. The clock of the test shop only
 * moves forward, so the steps build on each other.
 */
import { expect, it } from 'vitest';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { DAY } from '#core/time/durations.ts';
import { doHourlyWork } from '../../hourly-work.ts';
import { inShop } from '../../in-shop.ts';
import { sampleShop } from '../../sample/sample-shops.ts';
import { formerPrices } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { testShop } from '../../testing/test-shop.ts';
import { readListPrices } from './list-prices.ts';

it('knows a former price for as long as a device may still sell at it, and then forgets it', async () => {
  const shop = await testShop();
  const asShop = <T>(work: (writer: ShopWriter) => Promise<T>) => inShop(shop.context, sampleShop.id, work);
  const partId = await asShop((writer) => writer.create(parts, { name: 'Écran', sellPrice: 900 }));
  await asShop((writer) => writer.update(parts, partId, { sellPrice: 1200 }));
  const listPrice = async () => {
    // Running the cleanup before each reading also proves that it doesn't delete the former price
    // too early.
    await doHourlyWork(shop.context, shop.address);
    const line = { partId, priceTier: 'retail' } as const;
    return asShop(async (writer) => (await readListPrices(writer, [line]))(line));
  };
  // After 29 of 30 days, the lower of 900 and 1200 counts. Two more days leave only 1200.
  shop.pass(29 * DAY);
  expect(await listPrice()).toBe(900);
  shop.pass(2 * DAY);
  expect(await listPrice()).toBe(1200);
  // `readListPrices` skips expired rows by itself, so only this count shows that the row is gone.
  expect(await countRows(shop.context.database, sql`${formerPrices}`)).toBe(0);
});
