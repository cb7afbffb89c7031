import { sql } from '#core/db/sql.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { dayOf } from '#core/time/day.ts';
import { inShop, type ShopAccess } from '../../in-shop.ts';
import { readZone } from '../shop-zone.ts';

/** Marks sent quotes as expired once their time has run out. Drafts keep their status. */
export function expireQuotes(context: ShopAccess, tenantId: string): Promise<void> {
  return inShop(context, tenantId, async (shop) => {
    const today = dayOf(shop.now, await readZone(shop));
    for (const { id } of await shop.find(quotes, sql`status = 'sent' AND valid_until < ${today}`)) {
      await shop.update(quotes, id, { status: 'expired' });
    }
  });
}
