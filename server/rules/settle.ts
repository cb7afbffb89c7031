import type { ShopWriter } from '../store/shop-writer.ts';

/** Brings what depends on these rows of a table up to date: totals, balances, quantities. */
export type Rule = (shop: ShopWriter, ids: readonly string[]) => Promise<void>;

/** By table, what follows from a change of its rows. */
export type Rules = Readonly<Record<string, Rule>>;

/** More rounds than the longest chain, from a payment's allocation over its case to the customer. */
const MOST_ROUNDS = 8;

/** Does the shop's arithmetic for everything that was written, and for what that writes in turn. */
export async function settle(shop: ShopWriter, rules: Rules): Promise<void> {
  for (let round = 0; round < MOST_ROUNDS && shop.touched.size > 0; round++) {
    const touched = [...shop.touched];
    shop.touched.clear();
    for (const [table, ids] of touched) await rules[table]?.(shop, [...ids]);
  }
}
