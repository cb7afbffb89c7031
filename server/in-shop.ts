import type { Transaction } from '#core/db/database.ts';
import type { ServerContext } from './context.ts';
import { settle } from './rules/settle.ts';
import { ShopWriter } from './store/shop-writer.ts';

/** The part of the server's context that is needed to open a shop. */
export type ShopAccess = Pick<ServerContext, 'database' | 'shopRules' | 'now'>;

/**
 * Opens a shop, lets `work` read and write its rows, and does the shop's arithmetic for what was written: all of it or
 * nothing. `answer` reads the reply after that, when all figures are right.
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

/** `inShop` inside a larger transaction, such as one that also changes accounts or other shops. */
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
