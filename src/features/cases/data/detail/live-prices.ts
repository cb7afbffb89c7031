import type { Reader } from '#core/db/database.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { readBilledCase } from '../bill/case-content.ts';
import { caseFigures } from '../bill/case-figures.ts';
import type { DeviceLivePrice } from '../bill/live-price.ts';

/** The current price of each device in the current cycle, by the device's id. */
export const caseLivePricesProvider = queryOfCase('caseLivePrices', new Map(), readLivePrices);

export async function readLivePrices(
  read: Reader,
  shop: OfShop,
  caseId: string,
): Promise<ReadonlyMap<string, DeviceLivePrice>> {
  const billed = await readBilledCase(read, shop, caseId);
  if (!billed) return new Map();
  const { content, terms } = billed;
  const current = caseFigures(content, terms).devices.filter(
    ({ device }) => device.cycle === content.repair.currentCycle,
  );
  return new Map(
    current.map(({ device, price, figures }) => {
      // Nobody has to be called about the costs of what came back under warranty and is free.
      const isFree = device.isWarrantyReturn && figures.billableAmount === 0;
      return [device.id, { ...price, isOverrun: price.isOverrun && !isFree }];
    }),
  );
}
