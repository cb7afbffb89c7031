/**
 * Adds up rows by a key, in the order in which the keys first appear.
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
