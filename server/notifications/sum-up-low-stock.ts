/*
 * Counts a shop's low parts once its morning has begun and hands notify one notice, with the local
 * day as subject so that repeated runs tell the same news.
 */
import { staffEvents } from '#core/codes/staff-events.ts';
import { dayOf, instantAt } from '#core/time/day.ts';
import { countLowStock } from '#features/parts/data/index.ts';
import { inShop, type ShopAccess } from '../in-shop.ts';
import { readZone } from '../rules/shop-zone.ts';
import { notify, staffConcernedBy } from './notify.ts';
import * as texts from './texts.ts';

/** Each morning, tells the members who asked for it how many parts run low. */
export async function sumUpLowStock(context: ShopAccess, tenantId: string): Promise<void> {
  await inShop(context, tenantId, async (shop) => {
    const zone = await readZone(shop);
    const today = dayOf(shop.now, zone);
    // The hour is the shop's own: a run at 07:59 there does nothing, one at 08:00 goes on.
    if (shop.now < instantAt(today, '08:00', zone)) return;
    const count = await countLowStock(shop.tx, { tenantId });
    // No notice is written here, so a later run on the same day can still tell.
    if (count === 0) return;
    await notify(shop, await staffConcernedBy(shop, 'low_stock_digest'), {
      event: 'low_stock_digest',
      subject: today,
      title: staffEvents.labels.low_stock_digest,
      body: texts.partsToOrder,
      values: { count },
      link: { type: 'reorder_list' },
    });
  });
}
