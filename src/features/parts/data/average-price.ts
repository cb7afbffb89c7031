import { divideRounded } from '#core/money/mul-div.ts';

/** A number of pieces with the same price. */
export interface PricedPieces {
  readonly qty: number;
  /** The price of one piece, in centimes. */
  readonly price: number;
}

/**
 * The average price of a piece, rounded half up. Undefined without any pieces. Big integers keep it exact.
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
