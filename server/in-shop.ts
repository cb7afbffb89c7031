import type { Transaction } from '#core/db/database.ts';
import type { ServerContext } from './context.ts';
import { settle } from './rules/settle.ts';
import { ShopWriter } from './store/shop-writer.ts';

/** As much of the server's context as the way into a shop takes. */
export type ShopAccess = Pick<ServerContext, 'database' | 'shopRules' | 'now'>;

/**
 * Opens a shop, lets `work` read and write its rows, and does the shop's arithmetic for what was written: all of it or
 * nothing. What should be told of the outcome is read by `answer`, which finds the figures as they have become.
 *
 *     await inShop(context, member.tenantId, (shop) => shop.update(parts, id, { isActive: false }));
 *     const data = await inShop(context, member.tenantId, createPart, (shop, id) => partObject(shop, member, id));
 */
export function inShop<T, A = T>(
  context: ShopAccess,
  tenantId: string,
  work: (shop: ShopWriter) => Promise<T>,
  answer?: (shop: ShopWriter, made: T) => Promise<A>,
): Promise<A> {
  return context.database.transaction((tx) => inShopOn(tx, context, tenantId, work, answer));
}

/** `inShop` as a part of what else the transaction does: it may concern several shops, or the accounts of members. */
export async function inShopOn<T, A = T>(
  tx: Transaction,
  { shopRules, now }: Omit<ShopAccess, 'database'>,
  tenantId: string,
  work: (shop: ShopWriter) => Promise<T>,
  answer: (shop: ShopWriter, made: T) => Promise<A> = async (_, made) => made as unknown as A,
): Promise<A> {
  const shop = new ShopWriter(tx, tenantId, now());
  const made = await work(shop);
  await settle(shop, shopRules.rules);
  return answer(shop, made);
}
