import { HIGHEST_AMOUNT, MOST_PIECES } from '#core/money/number-limits.ts';

/** The lowest and the highest value of each number of a part, as its form accepts them. */
const limits = {
  buyPrice: [0, HIGHEST_AMOUNT],
  sellPrice: [0, HIGHEST_AMOUNT],
  sellPriceSemiWholesale: [0, HIGHEST_AMOUNT],
  sellPriceWholesale: [0, HIGHEST_AMOUNT],
  marginBp: [0, 100_000],
  packQty: [1, MOST_PIECES],
  alertThreshold: [0, Number.MAX_SAFE_INTEGER],
  reorderQty: [0, Number.MAX_SAFE_INTEGER],
} as const;

/** The fields of a part whose numbers no form accepts, such as a price below 0 or an empty pack. */
export function wrongNumbersOf(values: Readonly<Partial<Record<keyof typeof limits, unknown>>>): string[] {
  const fields = Object.keys(limits) as (keyof typeof limits)[];
  return fields.filter((field) => {
    const value = values[field];
    const [lowest, highest] = limits[field];
    return typeof value === 'number' && !(Number.isInteger(value) && value >= lowest && value <= highest);
  });
}
