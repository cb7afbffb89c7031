import { sumOf } from '#core/data/group-by.ts';

/**
 * Divides an amount in proportion to weights without losing a centime: what is left over goes to the largest remainders, one
 * centime each. Without any weight, nothing is divided.
 *
 *     spreadProportionally(100, [1, 1, 1]) // [34, 33, 33]
 */
export function spreadProportionally(amount: number, weights: readonly number[]): number[] {
  const total = weights.reduce((sum, weight) => sum + BigInt(weight), 0n);
  if (amount <= 0 || total <= 0n) return weights.map(() => 0);
  const products = weights.map((weight) => BigInt(amount) * BigInt(weight));
  const shares = products.map((product) => Number(product / total));
  const left = amount - sumOf(shares);
  const byRemainder = products
    .map((product, index) => ({ index, remainder: product % total }))
    .sort((a, b) => (a.remainder === b.remainder ? a.index - b.index : a.remainder < b.remainder ? 1 : -1));
  for (const { index } of byRemainder.slice(0, left)) shares[index]! += 1;
  return shares;
}
