import { divideRounded } from '#core/money/mul-div.ts';

/** Some pieces that cost the same. */
export interface PricedPieces {
  readonly qty: number;
  /** Centimes, each. */
  readonly price: number;
}

/**
 * What one of the pieces costs on average, halves up; nothing where there are none. Exact for any amounts.
 *
 *     averagePrice([{ qty: 4, price: 1000 }, { qty: 6, price: 1300 }]) // 1180
 */
export function averagePrice(pieces: readonly PricedPieces[]): number | undefined {
  let count = 0n;
  let value = 0n;
  for (const { qty, price } of pieces) {
    count += BigInt(qty);
    value += BigInt(qty) * BigInt(price);
  }
  return count > 0n ? divideRounded(value, count) : undefined;
}
