/**
 * Sums by what rows belong to, in the order in which that first comes.
 *
 *     sumsBy(payments, ({ method }) => method, ({ amount }) => amount)
 */
export function sumsBy<T, K>(
  rows: readonly T[],
  keyOf: (row: T) => K,
  amountOf: (row: T) => number,
): Map<K, number> {
  const sums = new Map<K, number>();
  for (const row of rows) {
    const key = keyOf(row);
    sums.set(key, (sums.get(key) ?? 0) + amountOf(row));
  }
  return sums;
}
