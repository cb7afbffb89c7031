import type { PriceTier } from '#core/codes/sales.ts';
import { groupBy } from '#core/data/group-by.ts';
import { sql } from '#core/db/sql.ts';
import { parts } from '#core/db/tables/parts.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { DAY } from '#core/time/durations.ts';
import { tierPrice } from '#features/sales/data/index.ts';
import type { ServerContext } from '../../context.ts';
import { formerPrices } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';

/** For how long a device without a connection may still sell at a price that has changed. */
const TIME_WITHOUT_NEWS = 30 * DAY;

interface Line {
  readonly partId: string | null;
  readonly usedDeviceId?: string | null;
  readonly priceTier: PriceTier;
}

/**
 * Tells the list price of a line: the lowest that its author's device could know. Null for an article without a fixed price.
 *
 *     const listPrice = await readListPrices(shop, lines);
 *     listPrice(lines[0])
 */
export async function readListPrices(
  shop: ShopWriter,
  lines: readonly Line[],
): Promise<(line: Line) => number | null> {
  const ids = lines.flatMap(({ partId, usedDeviceId }) => partId ?? usedDeviceId ?? []);
  const since = shop.now - TIME_WITHOUT_NEWS;
  const [stocked, bought, former] = await Promise.all([
    shop.find(parts, sql`id IN ${ids}`),
    shop.find(usedDevices, sql`id IN ${ids}`),
    shop.tx.all(sql`SELECT * FROM ${formerPrices} WHERE row_id IN ${ids} AND until > ${since}`, formerPrices),
  ]);
  const known = groupBy(
    [
      ...stocked.map((part) => ({ ...part, rowId: part.id, ...(part.priceMode === 'open' && noPrice) })),
      ...bought.map(({ id, askingPrice }) => ({ ...noPrice, rowId: id, sellPrice: askingPrice ?? 0 })),
      ...former,
    ],
    ({ rowId }) => rowId,
  );
  return ({ partId, usedDeviceId, priceTier }) => {
    const prices = known.get(partId ?? usedDeviceId ?? '')?.map((row) => tierPrice(row, priceTier)) ?? [0];
    return Math.min(...prices) || null;
  };
}

/** Forgets the prices at which nobody may sell any more. */
export async function forgetFormerPrices({ database, now }: ServerContext): Promise<void> {
  await database.run(sql`DELETE FROM ${formerPrices} WHERE until <= ${now() - TIME_WITHOUT_NEWS}`);
}

const noPrice = { sellPrice: 0, sellPriceSemiWholesale: null, sellPriceWholesale: null };
