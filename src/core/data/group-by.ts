/** Rows by what they belong to: `groupBy(lines, ({ saleId }) => saleId)`. */
export function groupBy<T>(rows: readonly T[], keyOf: (row: T) => string | null): Map<string, T[]> {
  const groups = new Map<string, T[]>();
  for (const row of rows) {
    const key = keyOf(row);
    if (key === null) continue;
    const group = groups.get(key);
    if (group) group.push(row);
    else groups.set(key, [row]);
  }
  return groups;
}

/** Adds up: `sumOf(amounts)`, `sumOf(lines, ({ total }) => total)`. */
export function sumOf(amounts: readonly number[]): number;
export function sumOf<T>(rows: readonly T[], amountOf: (row: T) => number): number;
export function sumOf<T>(rows: readonly T[], amountOf: (row: T) => number = Number): number {
  return rows.reduce((sum, row) => sum + amountOf(row), 0);
}

/** The same for amounts of which some may not be known on this device. Null as soon as one is: a part is not the sum. */
export function sumIfKnown<T>(rows: readonly T[], amountOf: (row: T) => number | null): number | null {
  let sum = 0;
  for (const row of rows) {
    const amount = amountOf(row);
    if (amount === null) return null;
    sum += amount;
  }
  return sum;
}
